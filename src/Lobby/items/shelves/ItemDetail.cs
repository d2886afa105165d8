/*
 * Fills the sheet about one weapon and lists the heroes linked to its kind. SetData keeps the
 * weapon that the texts and click handlers read, so it must have found one before they run.
 * Showing the heroes goes through Turn first, which hides their list.
 */
namespace Fablemarch.Lobby;

/// <summary>What there is to know of a weapon.</summary>
public sealed class ItemDetail : ThingDetail
{
    ItemScript? selected;

    public required ItemPanel TargetItemPanel { get; set; }

    /// <summary>Who can carry it.</summary>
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
        Turn(HeroButton, "");
        HeroListGroup.Object.Active = true;
        // Heroes keep the order of LinkedHeroes; one without data gets a placeholder with zeros,
        // so that his face can still be drawn.
        HeroListGroup.Show(ItemKindScript.GET(selected!.KindID)!.LinkedHeroes,
            (face, hero) => face.Get<HeroFace>()!.SetData(HeroData.GET(hero) ?? new HeroData(hero, 0, 0)));
    }

    public override void OnClickChattingInfo() => ChattingPopupManager.Instance.AddItemInfo(selected!.ID);

    protected override void Turn(Button tab, string text)
    {
        HeroListGroup.Object.Active = false;
        base.Turn(tab, text);
    }
}
