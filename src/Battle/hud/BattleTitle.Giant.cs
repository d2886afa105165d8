namespace Fablemarch.Game;

// The giant monster and its parts.
public sealed partial class BattleTitle
{
    SceneObject[] parts = [];

    /// <summary>The giant monster's, where there is one.</summary>
    [NotCopied]
    public StageUnitStatus? mobStatus { get; set; }

    /// <summary>Holds "Parts0", the pattern of all part gauges.</summary>
    public SceneObject SummonParts { get; set; } = null!;

    /// <summary>Like every boss: who he is, and what is left of him.</summary>
    public void TurnOnMobInfo()
    {
        if (mobStatus is { Destroyed: false } status) bossBar.Show(status, parts.Length > 0 ? SummonParts.Get<Rect>()!.Size.Y : 0);
    }

    public void InitSummonParts(int count)
    {
        parts = new SceneObject[count];
        parts[0] = SummonParts.Part("Parts0");
        for (int i = 1; i < count; i++)
        {
            parts[i] = parts[0].Copy(SummonParts);
            (parts[i].Name, parts[i].Active) = ($"Parts{i}", false);
        }
        SummonParts.Active = true;
    }

    public void SetSummonPart(int index, string sprite, StageUnitStatus status)
    {
        var image = parts[index].Get<Image>()!;
        image.Sprite = Resources.Load<Sprite>(sprite);
        status.UpdateCurrentHPEvent += () => status.UpdateUIHPColor(image);
        parts[index].Active = true;
    }
}
