/*
 * Runs a popup with two views, a comparison of a hero's mods with recommended ones and a mission
 * reward, of which Appear shows one at a time. A comparison passes through Open, which picks the
 * hero and resets the view, and Show, which stores the advice and fills the rows, the list of
 * losses and the price. Equipping works on that stored hero and advice: after a possible warning
 * and the question about the price, a coroutine sends the changes one by one, reports the result
 * and closes the popup. Closing plays an animation before the object is hidden.
 */
namespace Fablemarch.Lobby;

/// <summary>Popup in which the adviser Dazo compares a hero's mods with better ones, and rewards completed missions.</summary>
public sealed class DazoRecommendPopup : Screen
{
    readonly List<DazoRecommendListData> rows = [];
    /// <summary>
    /// Set by Show only. If the player owns no mods it keeps its earlier value, but EquipButton is
    /// hidden then.
    /// </summary>
    ModAdvice? advice;
    HeroData? heroData;
    /// <summary>
    /// The equip requests in progress; OnClickEquip ignores clicks until they have ended.
    /// </summary>
    Coroutine pinning;
    bool isLeaving;

    public required SceneObject Advice { get; set; }
    public required SceneObject RewardPopupPanel { get; set; }
    public required Layout CompareGroup { get; set; }
    public required SceneObject GetPathGroup { get; set; }
    public required SceneObject ModNoneGroup { get; set; }
    public required Label DazoTalk { get; set; }

    /// <summary>Text that names the mods which are lost if the player equips the recommended ones.</summary>
    public required Label Lost { get; set; }

    /// <summary>Price of the copies that the hero gets of super mods which the player owns only once. Hidden if there are none.</summary>
    public required SceneObject CopyPrice { get; set; }

    public required Button NoButton { get; set; }
    public required Button RecommendButton { get; set; }
    public required Button EquipButton { get; set; }
    public required Button OkButton { get; set; }
    public required Button RewardButton { get; set; }
    public required Label GoldCount { get; set; }
    public required Label ChipCount { get; set; }

    /// <summary>
    /// Only rows with IsChange count, and these are relied on to have a Better mod.
    /// </summary>
    static IEnumerable<int> Chosen(ModAdvice advice) => advice.Rows.Where(row => row.IsChange).Select(row => row.Better!.ID);

