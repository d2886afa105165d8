/*
 * Fills the detail view for one mod: SetData looks it up and stores it, and the overrides build
 * their texts from that selection.
 */
namespace Fablemarch.Lobby;

/// <summary>Details of a mod.</summary>
public sealed class ModDetail : EquipmentDetail
{
    ModScript? selected;

    public required ModPanel TargetModPanel { get; set; }

    /// <summary>
    /// A mod in a slot of one of the player's own heroes counts as owned even if GetModCount
    /// returns false.
    /// </summary>
    protected override bool IsOwned =>
        UserData.Instance.GetModCount(selected!.ID, out _)
        || HeroData.HEROES_LIST.Any(hero => hero.IsOwn && hero.ModID.Contains(selected.ID));

    protected override string Effect => selected!.GetBuffStrings();

    protected override string ObtainPath => UIColor.OnPaper(selected!.Drop!.GetObtainPath(horizontal: false));

    /// <summary>Describes a mod.</summary>
    /// <param name="id">ID of the mod; 0 for none.</param>
    public void SetData(int id)
    {
        selected = ModScript.GET(id);
        TargetModPanel.Object.Active = selected != null;
        TargetModPanel.SetData(ModPanel.TYPE.NAME, id, isForEquip: false);
        // The description is passed as a function, so selected isn't dereferenced here when no mod
        // was found.
        Show(selected?.ID ?? 0, () => selected!.GetDesc());
    }

    public override void OnClickHero() =>
        ShowTab(HeroButton, Lang.MSG($"MOD_RECOMMEND_{(int)selected!.GetDivision()}"));

    public override void OnClickChattingInfo() =>
        ChattingPopupManager.AskToShare(selected!.GetNameWithColor(),
            () => ChattingPopupManager.Instance.AddModInfo(selected.ID));
}
