using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>
/// Screen on which the player prepares a lineup: its heroes, their formation and the chain attack. It sends every
/// change through <see cref="LineupManager"/> and shows only what the server has accepted.
/// </summary>
public sealed class LineupView : Screen
{
    LineupManager.KIND lineupKind = LineupManager.KIND.WORLD;
    int lineupSelectedMemberIndex;

    /// <summary>Hero who is marked, because he is at the selected position. Null if the position is free.</summary>
    HeroData? marked;

    string? warning;

    /// <summary>Chain attack that the player has seen or chosen. A hero who joins the lineup can change it.</summary>
    int[] knownChain = [];

    public required HeroListForPanel HeroList { get; set; }
    public required Hero3DViewer HeroViewer { get; set; }
    public required HeroLineupPanel LineupPanel { get; set; }
    public required FormationPanel FormationPanel { get; set; }
    public required RecommendPanel RecommendPanel { get; set; }
    public required ChainAttackController ChainAttackController { get; set; }
    public required SceneObject ToUpgrade { get; set; }
    public required Image Formation { get; set; }
    public required Button RecommendInfo { get; set; }
    public required Image ChainAttackSettingButton { get; set; }
    public required Label Notice { get; set; }

    /// <summary>Tells which lineups change together, or warns of a hero who is too weak.</summary>
    public required Label Followers { get; set; }

    /// <summary>
    /// Object that names the heroes of the chain attack, if there is one and the list of all chain attacks is closed.
    /// </summary>
    public required SceneObject ChainAttack { get; set; }

    public required Label Tellers { get; set; }
    public required DraggedHero DraggedHero { get; set; }
    public required Button BattleStartButton { get; set; }

    /// <summary>
    /// Index of the lineup that is being edited: the one on the formation board while the board is open, otherwise the
    /// one in use for battles.
    /// </summary>
    int Slot =>
        FormationPanel.Object.Active
            ? FormationPanel.SelectedFormationSlotIndex
            : LineupManager.Instance.GetUseFormationSlot(lineupKind);

    HeroData? SelectedHero => LineupManager.Instance.GetLineup(lineupKind, Slot, lineupSelectedMemberIndex);

    /// <summary>
    /// The hero who is shown. Null if none was selected yet, or if the player has combined him away since.
    /// </summary>
    HeroData? ListedHero => HeroList.SelectedHeroFace.OrNull()?.heroData is { IsOwn: true } hero ? hero : null;

    public static string BuildInitData(LineupManager.KIND lineupKind) =>
        JsonSerializer.Serialize(new InitData((int)lineupKind));

    public void OnClickFormation() =>
        Open(FormationPanel.Object, () => FormationPanel.SetData(lineupKind, lineupSelectedMemberIndex));

    public void OnClickRecommendInfo() =>
        Open(RecommendPanel.Object, () => RecommendPanel.SetData(lineupKind, ListedHero!));

    public void OnClickChainAttackSetting() =>
        Open(ChainAttackController.Object, () => ChainAttackController.SetChainAttackSet(lineupKind));

    public void OnClickToUpgrade()
    {
        if (ListedHero is { } hero)
            UIViewManager.Instance.PushView(View.hero,
                HeroBookView.BuildInitData(hero.ID, lineupKind, main_to_hero: false));
    }

    public void OnClickBattleStart()
    {
        if (lineupKind == LineupManager.KIND.CONQUEST && !ConquestGameManager.Instance.IsOnConquest)
        {
            UIViewManager.Instance.GoBack(); // To the page on which the player joins a conquest.
            return;
        }
        if (HeroLineupController.HasTry(lineupKind)) GameMaster.Instance.BattleStart(lineupKind);
    }

    protected override void OnCreate()
    {
        var view = Object.GetOrAdd<UIView>();
        view.InitAction = InitAction;
        view.ReturnAction = Renew;
        view.StepBack = ClosePanel;
        FormationPanel.OnHeroSelectEvent = OnSelectHero;
        FormationPanel.OnMoveFormationEvent = OnMoveFormation;
        FormationPanel.OnChangeFormationEvent = OnChangeFormation;
        FormationPanel.OnChangeFormationSlotUseEvent = () => ShowChain(UpdateData);
        ChainAttackController.TurnOffAction = () => ShowChain(CloseAll);
        DraggedHero.PositionAt = point =>
            FormationPanel.Object.Active ? FormationPanel.PositionAt(point) : LineupPanel.PositionAt(point);
        DraggedHero.Pointed = position => LineupPanel.Mark(position ?? lineupSelectedMemberIndex);
        DraggedHero.Dropped = OnDropHero;
    }

