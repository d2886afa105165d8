namespace Fablemarch.Lobby;

// Any buff by hand, on whoever stands on the turntable.
public sealed partial class SceneShowRoom
{
    /// <summary>From here on they belong to cards and events.</summary>
    const int FirstOfOthers = 4000;

    public required ScrollList BuffList { get; set; }
    public required Label BuffCount { get; set; }

    public static IReadOnlyList<BuffScript> Buffs => [.. BuffScript.GET_LIST().Where(buff => buff.ID < FirstOfOthers)];

    public void buffEffect(int id) => Models.addBuff(id);

    public void removeAllBuff() => Models.removeAllBuff();

    protected override void OnFrame() => BuffCount.Show(Models.Buffs.buffList.Count);

    void ShowBuffs() => BuffList.Show(Buffs, (row, buff) =>
    {
        row.Name = $"Buff{buff.ID}";
        row.Part<Label>("Name").Text = BuffString.GET(buff.Kind)?.parameter ?? $"{buff.Kind}";
        row.Part<Label>("About").Show(buff.ID, "0");
        row.Get<Button>()!.Tapped = () => buffEffect(buff.ID);
    });
}
