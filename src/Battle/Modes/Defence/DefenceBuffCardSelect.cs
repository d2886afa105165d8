namespace Fablemarch.Battle;

/// <summary>
/// Screen between two rounds of a defence on which the player chooses a buff card: four to buy, and one that buys
/// nothing.
/// </summary>
public sealed class DefenceBuffCardSelect : Screen
{
    const float FadeSeconds = 1; // Real seconds in which the loading screen fades out in front of the cards.
    const float LeaveSeconds = 1.5f; // Seconds from the selection of a card until the cards are hidden.
    // Seconds after which a random card is selected, if the game selects it for the player.
    const float AutoSelectSeconds = 2;

    Coroutine? coSelectRandomCard;
    double lastWords = double.MinValue; // Point in real time at which a story scene was played last.
    bool isSelected; // Whether a card was selected. The screen then accepts no further touch until it is opened again.

    /// <summary>Cards on the screen: one for each kind of buff, then the one that buys nothing.</summary>
    public DefenceBuffCard[] BuffList { get; set; } = [];

    /// <summary>Loading indicator, shown until the monsters of the next round are placed.</summary>
    public required Group Loading { get; set; }
    public required SceneObject AbortButton { get; set; }
    public required SceneObject Cards { get; set; }
    public required Label Points { get; set; }

    public bool isShow { get; private set; }

    static DefenceManager Manager => DefenceManager.Instance;

