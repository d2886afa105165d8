namespace Fablemarch.Lobby;

/// <summary>
/// Panel with the lineup, the enemies, the number of battles and the start button. The screen of each battle mode
/// contains one.
/// </summary>
public sealed class HeroLineupController : Screen
{
    /// <summary>Seconds between the tap on the start button and the battle, for the sound and the effect.</summary>
    const float StartTime = 1;

    bool isButtonInteractable = true;
    Coroutine departure;
    LineupManager.KIND lineupKind;
    StageDataScript? stageDataScript;

    /// <summary>
    /// Whether the panel shows the enemies. Where the screen itself shows them, the panel has no room for their faces.
    /// </summary>
    public bool ShowsEnemies { get; set; } = true;

    public required SceneObject BattlePanel { get; set; }
    public required Label BattleCountText { get; set; }
    public required SceneObject BattleMinusButton { get; set; }
    public required SceneObject BattlePlusButton { get; set; }
    public required Button BattleButton { get; set; }
    public required SceneObject StartEffect { get; set; }
    public required SceneObject RankingInfoButton { get; set; }
    public required Button DropItemButton { get; set; }
    public required SceneObject LineupButton { get; set; }

    /// <summary>Warning about heroes who are too weak for the lineup.</summary>
    public required SceneObject Behind { get; set; }

    public required SceneObject EnemyLineupButton { get; set; }
    public required SceneObject Against { get; set; }
    public required SceneObject LinkUnitFace { get; set; }

    /// <summary>Names of the heroes who have only half of their health in league battles this season.</summary>
    public IReadOnlyList<string> RestHeroes { get; private set; } = [];

    /// <summary>Moves the faces of the player's heroes.</summary>
    TweenPlayer Heroes => LineupButton.Part<TweenPlayer>("Faces");

    static bool IsTombstone => GameMaster.Instance.IsTombstone;

    /// <summary>
    /// Returns the faces of up to five enemies of a stage: its boss and the units that follow him in the table, each
    /// face once. Unused places are null.
    /// </summary>
    public static string?[] GetWorldEnemys(StageDataScript stage)
    {
        var faces = new List<string?> { StageUnitScript.GET(stage.HeroID)?.template };
        for (int id = stage.HeroID + 1; id < stage.HeroID + 10 && faces.Count < LineupManager.MEMBEM_MAX
            && StageUnitScript.GET(id) is { } unit; id++)
            if (!faces.Contains(unit.template)) faces.Add(unit.template);
        return [.. faces, .. new string?[LineupManager.MEMBEM_MAX - faces.Count]];
    }

    /// <summary>Whether the player may start another battle today. If not, a message tells him why.</summary>
    public static bool HasTry(LineupManager.KIND lineupKind)
    {
        var master = GameMaster.Instance;
        bool isOver = master.IsMaxDailyBattle(lineupKind);
        int price = master.GetBattleCost(BattleMode.Get(lineupKind).Type, master.GetRetryCount(lineupKind) + 1);
        if (!isOver && price == 0) return true;
        if (!TopPanel.IsToday()) return false; // A new day brings new battles, and the first of them costs less.
        if (isOver) PopupMessage.MSG(null, "", Lang.MSG("DONT_FELLOWSHIP"), modal: true, null);
        return !isOver;
    }

