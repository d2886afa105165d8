/*
 * Fills the sheet about one weapon. SetData looks it up by id and keeps it in a field. The effect
 * text, the way to obtain it, the hero list and the chat link are read from that field, so SetData
 * with a known id must come before them.
 */
namespace Fablemarch.Lobby;

/// <summary>What there is to know of a weapon.</summary>
public sealed class ItemDetail : EquipmentDetail
{
    ItemScript? selected;

    public required ItemPanel TargetItemPanel { get; set; }

    /// <summary>Who can carry it. In the lobby each of the player's own leads to where it is given to him.</summary>
    public required Layout HeroListGroup { get; set; }

    protected override string Effect => selected!.GetExplainedAbility();

    protected override string ObtainPath => UIColor.OnPaper(selected!.Drop!.GetObtainPath(horizontal: false));

    /// <param name="id">0 for none.</param>
    public void SetData(int id)
    {
        selected = ItemScript.GET(id);
        TargetItemPanel.Object.Active = selected != null;
        if (selected != null) TargetItemPanel.SetData(ItemPanel.TYPE.NAME, id, isForEquip: false);
        Show(selected != null, Lang.QUOTED(selected?.GetDesc() ?? ""));
    }

    public override void OnClickHero()
    {
        // Turn hides the hero list for whichever tab is opened, so the list may be made active
        // only after this call.
        Turn(HeroButton, "");
        HeroListGroup.Object.Active = true;
        // Owned heroes come first, then known ones that are not owned, then those without data, as
        // null sorts last in descending order.
        int[] heroes = [.. ItemKindScript.GET(selected!.KindID)!.LinkedHeroes.OrderByDescending(hero => HeroData.GET(hero)?.IsOwn)];
        HeroListGroup.Show(heroes, (cell, id) =>
        {
            var (face, hero) = (cell.Get<HeroFace>()!, HeroData.GET(id) ?? new HeroData(id, 0, 0));
            face.SetData(hero);
            face.SetGrayscale(!hero.IsOwn);
            face.Deselected();
            cell.Get<Button>()!.Usable = hero.IsOwn && UIViewManager.IsOpen;
            face.SetClickAction(() => UIViewManager.Instance.PushView(View.hero, HeroBookView.BuildInitData(id, LineupManager.KIND.MAX, main_to_hero: false)));
        });
    }

    public override void OnClickChattingInfo() => ChattingPopupManager.Instance.AddItemInfo(selected!.ID);

    protected override void Turn(Button tab, string text)
    {
        HeroListGroup.Object.Active = false;
        base.Turn(tab, text);
    }
}