    /// <summary>Opens the choice of a buff card.</summary>
    /// <param name="isNewLoading">
    /// True if the battlefield is built anew before the next round. Then the cards appear at once, because no monsters
    /// have to be placed first.
    /// </param>
    public void Init(bool isNewLoading)
    {
        (Object.Active, isShow) = (true, true);
        isSelected = false;
        if (BattleContext.IsOpen) BattleContext.Display?.CloseHeroInfo();
        Points.Text = Lang.Format("WAR_CARD_POINT", Manager.buffPoint);
        BuffList[DefenceManager.BUFF_NONE_INDEX].setNoneBuff();
        BuffList[DefenceManager.BUFF_NONE_INDEX].setHeroFace("", 0, 0);
        for (int i = 0; i < DefenceManager.BUFF_NONE_INDEX; i++) Offer(i);
        if (RecordManager.Instance.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_BUFF_SELECT) == 0)
        {
            DefenceManager.StageEvent(StageEventScript.DEFENCE_KIND.BUFF_SELECT_START, 0);
            RecordManager.Instance.PlayEvent(RecordManager.EventRecordKind.DEFENCE_BUFF_SELECT, 1);
        }
        UpdateVisibility();
        Loading.Object.Active = !isNewLoading;
        Loading.Alpha = 1;
        Cards.Active = false;
        AbortButton.Active = true;
        if (isNewLoading) ShowCards();
    }

    public void monsterLoadingComplete()
    {
        if (isShow) Start(Reveal());
    }

    public void Card0() => ClickCard(0);

    public void Card1() => ClickCard(1);

    public void Card2() => ClickCard(2);

    public void Card3() => ClickCard(3);

    public void Card4() => ClickCard(4);

    public void ClickCard(int index)
    {
        StopSelectRandomCard();
        SelectCard(index);
    }

    public void ClickNext() => ClickCard(DefenceManager.BUFF_NONE_INDEX);

    public void SelectCard(int index)
    {
        if (isShow && !isSelected && Manager.isMonsterLoadingComplete) Manager.selectCard(index);
    }

    public void StartSelectRandomCard()
    {
        StopSelectRandomCard();
        coSelectRandomCard = Start(SelectRandomCard());
    }

    public void StopSelectRandomCard()
    {
        coSelectRandomCard?.Stop();
        coSelectRandomCard = null;
    }

    public void OnClickAbort()
    {
        // In a conquest, leaving counts as a defeat.
        var (question, hint) = BattleMode.Current is ConquestMode ? (Lang.MSG("BATTLE_PVP_END_QUESTION"), "")
            : (Lang.Format("DEFENCE_ABORT_QUESTION", Manager.round), DefenceMode.NextStart);
        PopupMessage.QUESTION(null, "", question, hint, modal: true, Leave, null);

        static void Leave()
        {
            GameMaster.Instance.EndSeries();
            Manager.defenceAbort();
        }
    }

    /// <summary>Hides the cards after one was selected.</summary>
    public void disable()
    {
        if (!isShow) return;
        isSelected = true;
        UpdateVisibility();
        foreach (var card in BuffList) card.buttonEnabled(false);
        Object.Get<TweenPlayer>()?.Play("BuffCardSelectExit");
        After(LeaveSeconds, deactive);
    }

    public void deactive()
    {
        isShow = false;
        StopSelectRandomCard();
        Object.Active = false;
    }

    protected override void OnCreate() => Manager.warDefenceBuffSelect = this;

    protected override void OnFrame() => UpdateVisibility();

    /// <summary>
    /// Hides the screen while a story scene explains the first cards, and until its text box has disappeared. The
    /// screen then fades in, and accepts touches until a card is selected.
    /// </summary>
    void UpdateVisibility()
    {
        // Seconds in which the text box disappears, and then the screen appears.
        const float TextSeconds = 0.5f, AppearSeconds = 0.3f;
        if (BattleContext.IsOpen && BattleContext.Field.stageEvent?.IsEventPlaying() == true) lastWords = Clock.RealNow;
        float share = Math.Clamp((float)(Clock.RealNow - lastWords - TextSeconds) / AppearSeconds, 0, 1);
        var whole = Object.GetOrAdd<Group>();
        (whole.Alpha, whole.Touchable) = (share, share > 0 && !isSelected);
    }

    /// <summary>Draws a card of one kind.</summary>
    void Offer(int sort)
    {
        var place = BuffList[sort];
        if (DefenceBuffScript.GET_SORT_RANDOM((DefenceBuffScript.Sort)sort) is not { } card)
        {
            place.Object.Active = false; // No buff of this kind would help now.
            return;
        }
        place.Object.Active = true;
        place.setBuff(card);
        if (Manager.getBuffTarget(card) is not { } hero)
        {
            Manager.setBuffTarget(sort, 0);
            place.setHeroFace("", 0, 0);
            return;
        }
        var status = hero.Get<StageUnitStatus>()!;
        Manager.setBuffTarget(sort, status.getUnit().id);
        place.setHeroFace(PlacementManager.getTemplateName(status.GetHeroData()), status.GetCurrentHP(),
            status.GetBaseHP());
    }

    void ShowCards()
    {
        Cards.Active = true;
        foreach (var card in BuffList) card.SetAffordable(IsAffordable(card));
    }

    IEnumerator<Wait> Reveal()
    {
        ShowCards();
        if (Object.Get<TweenPlayer>() is { } player) // The title is there already: only the cards enter.
        {
            player.Finish();
            player.Play("cards");
        }
        yield return Wait.Over(FadeSeconds, share => Loading.Alpha = 1 - share, isReal: true);
        Loading.Object.Active = false;
    }

    IEnumerator<Wait> SelectRandomCard()
    {
        do yield return Wait.Seconds(AutoSelectSeconds);
        while (PopupManager.Instance.IsAnyOpen && !BatterySavingManager.Instance.IsDark); // The player is being asked.
        coSelectRandomCard = null;
        int[] open = [.. Enumerable.Range(0, BuffList.Length)
            .Where(i => BuffList[i].Object.Active && IsAffordable(BuffList[i]))];
        SelectCard(open.Length == 0 ? DefenceManager.BUFF_NONE_INDEX : open[CommandDice.Below(open.Length)]);
    }

    static bool IsAffordable(DefenceBuffCard card) => (card.buff?.point ?? 0) <= Manager.buffPoint;
}
