using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Shows a hero's mod slots, and below them the mod in one slot and the selected one.</summary>
public sealed class ModEquipPanel : Screen
{
    HeroData? hero;
    ModScript? chosen;

    /// <summary>Index of the slot that is being filled.</summary>
    [NotCopied]
    public int EquipIndex { get; set; }

    public required SceneObject ModSlots { get; set; }
    public required ModPanel TargetModPanel { get; set; }
    public required Label Status { get; set; }
    public required ModPanel ChosenPanel { get; set; }

    /// <summary>Tells the player what to do until he has selected something.</summary>
    public required SceneObject Hint { get; set; }
    public required Label EquipStatus { get; set; }
    public required SceneObject Tabs { get; set; }
    public required Button EffectButton { get; set; }
    public required Button PathButton { get; set; }
    public required Button EquipButton { get; set; }

    /// <summary>Price of a copy, shown if the player has selected a super mod that he owns only once.</summary>
    public required SceneObject CopyPrice { get; set; }

    public required SceneObject ChattingInfoButton { get; set; }

    public void SetData(HeroData hero, ModScript? chosen, Action<int> turn)
    {
        (this.hero, this.chosen) = (hero, chosen);
        for (int i = 0; i < HeroData.MOD_MAX; i++) ShowPlace(i, turn);
        var worn = ModScript.GET(hero.ModID[EquipIndex]);
        TargetModPanel.SetData(ModPanel.TYPE.NAME, worn?.ID ?? 0, isForEquip: false);
        TargetModPanel.NameText!.Object.Parent!.Active = worn != null;
        Status.Text = worn?.GetBuffStrings() ?? Lang.MSG("MOD_NOTICE_EQUIP_EMPTY");
        ChosenPanel.Object.Active = chosen != null;
        Tabs.Active = chosen != null;
        Hint.Active = chosen == null;
        ChosenPanel.SetData(ModPanel.TYPE.NAME, chosen?.ID ?? 0, isForEquip: false);
        OnClickAbility();
        int count = 0;
        EquipButton.Usable = chosen != null && chosen != worn && UserData.Instance.GetModCount(chosen.ID, out count);
        FirstButtonHighlight.Show(EquipButton.Object,
            chosen == null || new ModSuitability(hero.UNIT_SCRIPT).IsBetter(chosen, worn));
        ShowCopyPrice(EquipButton.Usable && chosen!.Rank == UIDefine.RANK.SUPER && count == 1);
        ChattingInfoButton.Active = worn != null;
    }

    /// <summary>
    /// Selects the next slot that is open and empty. If there is none, the current one stays selected.
    /// </summary>
    public void Next()
    {
        for (int i = 1; i < HeroData.MOD_MAX; i++)
        {
            int place = (EquipIndex + i) % HeroData.MOD_MAX;
            if (!EquipmentRules.IsOpen(place, hero!.Tech) || hero.ModID[place] > 0) continue;
            EquipIndex = place;
            return;
        }
    }

    public void OnClickAbility()
    {
        bool isWorn = chosen != null && chosen.ID == hero!.ModID[EquipIndex];
        OpenTab(EffectButton, isWorn ? Lang.MSG("MOD_NOTICE_EQUIP_SAME") : chosen?.GetBuffStrings() ?? "");
    }

    public void OnClickObtainPath() =>
        OpenTab(PathButton, UIColor.OnPaper(chosen!.Drop!.GetObtainPath(horizontal: false)));

    public void OnClickChattingInfo()
    {
        var worn = ModScript.GET(hero!.ModID[EquipIndex])!;
        ChattingPopupManager.AskToShare(worn.GetNameWithColor(),
            () => ChattingPopupManager.Instance.AddModInfo(worn.ID));
    }

    /// <summary>Shows whether the selected mod is equipped itself, or a copy of it that costs gold and chips.</summary>
    void ShowCopyPrice(bool isCopy)
    {
        CopyPrice.Active = isCopy;
        CopyPrice.Part<Label>("Gold/Amount").Show(EquipmentRules.LastSuperGold, "#,##0");
        CopyPrice.Part<Label>("Chip/Amount").Show(EquipmentRules.LastSuperChip, "#,##0");
        EquipButton.Object.Part<Label>("Label").Text = Lang.MSG(isCopy ? "SHELF_PIN_COPY" : "SHELF_PIN");
    }

    void OpenTab(Button tab, string text)
    {
        EquipmentDetail.Mark(tab, EffectButton, PathButton);
        EquipStatus.Text = text;
    }

    void ShowPlace(int place, Action<int> turn)
    {
        var slot = ModSlots.Children[place];
        var isOpen = EquipmentRules.IsOpen(place, hero!.Tech);
        var mod = ModScript.GET(hero.ModID[place]);
        slot.Part("Picture").Active = mod != null;
        slot.Part<Image>("Picture").Sprite = mod?.GetImage();
        slot.Part("ModSlotEffect").Active = place == EquipIndex;
        (slot.Part("Number").Active, slot.Part("Lock").Active) = (isOpen, !isOpen);
        var button = slot.Get<Button>()!;
        (button.Usable, button.Tapped) = (isOpen, () => turn(place));
    }
}
