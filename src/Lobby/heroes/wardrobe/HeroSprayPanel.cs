using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>All sprays of the game. Using a spray consumes it. A second touch locks a spray, so that it can't be spent elsewhere.</summary>
public sealed class HeroSprayPanel : WardrobePanel
{
    readonly List<SprayPanel> dyes = [];

    public required Label SprayTitle { get; set; }

    protected override int Worn => Hero!.GetSprayID();

    protected override int Tried => Hero!.previewSprayScript?.ID ?? 0;

    protected override bool IsOwn(int id) => UserData.Instance.IsOwnSpray(id);

    protected override int PlaceOf(int id) => dyes.FindIndex(dye => dye.ID == id);

    protected override void Try(HeroData hero, int id) => hero.ApplyPreviewSpray(id);

    protected override void Ask(HeroData hero, int id, Action answered) => HeroEquipSpray.Request(hero.ID, id, WhileAlive((HeroEquipSpray _) => answered()));

    protected override void Fill(HeroData hero)
    {
        dyes.Clear();
        Rail.Show([null, .. SprayScript.GET_LIST()], (cell, dye) =>
        {
            var panel = cell.Get<SprayPanel>()!;
            panel.SetData(dye, hidePanel: false);
            if (dye == null || !IsOwn(dye.ID)) panel.Lock!.Active = panel.Unlock!.Active = false; // The player owns no such spray, so there is nothing to lock.
            panel.SetClickAction(() => Touch(panel));
            dyes.Add(panel);
        });
    }

    protected override void Draw()
    {
        foreach (var dye in dyes)
        {
            if (dye.ID != Tried)
            {
                dye.Deselected();
                continue;
            }
            dye.Selected();
            SprayTitle.Text = UIColor.OnDark(dye.Name);
        }
    }

    void Touch(SprayPanel dye)
    {
        if (dye.ID != Tried) TryOn(dye.ID);
        else if (IsOwn(dye.ID)) dye.ChangeLock();
    }
}