    protected override void OnShow()
    {
        HeroListForPanel.OnChangeSelectedHeroEvent += OnChangeSelectedHero;
        HeroListForPanel.OnDoubleClickHeroEvent += OnDoubleClickHero;
    }

    protected override void OnHide()
    {
        HeroListForPanel.OnChangeSelectedHeroEvent -= OnChangeSelectedHero;
        HeroListForPanel.OnDoubleClickHeroEvent -= OnDoubleClickHero;
    }

    protected override void OnFrame()
    {
        var lineups = LineupManager.Instance;
        bool isLeader = lineupKind == LineupManager.KIND.WORLD && Slot == lineups.GetUseFormationSlot(lineupKind);
        string? key = isLeader && lineups.HasFollowers ? "LINEUP_LEADS" : null;
        if (lineups.IsFollowing(lineupKind, Slot)) key = "LINEUP_FOLLOWS";
        Followers.Text = warning ?? (key == null ? "" : Lang.MSG(key));
        Followers.Color = Interface.Palette[warning == null ? "ink2" : "redD"];
    }

    void InitAction(string? text)
    {
        var kind = string.IsNullOrEmpty(text)
            ? lineupKind
            : (LineupManager.KIND)JsonSerializer.Deserialize<InitData>(text)!.LineupKind;
        bool isSame = kind == lineupKind && ListedHero != null;
        lineupKind = kind;
        ShowChain(CloseAll);
        if (isSame) Renew();
        else OnSelectHero(FirstFree() ?? 0);
        BattleStartButton.Usable = CanStart();
        RecommendInfo.Usable = kind != LineupManager.KIND.FRIENDLY;
    }

    /// <summary>Redraws the screen, because heroes may have been upgraded or equipped on other screens.</summary>
    void Renew()
    {
        if (ListedHero == null) HeroList.SelectHeroFromData(SelectedHero);
        HeroViewer.SetData(ListedHero);
        UpdateData();
    }

    bool ClosePanel()
    {
        if (!FormationPanel.Object.Active && !RecommendPanel.Object.Active && !ChainAttackController.Object.Active)
            return false;
        CloseAll();
        return true;
    }

    bool CanStart()
    {
        var master = GameMaster.Instance;
        if (lineupKind != LineupManager.KIND.WORLD) return true;
        return master.IsTombstone
            ? LineupManager.Instance.GetTombstoneWorldStage() > 0
            : master.SelectedStageID != 0 && master.IsUnlockStage(master.SelectedStageID);
    }

    void UpdateData()
    {
        LineupPanel.SetData(lineupKind, lineupSelectedMemberIndex, OnSelectHero);
        int[] chain = LineupManager.Instance.GetChainAttack(lineupKind);
        // The list of chain attacks marks the selected one.
        ChainAttack.Active = chain.Any(id => id > 0) && !ChainAttackController.Object.Active;
        Tellers.Text = ChainAttackController.NoticeOf(chain, isNew: !chain.SequenceEqual(knownChain));
        FormationPanel.Select(lineupSelectedMemberIndex);
        marked = SelectedHero;
        ShowNotice();
        if (ChainAttackController.Object.Active) ChainAttackController.SetChainAttackSet(lineupKind);
    }

    /// <summary>Updates the screen with a chain attack that doesn't count as new.</summary>
    void ShowChain(Action update)
    {
        knownChain = [.. LineupManager.Instance.GetChainAttack(lineupKind)];
        update();
    }

    /// <summary>
    /// Returns the first free position of the lineup, or null if there is none. Position 0 counts only if position 1 is
    /// free, too.
    /// </summary>
    int? FirstFree()
    {
        bool IsFree(int position) => LineupManager.Instance.GetLineup(lineupKind, Slot, position) == null;
        for (int i = 0; i < LineupManager.MEMBEM_MAX - 1; i++)
            if (IsFree(i + 1)) return IsFree(i) ? i : i + 1;
        return null;
    }

    /// <summary>Called when the player selects a position of the lineup.</summary>
    void OnSelectHero(int position)
    {
        lineupSelectedMemberIndex = position;
        UpdateData();
        if (SelectedHero is { } hero && hero != ListedHero) HeroList.SelectHeroFromData(hero);
        else if (ListedHero == null) HeroList.SelectHeroFromData(null);
    }

