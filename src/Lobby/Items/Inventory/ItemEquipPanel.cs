/*
 * Compares the item a hero wears with the one selected in the list, and offers the selected one
 * for equipping. ItemView.Tell calls SetData, which stores both, fills the two halves and opens
 * the ability tab. The tab handlers then work from the stored pair and go through OpenTab, which
 * marks the button and replaces the text.
 */
namespace Fablemarch.Lobby;

/// <summary>Shows the item that a hero has, and below it the selected one.</summary>
public sealed class ItemEquipPanel : Screen
{
    HeroData? hero;
    /// <summary>
    /// Null while nothing is selected. SetData hides Tabs then, because the handlers for the path
    /// and the heroes dereference it.
    /// </summary>
    ItemScript? chosen;

    public required ItemPanel TargetItemPanel { get; set; }
    public required Label Status { get; set; }
    public required ItemPanel ChosenPanel { get; set; }

    /// <summary>Tells the player what to do until he has selected something.</summary>
    public required SceneObject Hint { get; set; }
    public required Label EquipStatus { get; set; }
    public required SceneObject Tabs { get; set; }
    public required Button EffectButton { get; set; }
    public required Button PathButton { get; set; }
    public required Button HeroButton { get; set; }

    /// <summary>Heroes who can use the selected item.</summary>
    public required Layout HeroListGroup { get; set; }
    public required SceneObject EquipButton { get; set; }
    public required SceneObject ChattingInfoButton { get; set; }

    public void SetData(HeroData hero, ItemScript? chosen)
    {
        (this.hero, this.chosen) = (hero, chosen);
        var worn = hero.Item!;
        TargetItemPanel.SetData(ItemPanel.TYPE.NAME, worn.ID, isForEquip: false);
        Status.Text = worn.GetAbilityText(separation: false);
        ChosenPanel.Object.Active = chosen != null;
        Tabs.Active = chosen != null;
        Hint.Active = chosen == null;
        if (chosen != null) ChosenPanel.SetData(ItemPanel.TYPE.NAME, chosen.ID, isForEquip: false);
        OnClickAbilityForEquip();
        // The list also holds items that the player lacks, so ownership is checked here: he can
        // select a RARE item he doesn't own, but the button stays hidden.
        EquipButton.Active = chosen != null && chosen != worn && UserData.Instance.GetItemCount(chosen.ID, out _);
        FirstButtonHighlight.Show(EquipButton, chosen == null || EquipmentAdvice.WouldImprove(hero, chosen));
        ChattingInfoButton.Active = true;
    }

    public void OnClickAbilityForEquip()
    {
        // Selecting the worn item gives a notice instead of repeating the ability shown above; no
        // selection gives an empty text.
        bool isWorn = chosen != null && chosen == hero!.Item;
        OpenTab(EffectButton, isWorn ? Lang.MSG("ITEM_NOTICE_EQUIP_SAME") : chosen?.GetExplainedAbility() ?? "");
    }

    public void OnClickObtainPathForEquip() =>
        OpenTab(PathButton, UIColor.OnPaper(chosen!.Drop!.GetObtainPath(horizontal: false)));

    public void OnClickHeroForEquip()
    {
        // OpenTab hides the hero list, so it has to run before the list is switched on.
        OpenTab(HeroButton, "");
        HeroListGroup.Object.Active = true;
        ItemDetail.ShowHeroes(HeroListGroup, chosen!, open: null);
    }

    public void OnClickChattingInfo()
    {
        var worn = hero!.Item!;
        ChattingPopupManager.AskToShare(worn.GetNameWithColor(),
            () => ChattingPopupManager.Instance.AddItemInfo(worn.ID));
    }

    void OpenTab(Button tab, string text)
    {
        EquipmentDetail.Mark(tab, EffectButton, PathButton, HeroButton);
        HeroListGroup.Object.Active = false;
        EquipStatus.Text = text;
    }
}