    public void SetData(LineupManager.KIND lineupKind)
    {
        this.lineupKind = lineupKind;
        RankingInfoButton.Active = lineupKind is LineupManager.KIND.DEFENCE or LineupManager.KIND.SUMMON;
        DropItemButton.Object.Active = lineupKind != LineupManager.KIND.FRIENDLY
            && UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.DROP) != null;
        Refresh();
    }

    /// <summary>
    /// Selects the stage for the next battle and shows its enemies. Only a completed stage can be played several times
    /// in a row.
    /// </summary>
    public void SetEnemyForStage(StageDataScript stage)
    {
        stageDataScript = stage;
        BattleMinusButton.Active = BattlePlusButton.Active = UserData.Instance.IsCompletedStage(stage.ID);
        GameMaster.Instance.SetSelectedStage(stage.ID);
        GameMaster.Instance.DecRetryForWorld();
        ShowCount();
        LinkUnitFace.Active = stage.LinkUnit > 0;
        if (stage.LinkUnit > 0) Show(LinkUnitFace, StageUnitScript.GET(stage.LinkUnit)?.template);
        ShowEnemies(GetWorldEnemys(stage));
    }

    public void RefreshDropInfo()
    {
        if (lineupKind == LineupManager.KIND.WORLD && DropItemPopupManager.GET() is { Object.Active: true })
            OnClickDropInfo();
    }

    /// <summary>Shows the heroes of a tombstone as opponents.</summary>
    /// <param name="heroes">Heroes in the order in which the tombstone lists them; null to hide them.</param>
    public void SetTombstoneEnemys(IReadOnlyList<HeroInfo>? heroes)
    {
        BattleMinusButton.Active = BattlePlusButton.Active = heroes != null;
        ShowCount();
        if (heroes == null) ShowOpponent(false);
        else ShowEnemies([.. heroes.Reverse().Select(info => new HeroData(info, isOwn: false).GetFace())]);
    }

    /// <summary>Shows the heroes who rest after a league match.</summary>
    /// <param name="text">Five hero IDs separated by commas; 0 for nobody.</param>
    public void SetRestHeroForLeague(string text)
    {
        StageUnitScript?[] resting = text.Split(',') is { Length: LineupManager.MEMBEM_MAX } ids
            ? [.. ids.Select(id => StageUnitScript.GET(Cell.ToInt(id)))]
            : [];
        RestHeroes = [.. resting.Select(unit => unit?.name ?? "")];
        ShowEnemies([.. resting.Select(unit => unit?.template)]);
        EnemyLineupButton.Part("Desc").Active = true;
        EnemyLineupButton.Part("RestHeroButton").Active = resting.Any(unit => unit != null);
        for (int i = 0; i < LineupManager.MEMBEM_MAX; i++)
            FaceOf(LineupButton, i).Part("zzz").Active = LineupManager.Instance.GetLineup(lineupKind, i) is { } hero
                && LineupManager.Instance.IsLeagueRest(hero.ID);
        Refresh();
    }

    /// <summary>Shows or hides the heroes who rest this season, once the server has named them.</summary>
    public void ShowRestHeroes(bool isShown) => EnemyLineupButton.Active = isShown && RestHeroes.Count > 0;

    public void SetEnemyClanFriendly(IReadOnlyList<int>? ids, IReadOnlyList<int>? skins)
    {
        EnemyLineupButton.SiblingIndex = int.MaxValue;
        if (ids == null) ShowOpponent(true);
        else ShowEnemies([.. ids.Select((id, i) => FaceOf(id, skins?.ElementAtOrDefault(i) ?? 0))]);

        static string? FaceOf(int id, int skin)
        {
            string? face = StageUnitScript.GET(id)?.template;
            return face != null && skin > 0 ? $"{face}_{skin}" : face;
        }
    }

    [FixedName] public void SetEnemyForConquest(IReadOnlyList<int>? ids) =>
        SetEnemyClanFriendly(ids is { Count: > 0 } ? ids : null, null);

    public void SetStartButtonEnabled(bool on)
    {
        isButtonInteractable = BattleButton.Usable = on;
        BattleCountText.Object.Active = on && BattlePlusButton.Active;
    }

    public void SetButtonEnabledForWorld(bool on)
    {
        SetStartButtonEnabled(on);
        DropItemButton.Usable = on;
        if (on) return;
        ShowOpponent(false);
        LinkUnitFace.Active = BattleMinusButton.Active = BattlePlusButton.Active = false;
    }

    [FixedName] public void SetButtonEnabled(bool on) => isButtonInteractable = on;

    public void OnClickBattleButton()
    {
        if (isButtonInteractable && HasTry(lineupKind)) GameMaster.Instance.BattleStart(lineupKind, LetDepart);

        void LetDepart(Action request)
        {
            departure.Stop();
            departure = Start(Depart(request));
        }
    }

    public void OnClickBattlePlusButton()
    {
        if (!isButtonInteractable) return;
        if (GameMaster.Instance.IncRetry(lineupKind) < 0 && !IsTombstone
            && lineupKind is LineupManager.KIND.WORLD or LineupManager.KIND.LEAGUE)
        {
            isButtonInteractable = false; // Otherwise a held button would open one message after the other.
            PopupMessage.MSG(null, "", BattleSeriesLimit.Text(lineupKind), modal: true,
                () => isButtonInteractable = true);
        }
        ShowCount();
    }

    public void OnClickBattleMinusButton()
    {
        if (!isButtonInteractable) return;
        GameMaster.Instance.DecRetry(lineupKind);
        ShowCount();
    }

    public void OnClickLineupButton()
    {
        SoundManager.instance.PlayUISound(SoundManager.UISound.lineup);
        UIViewManager.Instance.PushView(View.lineup, LineupView.BuildInitData(lineupKind));
    }

    public void OnClickDropInfo()
    {
        if (DropItemPopupManager.GET() is not { } finds) return;
        switch (lineupKind)
        {
            case LineupManager.KIND.WORLD when IsTombstone: finds.SetTombstoneDropPopup(); break;
            case LineupManager.KIND.WORLD when stageDataScript != null: finds.SetWorldDropPopup(stageDataScript); break;
            case LineupManager.KIND.LEAGUE: finds.SetLeagueDropPopup(); break;
            case LineupManager.KIND.DEFENCE: finds.SetDefenceDropPopup(); break;
            case LineupManager.KIND.SUMMON: finds.SetSummonDropPopup(); break;
            case LineupManager.KIND.CONQUEST: finds.SetConquestDropPopup(); break;
        }
    }

    public void OnClickRankingInfo() => WarIslandRankingPanel.Open(lineupKind);

    public void OnClickLeagueRestHero() =>
        TutorialManager.Instance.goGuideTutorialSort(TutorialScript.SORT.GUIDE_LEAGUE_REST_HERO, [.. RestHeroes]);

    protected override void OnCreate()
    {
        BattlePlusButton.GetOrAdd<PressSettingCountButton>().Held = OnClickBattlePlusButton;
        BattleMinusButton.GetOrAdd<PressSettingCountButton>().Held = OnClickBattleMinusButton;
    }

    protected override void OnShow()
    {
        StartEffect.Active = false;
        isButtonInteractable = true;
        Refresh();
    }

    protected override void OnHide() => Heroes.Reset();

    /// <summary>
    /// Returns the face for a position of the lineup. Position 0 is the last child, which the template places at the
    /// left.
    /// </summary>
    static SceneObject FaceOf(SceneObject button, int position) =>
        button.Part("Faces").Children[LineupManager.MEMBEM_MAX - 1 - position];

    static void Show(SceneObject cell, string? face) =>
        cell.Get<HeroFace>()!.SetData(StageUnitScript.GET(face?.Split('_')[0] ?? "")?.race ?? Unit.RACE.ALL, face);

    /// <summary>Lets the heroes run off, and then requests the battle.</summary>
    IEnumerator<Wait> Depart(Action request)
    {
        IgnoreClicks.ON(2 * StartTime);
        isButtonInteractable = false;
        StartEffect.Active = true;
        Heroes.Play("off");
        SoundManager.instance.PlayUISound(SoundManager.UISound.battle_start);
        Start(Preload(BattleMode.Get(lineupKind)));
        yield return Wait.Seconds(StartTime);
        request();
        // Controls are locked until the reply. If the server refuses the battle, the next press may come at once.
        isButtonInteractable = true;
        StartEffect.Active = false;
        yield return Wait.Seconds(StartTime);
        Heroes.Play("back");
    }

    /// <summary>
    /// Reads templates of the coming battle while the button glows, so that the loading screen has less to do.
    /// </summary>
    static IEnumerator<Wait> Preload(BattleMode mode)
    {
        string[] enemies = mode.HasStory && GameMaster.Instance.GetSelectedStageData() is { } stage
            ? ILobby.Current.GetStageEnemies(stage)
            : [];
        foreach (string template in (string[])[.. BattleLoadingScene.TemplatesOf(mode),
            .. BattlePreloader.TemplatesOf(mode), .. enemies])
        {
            // Loads at most one template between two pictures, also if the window draws only 30 pictures a second.
            yield return Wait.Seconds(0.03f);
            _ = Resources.Load<SceneObject>(template);
        }
    }

    void Refresh()
    {
        for (int i = 0; i < LineupManager.MEMBEM_MAX; i++)
            Show(FaceOf(LineupButton, i), LineupManager.Instance.GetLineup(lineupKind, i)?.GetFace());
        string? warning = RankGap.Describe(lineupKind);
        Behind.Active = warning != null;
        Behind.Part<Label>("Words").Text = warning ?? "";
        ShowCount();
    }

    /// <summary>Shows the number of battles in a row, if the player can change it.</summary>
    void ShowCount()
    {
        BattleCountText.Show(GameMaster.Instance.GetRetryCount(lineupKind) + 1);
        BattleCountText.Object.Active = BattlePlusButton.Active;
    }

    void ShowEnemies(IReadOnlyList<string?> faces)
    {
        for (int i = 0; i < LineupManager.MEMBEM_MAX; i++)
            Show(FaceOf(EnemyLineupButton, i), faces.ElementAtOrDefault(i));
        ShowOpponent(true);
    }

    void ShowOpponent(bool isShown) => EnemyLineupButton.Active = Against.Active = isShown && ShowsEnemies;
}
