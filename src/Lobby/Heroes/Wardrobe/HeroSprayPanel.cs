using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Panel with all sprays (colours for a hero). Using a spray consumes it. A second tap locks a spray, so that it can't
/// be spent elsewhere.
/// </summary>
public sealed class HeroSprayPanel : WardrobePanel
{
    /// <summary>Opacity of sprays that the player doesn't own, so that he finds his own among them.</summary>
    const float MissingOpacity = 0.4f;

    readonly List<SprayPanel> sprays = [];

    public required Label SprayTitle { get; set; }

    protected override int Worn => Hero!.GetSprayID();

    protected override int Tried => Hero!.PreviewSprayScript?.ID ?? 0;

    protected override bool IsOwn(int id) => UserData.Instance.IsOwnSpray(id);

    protected override int PlaceOf(int id) => sprays.FindIndex(spray => spray.ID == id);

    protected override void ApplyPreview(HeroData hero, int id) => hero.ApplyPreviewSpray(id);

    protected override void RequestChange(HeroData hero, int id, Action answered) =>
        HeroEquipSpray.Request(hero.ID, id, WhileAlive((HeroEquipSpray _) => answered()));

    protected override void Fill(HeroData hero)
    {
        sprays.Clear();
        // The hero's dye comes first, then what he could wear instead.
        var sorted = SprayScript.GET_LIST().OrderBy(spray => (spray.ID != Worn, !IsOwn(spray.ID)));
        Rail.Show([null, .. sorted], (cell, spray) =>
        {
            var panel = cell.Get<SprayPanel>()!;
            panel.SetData(spray, hidePanel: false);
            bool isOwn = spray != null && IsOwn(spray.ID);
            if (!isOwn) panel.Lock!.Active = panel.Unlock!.Active = false; // There is nothing to lock.
            cell.GetOrAdd<Group>().Alpha = isOwn || spray == null ? 1 : MissingOpacity;
            panel.SetClickAction(() => Touch(panel));
            sprays.Add(panel);
        });
    }

    protected override void Refresh()
    {
        foreach (var spray in sprays)
        {
            if (spray.ID != Tried)
            {
                spray.Deselected();
                continue;
            }
            spray.Selected();
            SprayTitle.Text = UIColor.OnDark(spray.Name);
        }
    }

    void Touch(SprayPanel spray)
    {
        if (spray.ID != Tried) TryOn(spray.ID);
        else if (IsOwn(spray.ID)) spray.ChangeLock();
    }
}