    static DazoRecommendPopup? Shared() => UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.DAZO_RECOMMEND)?.Get<DazoRecommendPopup>();

    /// <summary>Opens the popup with the best mods for a hero among all that the player owns.</summary>
    public static void SHOW_RECOMMEND(int hero_id) => Shared()?.SetCompare(hero_id);

    /// <summary>Opens the popup and compares the hero's mods with a given set.</summary>
    public static void SHOW_COMPARE(int hero_id, int[] recommend_mod) => Shared()?.SetCompare(hero_id, recommend_mod);

    public static void SHOW_REWARD(int gold, int chip) => Shared()?.ShowReward(gold, chip);

    public void SetCompare(int hero_id)
    {
        var (hero, owned) = Open(hero_id);
        if (owned.Count == 0) return;
        Show(ModAdvice.Choose(hero, owned));
        bool isBetter = advice!.HasChanges;
        DazoTalk.Text = isBetter
            ? Lang.FORMAT("MOD_RECOMMEND_HERO", hero.UNIT_SCRIPT.name, hero.UNIT_SCRIPT.GetFeatureString())
            : Lang.MSG("MOD_RECOMMEND_BEST");
        ShowButtons(isBetter ? [NoButton, EquipButton] : [OkButton]);
    }

    /// <summary>
    /// If the given set brings no improvement, the rows give way to ModNoneGroup and
    /// RecommendButton is offered, which searches among all owned mods for the same hero.
    /// </summary>
    public void SetCompare(int hero_id, int[] recommend_mod)
    {
        var (hero, owned) = Open(hero_id);
        if (owned.Count == 0) return;
        Show(ModAdvice.Compare(hero, owned, recommend_mod));
        bool isBetter = advice!.HasChanges;
        (CompareGroup.Object.Active, ModNoneGroup.Active) = (isBetter, !isBetter);
        DazoTalk.Key = isBetter ? "MOD_RECOMMEND_DAZO_TALK" : "MOD_RECOMMEND_NONE_DESC";
        ShowButtons(isBetter ? [NoButton, EquipButton] : [NoButton, RecommendButton]);
    }

    public void OnclickRecommendMod() => SetCompare(heroData!.ID);

    public void OnClickCancel() => OnClickOk();

    public void OnClickOk()
    {
        // A second click during the closing animation must not start it again.
        if (!isLeaving && Object.Active) Start(Leave());
    }

    /// <summary>Equips the recommended mods. The replaced ones are lost: if a legendary or a super mod is among them, the player is asked first.</summary>
    public void OnClickEquip()
    {
        if (!pinning.Ended) return;
        // A row whose place is empty has no Now and never matches, so filling empty places asks no
        // question here.
        if (advice!.Rows.Any(row => row is { IsChange: true, Now.Rank: >= UIDefine.RANK.LEGENDARY }))
            PopupMessage.QUESTION(null, "", Lang.MSG("MOD_RECOMMEND_EQUIP_WARNING"), Lost.Text, modal: true, recommendEquip, null);
        else recommendEquip();
    }

    public void OnClickReward()
    {
        // Locked until the reply comes, so that one click sends one request. A failed reply leaves
        // the popup open with the button usable for another try.
        RewardButton.Usable = false;
        Game.Net.Http.DazoMissionReward.Request(WhileAlive((Game.Net.Http.DazoMissionReward reply) =>
        {
            RewardButton.Usable = true;
            if (reply.IsSucceed()) OnClickOk();
        }));
    }

    protected override void OnCreate()
    {
        Object.Get<Popup>()!.CloseAction = OnClickOk;
        // The order of the children decides which row of the advice each one shows, since Show
        // pairs them by index.
        foreach (var row in CompareGroup.Object.Children) rows.Add(row.Get<DazoRecommendListData>()!);
    }

    /// <summary>Resets the flag that the popup is closing, in case it is hidden before its closing animation has ended.</summary>
    protected override void OnHide() => isLeaving = false;

    (HeroData Hero, Dictionary<int, int> Owned) Open(int hero_id)
    {
        // The id must belong to an existing hero; only an empty collection of mods is handled
        // below.
        heroData = HeroData.GET(hero_id)!;
        var owned = UserData.Instance.GetAllMods();
        Appear(Advice);
        (CompareGroup.Object.Active, ModNoneGroup.Active, GetPathGroup.Active) = (owned.Count > 0, false, owned.Count == 0);
        // Cleared here because Show, which fills both, is not reached when the player owns no
        // mods.
        Lost.Text = "";
        CopyPrice.Active = false;
        if (owned.Count > 0) return (heroData, owned);
        DazoTalk.Key = "MOD_RECOMMEND_MOD_NONE_TALK";
        ShowButtons(OkButton);
        return (heroData, owned);
    }

    void Appear(SceneObject view)
    {
        (Advice.Active, RewardPopupPanel.Active) = (view == Advice, view == RewardPopupPanel);
        Object.Active = true;
    }

    void Show(ModAdvice shown)
    {
        advice = shown;
        // The advice needs at least as many rows as the popup has children in CompareGroup.
        for (int i = 0; i < rows.Count; i++) rows[i].SetData(shown.Rows[i], i);
        string lost = string.Join(Lang.GET_COMMA_WITH_SPACE(), shown.Rows.Where(row => row is { IsChange: true, Now: not null }).Select(row => row.Now!.name));
        // Three cases: replaced mods are named; changes that only fill empty places show
        // MOD_EQUIP_STAYS; without changes the text is empty.
        Lost.Text = lost != "" ? Lang.FORMAT("MOD_RECOMMEND_LOST", lost) : shown.HasChanges ? Lang.MSG("MOD_EQUIP_STAYS") : "";
        var (gold, chip) = EquipmentCopyRules.PriceOf(EquipmentCopyRules.LastSupers(Chosen(shown)));
        // Gold alone decides whether the price is seen; a price in chips only would stay hidden.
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
        // All four go off first, so buttons offered by an earlier view do not linger. RewardButton
        // is not managed here.
        foreach (var button in (ReadOnlySpan<Button>)[NoButton, RecommendButton, EquipButton, OkButton]) button.Object.Active = false;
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
    /// The requests start only when AskPrice calls back, and pinning is set at that moment.
    /// </summary>
    void recommendEquip() =>
        EquipmentCopyRules.AskPrice(Chosen(advice!), () => pinning = Start(requestEquip(heroData!, advice!)));

    /// <summary>
    /// Hero and advice are passed in, so the loop keeps working on the same pair even if the fields
    /// change while it waits.
    /// </summary>
    IEnumerator<Wait> requestEquip(HeroData hero, ModAdvice chosen)
    {
        var refused = new List<string>();
        foreach (var row in chosen.Rows)
        {
            if (!row.IsChange) continue;
            (bool hasAnswered, bool isDone) = (false, false);
            hero.RequestEquipMod(row.Place, row.Better!.ID, WhileAlive((bool answer) => (hasAnswered, isDone) = (true, answer)));
            // The next request goes out only after this answer. With three changes of which the
            // second is refused, the third is still sent, and the message names only the second
            // mod.
            yield return Wait.Until(() => hasAnswered);
            if (!isDone) refused.Add(row.Better.name);
        }
        PopupMessage.MSG(null, "",
            refused.Count == 0 ? Lang.MSG("MOD_RECOMMEND_EQUIP_OK") : Lang.FORMAT("MOD_ADVICE_REFUSED", string.Join(Lang.GET_COMMA_WITH_SPACE(), refused)),
            modal: true, null);
        // Closes after refusals too; the message above has already named them.
        OnClickOk();
    }

    IEnumerator<Wait> Leave()
    {
        isLeaving = true;
        var player = Object.Get<TweenPlayer>()!;
        player.Play("off");
        while (!player.Ended) yield return Wait.Frame;
        Object.Active = false;
    }
}
