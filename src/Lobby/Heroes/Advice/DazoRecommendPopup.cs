namespace Fablemarch.Lobby;

/// <summary>
/// Popup in which the adviser Dazo compares a hero's mods with better ones, and rewards completed missions.
/// </summary>
public sealed class DazoRecommendPopup : Screen
{
    readonly List<DazoRecommendListData> rows = [];
    ModAdvice? advice;
    HeroData? heroData;
    Coroutine pinning;

    public required SceneObject Advice { get; set; }
    public required SceneObject RewardPopupPanel { get; set; }
    public required Layout CompareGroup { get; set; }
    public required SceneObject GetPathGroup { get; set; }
    public required Label DazoTalk { get; set; }

    /// <summary>Text that names the mods which are lost if the player equips the recommended ones.</summary>
    public required Label Lost { get; set; }

    /// <summary>
    /// Price of the copies that the hero gets of super mods which the player owns only once. Hidden if there are none.
    /// </summary>
    public required SceneObject CopyPrice { get; set; }

    public required Button NoButton { get; set; }
    public required Button EquipButton { get; set; }
    public required Button OkButton { get; set; }
    public required Button RewardButton { get; set; }
    public required Label GoldCount { get; set; }
    public required Label ChipCount { get; set; }

    static IEnumerable<int> Chosen(ModAdvice advice) => advice.Changes.Select(static row => row.Better!.ID);

    static DazoRecommendPopup? Shared() =>
        UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.DAZO_RECOMMEND)?.Get<DazoRecommendPopup>();

    /// <summary>Opens the popup and compares a hero's mods with the best ones among all that the player owns.</summary>
    public static void SHOW_RECOMMEND(int hero_id) => Shared()?.SetCompare(hero_id);

    public static void OpenReward(int gold, int chip) => Shared()?.ShowReward(gold, chip);

    public void SetCompare(int hero_id)
    {
        heroData = HeroData.GET(hero_id)!;
        bool hasMods = UserData.Instance.GetAllMods().Count > 0;
        Appear(Advice);
        (CompareGroup.Object.Active, GetPathGroup.Active) = (hasMods, !hasMods);
        if (hasMods) Show(ModAdvice.Get(heroData));
        else
        {
            DazoTalk.Key = "MOD_RECOMMEND_MOD_NONE_TALK";
            Lost.Text = "";
            CopyPrice.Active = false;
            ShowButtons(OkButton);
        }
    }

    public void OnClickCancel() => OnClickOk();

    public void OnClickOk() => Object.Get<Popup>()!.Leave();

    /// <summary>
    /// Equips the recommended mods. The replaced ones are lost: if a legendary or a super mod is among them, the player
    /// is asked first.
    /// </summary>
    public void OnClickEquip()
    {
        if (!pinning.Ended) return;
        if (advice!.Changes.Any(row => row.Now?.Rank >= UIDefine.RANK.LEGENDARY))
            PopupMessage.QUESTION(null, "", Lang.MSG("MOD_RECOMMEND_EQUIP_WARNING"), Lost.Text, modal: true,
                recommendEquip, null);
        else recommendEquip();
    }

    public void OnClickReward()
    {
        Game.Net.Http.DazoMissionReward.Request(WhileAlive((Game.Net.Http.DazoMissionReward reply) =>
        {
            if (reply.IsSucceed()) OnClickOk();
        }));
    }

    protected override void OnCreate()
    {
        Object.Get<Popup>()!.CloseAction = OnClickOk;
        foreach (var row in CompareGroup.Object.Children) rows.Add(row.Get<DazoRecommendListData>()!);
    }

    void Appear(SceneObject view)
    {
        (Advice.Active, RewardPopupPanel.Active) = (view == Advice, view == RewardPopupPanel);
        Object.Active = true;
    }

    string Recommend(ModAdvice shown)
    {
        var unit = heroData!.UNIT_SCRIPT;
        return shown.HasMainEffect
            ? Lang.Format("MOD_RECOMMEND_HERO", unit.name, unit.GetFeatureString())
            : Lang.MSG("MOD_RECOMMEND_DAZO_TALK");
    }

    void Show(ModAdvice shown)
    {
        advice = shown;
        bool isBetter = shown.Changes.Any();
        DazoTalk.Text = isBetter ? Recommend(shown) : Lang.MSG("MOD_RECOMMEND_BEST");
        ShowButtons(isBetter ? [NoButton, EquipButton] : [OkButton]);
        for (int i = 0; i < rows.Count; i++) rows[i].SetData(shown.Rows[i], i);
        string lost = string.Join(Lang.GET_COMMA_WITH_SPACE(),
            shown.Changes.Where(row => row.Now != null).Select(row => row.Now!.name));
        Lost.Text = isBetter ? Lang.MSG("MOD_EQUIP_STAYS") : "";
        if (lost != "") Lost.Text = Lang.Format("MOD_RECOMMEND_LOST", lost);
        var (gold, chip) = EquipmentCopyRules.PriceOf(EquipmentCopyRules.LastSupers(Chosen(shown)));
        CopyPrice.Active = gold > 0;
        ShowPrice("Gold", gold, UserData.Instance.Gold);
        ShowPrice("Chip", chip, UserData.Instance.Chip);
    }

    void ShowPrice(string coin, int price, int owned)
    {
        var amount = CopyPrice.Part<Label>($"{coin}/Amount");
        amount.Show(price, "#,##0");
        amount.Color = Interface.Palette[owned >= price ? "ink" : "red"];
    }

    void ShowButtons(params ReadOnlySpan<Button> offered)
    {
        foreach (var button in (ReadOnlySpan<Button>)[NoButton, EquipButton, OkButton]) button.Object.Active = false;
        foreach (var button in offered) button.Object.Active = true;
    }

    void ShowReward(int gold, int chip)
    {
        GoldCount.Show(gold, "#,##0");
        ChipCount.Show(chip, "#,##0");
        RewardButton.Usable = true;
        Appear(RewardPopupPanel);
    }

    /// <summary>
    /// Equips the recommended mods. If the player doesn't want to pay for a super mod, the popup recommends free mods
    /// instead.
    /// </summary>
    void recommendEquip() =>
        EquipmentCopyRules.AskPrice(Chosen(advice!), () => pinning = Start(requestEquip(heroData!, advice!)),
            () => Show(ModAdvice.Get(heroData!, canPay: false)));

    IEnumerator<Wait> requestEquip(HeroData hero, ModAdvice chosen)
    {
        var refused = new List<string>();
        foreach (var row in chosen.Changes)
        {
            (bool hasAnswered, bool isDone) = (false, false);
            hero.RequestEquipMod(row.Place, row.Better!.ID,
                WhileAlive((bool answer) => (hasAnswered, isDone) = (true, answer)));
            yield return Wait.Until(() => hasAnswered);
            if (!isDone) refused.Add(row.Better.name);
        }
        PopupMessage.MSG(null, "",
            refused.Count == 0
                ? Lang.MSG("MOD_RECOMMEND_EQUIP_OK")
                : Lang.Format("MOD_ADVICE_REFUSED", string.Join(Lang.GET_COMMA_WITH_SPACE(), refused)),
            modal: true, null);
        OnClickOk();
    }
}