    void OnChangeSelectedHero(HeroFace face)
    {
        HeroViewer.SetData(face.heroData);
        ShowNotice();
        if (RecommendPanel.Object.Active) RecommendPanel.SetData(lineupKind, face.heroData!);
        if (ChainAttackController.Object.Active) CloseAll();
    }

    /// <summary>
    /// Puts the selected hero into the selected position. Called when his face is touched a second time.
    /// </summary>
    void OnDoubleClickHero()
    {
        if (ListedHero is { } hero && hero != SelectedHero) PutInto(hero, lineupSelectedMemberIndex);
    }

    void OnDropHero(HeroData hero, int position)
    {
        lineupSelectedMemberIndex = position;
        UpdateData();
        if (hero != ListedHero) HeroList.SelectHeroFromData(hero);
        PutInto(hero, position);
    }

    /// <summary>Puts a hero into a position. If he has another one, the two heroes swap.</summary>
    void PutInto(HeroData hero, int position)
    {
        LineupManager.Instance.SetLineup(lineupKind, Slot, position, hero.ID, WhileAlive(Joined),
            WhileAlive(UpdateData));

        void Joined()
        {
            // The player may have selected another position before the server answered.
            if (lineupSelectedMemberIndex == position && FirstFree() is { } free) lineupSelectedMemberIndex = free;
            UpdateData();
        }
    }

    void OnMoveFormation(int position, int cell) =>
        LineupManager.Instance.SetFormation(lineupKind, Slot, position, cell, WhileAlive(OnHeroMoved),
            WhileAlive(UpdateData));

    void OnChangeFormation(int position, int other)
    {
        int hero = LineupManager.Instance.GetLineup(lineupKind, Slot, position)!.ID;
        LineupManager.Instance.SetLineup(lineupKind, Slot, other, hero, WhileAlive(OnHeroMoved),
            WhileAlive(UpdateData));
    }

    void OnHeroMoved()
    {
        FormationPanel.MarkMoved();
        // Two heroes who swap places also swap their positions in the lineup. The mark stays with its hero.
        if (marked != null && LineupManager.Instance.GetLineupIndex(lineupKind, Slot, marked.ID) is >= 0 and var now)
            lineupSelectedMemberIndex = now;
        UpdateData();
    }

    void Open(SceneObject panel, Action open)
    {
        bool isOpening = !panel.Active;
        var before = Interface.Capture(HeroViewer.Object, ToUpgrade, LineupPanel.Object);
        CloseAll();
        if (!isOpening) return;
        bool hidesRows = panel != ChainAttackController.Object;
        HeroViewer.TurnActivePlace(false);
        HeroViewer.Object.Active = ToUpgrade.Active = false;
        LineupPanel.Object.Active = !hidesRows;
        ChainAttack.Active = false;
        Notice.Object.Active = panel != FormationPanel.Object; // The formation board shows its own text instead.
        open();
        Afterimage.FadeInFrontOf(LineupPanel.Object, before);
        ShowNotice();
        ShowSigns();
    }

    /// <summary>Closes all panels, so that only the selected hero and the lineup are shown.</summary>
    void CloseAll()
    {
        FormationPanel.Object.Active = RecommendPanel.Object.Active = ChainAttackController.Object.Active = false;
        foreach (var part in (ReadOnlySpan<SceneObject>)[HeroViewer.Object, ToUpgrade, LineupPanel.Object])
        {
            if (part.Active) continue;
            part.Active = true;
            SlideIn.FadeIn(part);
        }
        HeroViewer.TurnActivePlace(true);
        Notice.Object.Active = true;
        ShowSigns();
        UpdateData();
    }

    void ShowNotice()
    {
        warning = RankGap.Describe(lineupKind);
        bool isResting = lineupKind == LineupManager.KIND.LEAGUE && ListedHero is { } hero
            && LineupManager.Instance.IsLeagueRest(hero.ID);
        if (RecommendPanel.Object.Active) Notice.Key = "RECOMMEND_NOTICE";
        else Notice.Key = isResting ? "LINEUP_RESTS" : "LINEUP_NOTICE";
    }

    /// <summary>Shows the buttons of open panels as pressed.</summary>
    void ShowSigns()
    {
        void Show(Image sign, SceneObject panel) =>
            sign.Sprite = Resources.Load<Sprite>(panel.Active ? "button/sign_down" : "button/sign");
        Show(Formation, FormationPanel.Object);
        Show(RecommendInfo.Object.Get<Image>()!, RecommendPanel.Object);
        Show(ChainAttackSettingButton, ChainAttackController.Object);
    }

    sealed record InitData(int LineupKind);
}
