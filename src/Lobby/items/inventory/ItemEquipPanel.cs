namespace Fablemarch.Lobby;

/// <summary>Shows the item that a hero has, and below it the selected one.</summary>
public sealed class ItemEquipPanel : Screen
{
    /// <summary>Items of this grade return to the player when they are replaced. All others are lost.</summary>
    public const int Lasting = 9;

    HeroData? hero;

    public required ItemPanel TargetItemPanel { get; set; }
    public required Label Status { get; set; }
    public required ItemPanel ChosenPanel { get; set; }

    /// <summary>Tells the player what to do until he has selected something.</summary>
    public required SceneObject Hint { get; set; }
    public required Label EquipStatus { get; set; }
    public required SceneObject EquipButton { get; set; }
    public required SceneObject ChattingInfoButton { get; set; }

    public void SetData(HeroData hero, ItemScript? chosen)
    {
        this.hero = hero;
        var worn = hero.Item!;
        TargetItemPanel.SetData(ItemPanel.TYPE.NAME, worn.ID, isForEquip: false);
        Status.Text = worn.GetAbilityText(separation: false);
        (ChosenPanel.Object.Active, Hint.Active) = (chosen != null, chosen == null);
        if (chosen != null) ChosenPanel.SetData(ItemPanel.TYPE.NAME, chosen.ID, isForEquip: false);
        EquipStatus.Text = chosen == null ? "" : chosen == worn ? Lang.MSG("ITEM_NOTICE_EQUIP_SAME") : chosen.GetExplainedAbility();
        EquipButton.Active = chosen != null && chosen != worn && UserData.Instance.GetItemCount(chosen.ID, out _);
        ChattingInfoButton.Active = true;
    }

    public void OnClickChattingInfo() => ChattingPopupManager.Instance.AddItemInfo(hero!.Item!.ID);
}
