/*
 * Shows one stage of the world map at a time and sends the requests that change its challenge
 * level. Init stores the stage and lets SelectStage fill the page from the player's data.
 * ShowHarder and an answered level change run SelectStage again. The page knows neither its
 * neighbours on the map nor the map's flags, so it reports swipes, closing and changed data
 * through callbacks that WorldView sets. Replies can arrive when another stage is already open, so
 * their handlers compare the stage they asked for with the current one.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Page with the details of a stage: the boss, tips, the challenge level and the ranking.</summary>
public sealed class WorldStageInfo : Screen, IDrag
{
    /// <summary>Distance that a finger must move to open the next or previous stage.</summary>
    const float SwipeDistance = 300;

    /// <summary>
    /// Share of the advised levels below which they are shown in red. Good weapons and bookmarks make up for a smaller
    /// difference.
    /// </summary>
    const float NearlyStrongEnough = 0.9f;

    /// <summary>
    /// Null until Init has run, so nothing that reads the stage or its level may be called before.
    /// </summary>
    StageDataScript script = null!;
    /// <summary>
    /// Adds one to the level that the page shows, without a request. OnHide clears it.
    /// </summary>
    bool isHarder;

    /// <summary>Whether swiping can open another stage. False while a battle is loading.</summary>
    public static bool IsEnableDrag { get; set; } = true;

    public Action OnChangePrev { get; set; } = () => { };
    public Action OnChangeNext { get; set; } = () => { };
    public Action OnClose { get; set; } = () => { };

    /// <summary>Called with the stage's ID when its data on the map must be updated.</summary>
    public Action<int> OnChangeInfo { get; set; } = _ => { };

    public required Toggle InfoTab { get; set; }
    public required Toggle RankingTab { get; set; }
    public required Image Place { get; set; }
    public required Image RaceBorder { get; set; }
    public required Portrait BossImage { get; set; }
    public required Label Title { get; set; }
    public required Button DowngradeButton { get; set; }
    public required Button UpgradeButton { get; set; }
    public required Label DazoHint { get; set; }
    public required Label BossInfo { get; set; }
    public required Label Status { get; set; }
    public required Label RecommendHero { get; set; }
    public required SceneObject EnvPanel { get; set; }
    public required Image EnvIcon { get; set; }
    public required Label EnvDesc { get; set; }
    public required SceneObject FirstClearPanel { get; set; }
    public required Label FirstClearReward { get; set; }
    public required SceneObject LockDesc { get; set; }
    public required Label LockDescText { get; set; }
    public required Layout Content { get; set; }
    public required SceneObject NoRankingText { get; set; }
    public required SceneObject NoChallengeText { get; set; }

    /// <summary>
    /// Level that the page describes, which a preview raises by one. With 10 substages and a stage
    /// position of 13, LevelOf gives 13 - 10 - 1 = 2, and a preview shows 3.
    /// </summary>
    int Level => WorldStage.LevelOf(script) + (isHarder ? 1 : 0);

    /// <summary>Whether the player may try the next challenge level.</summary>
    bool IsHarderOpen => Level < UserData.Instance.GetHighestOpenChallenge(script.ID);

    public void Init(StageDataScript stage)
    {
        // Must be read before the next two lines overwrite both values. The page slides in only if
        // it was already open with a different stage.
        bool isOther = Object.Active && script != stage;
        script = stage;
        Object.Active = true;
        SelectStage();
        if (isOther) SlideIn.Play(Object);
    }

    /// <summary>Raises the challenge level of the stage, up to the highest one that the player may try.</summary>
    public void OnClickUpgrade() =>
        Move(answered => StageUpgrade.Request(script.ID, WhileAlive((StageUpgrade _) => answered())));

    /// <summary>Lowers the challenge level of the stage.</summary>
    public void OnClickDowngrade() =>
        Move(answered => StageDowngrade.Request(script.ID, WhileAlive((StageDowngrade _) => answered())));

    /// <summary>
    /// Shows what the next challenge level asks for, until the page is closed. The stage itself keeps its level. For a
    /// lesson.
    /// </summary>
    public void ShowHarder()
    {
        isHarder = UserData.Instance.IsCompletedStage(script.ID) && Level < StageDataScript.CHALLENGE_MAX;
        SelectStage();
    }

    public void OnClickPrev() => OnChangePrev();

    public void OnClickNext() => OnChangeNext();

    public void Leave()
    {
        // WorldView also calls this when the page is closed already, and OnClose must not run
        // then. The page is made inactive before OnClose, because WorldView shows the arrow over
        // the newest stage only if this page is inactive.
        if (!Object.Active) return;
        Object.Active = false;
        OnClose();
    }

    protected override void OnCreate()
    {
        Object.GetOrAdd<Popup>().CloseAction = Leave;
        // Explains a refused tap only while the next level is locked, the same condition by which
        // ShowArrows makes the button unusable.
        UpgradeButton.Refused = () =>
        {
            if (!IsHarderOpen) PopupMessage.MSG(null, "", WorldMode.NameNextChallenge(script), modal: true, null);
        };
        RankingTab.Changed += isOn =>
        {
            if (isOn) InitRankList();
            var (next, before) = isOn ? (RankingTab, InfoTab) : (InfoTab, RankingTab);
            Afterimage.FadeInFrontOf(next.Page!, Interface.Get(Loop).CaptureSeen(before.Page!));
            SlideIn.Appear(next.Page!);
        };
    }

    protected override void OnHide() => (InfoTab.On, isHarder) = (true, false);

    /// <summary>
    /// Takes a drag only if it goes more sideways than up or down. An exact diagonal isn't taken.
    /// </summary>
    bool IDrag.Wants(Vector2 way) => MathF.Abs(way.X) > MathF.Abs(way.Y);

    void IDrag.OnDrag(Pointer pointer) { }

    void IDrag.OnDragEnd(Pointer pointer)
    {
        // Positive if the finger moved to the right, which opens the previous stage. A move of
        // exactly SwipeDistance does nothing.
        float moved = pointer.At.X - pointer.From.X;
        if (!IsEnableDrag || MathF.Abs(moved) <= SwipeDistance) return;
        if (moved > 0) OnChangePrev();
        else OnChangeNext();
    }

    /// <summary>Formats a heading.</summary>
    static string Head(string key) => $"<color=amberL>{Lang.MSG(key)}</color>";

    /// <summary>
    /// Runs a request that changes the level, for completed stages only. If the player has gone to
    /// another stage before the reply, the page keeps showing that one, and only the map's entry
    /// for the stage that was asked about is updated.
    /// </summary>
    void Move(Action<Action> request)
    {
        if (!UserData.Instance.IsCompletedStage(script.ID)) return;
        var asked = script;
        request(() =>
        {
            ShowArrows();
            if (asked == script) SelectStage();
            else OnChangeInfo(asked.ID);
        });
    }

    void ShowArrows()
    {
        int level = Level;
        DowngradeButton.Object.Active = level > 0;
        DowngradeButton.Usable = true;
        // Below the top level the button stays visible even if the next level is locked, so that a
        // tap on it can be answered with an explanation.
        UpgradeButton.Object.Active = UserData.Instance.IsCompletedStage(script.ID)
            && level < StageDataScript.CHALLENGE_MAX;
        UpgradeButton.Usable = IsHarderOpen;
    }

    /// <summary>
    /// A preview passes the next stage position instead of the real one. With 10 substages, a
    /// completed stage at position 11 has 100%, and its preview at position 12 shows 101%.
    /// </summary>
    string DescribeProgress() => isHarder
        ? $"<color=redL>{WorldStage.GetStageProgress(script, UserData.Instance.GetStageNow(script.ID) + 1)}</color>"
        : WorldStage.ProgressWithColor(script);

    void SelectStage()
    {
        var (user, level) = (UserData.Instance, Level);
        bool isOpen = GameMaster.Instance.IsUnlockStage(script.ID);
        string progress = isOpen ? DescribeProgress() : "";
        Title.Text = progress == "" ? script.Name : $"{progress} {script.Name}";
        ShowArrows();

        var boss = StageUnitScript.GET(script.BossName);
        BossImage.Figure = boss?.template ?? "";
        Place.Sprite = Resources.Load<Sprite>($"tale/tale_{script.ID}");
        RaceBorder.Color = RaceTint.Of(script);
        string hint = user.IsCompletedStage(script.ID) ? "TALE_BEGAN" : "DAZO_HINT";
        DazoHint.Text = $"{Head(hint)}\n{script.Tip}";
        BossInfo.Text = $"{Lang.Format("LABEL_AND_NAME", Head("BOSS"), boss?.name)}\n{script.BossDesc}";
        RecommendHero.Text = StageUnitScript.GET(script.Hero)?.name ?? "";
        var (rank, tech) = script.NeededNow(level);
        // A missing lineup counts as empty, and OfType drops empty places.
        HeroData[] five = [.. (LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)
            ?? []).OfType<HeroData>()];
        // The sum is compared with a full team, so each empty place counts as a hero with rank and
        // tech 0. If rank 30 and tech 20 are advised, the heroes need 50 * 0.9 = 45 per place on
        // average to avoid the red text.
        bool isTooHard =
            five.Sum(hero => hero.Rank + hero.Tech) < LineupManager.MEMBEM_MAX * (rank + tech) * NearlyStrongEnough;
        Status.Object.Parent!.Part<Label>("Head").Key = user.IsCompletedStage(script.ID)
            ? "STAGE_ADVISED"
            : "STAGE_ADVISED_NEXT";
        Status.Text = Lang.Format("STAGE_ADVISED_LEVELS", rank, tech);
        Status.Color = Interface.Palette[isTooHard ? "redD" : "ink"];

        // Challenge levels start at 1 and the array at 0, so level 1 reads the first value. The
        // normal stage has no weather, and the empty text hides the panel.
        EnvDesc.Text = level > 0 ? StageDataScript.DescribeWeather(script.Env, script.EnvValue[level - 1]) : "";
        EnvPanel.Active = EnvDesc.Text != "";
        EnvIcon.Sprite = script.GetEnvImage();
        FirstClearPanel.Active = level > 0 && !user.IsCompleteChallenge(script.ID, level);
        FirstClearReward.Show(level, Notation.Times);
        LockDesc.Active = !isOpen;
        LockDescText.Text = Lang.Format("WORLD_LOCK_DESC", StageDataScript.GET(script.ID - 1)?.Name);
        // Opening the tab loads the ranking. If it is open already, a change of stage or level
        // must load it here.
        if (RankingTab.On) InitRankList();
        OnChangeInfo(script.ID);
    }

    void InitRankList()
    {
        NoChallengeText.Active = Level == 0;
        // Hides the rows of the stage shown before until the reply arrives. They stay hidden if
        // the request fails.
        NoRankingText.Active = Content.Object.Active = false;
        if (Level == 0) return;
        var asked = script;
        StageChallengeRank.Request(script.ID, WhileAlive((StageChallengeRank reply) =>
        {
            // Drops a reply for a stage that is no longer shown, or one that arrives after the
            // level was lowered to 0, where NoChallengeText takes the place of the list.
            if (!reply.IsSucceed() || asked != script || Level == 0) return;
            NoRankingText.Active = reply.t_l.Length == 0;
            Content.Object.Active = reply.t_l.Length > 0;
            Content.Show([.. reply.t_l.Index()], ShowRankingRow);
        }));
    }

    static void ShowRankingRow(SceneObject row, (int Index, TopRanking One) entry)
    {
        // Ranks follow the order of the reply: the entry at index 0 gets rank 1.
        row.Part<Label>("Rank").Text = Lang.Format("LEAGUE_RANK", entry.Index + 1);
        row.Part<Label>("Nickname").Text = entry.One.nickname;
        row.Part<Label>("Point").Text = Lang.Format("BATTLE_RESULT_POINT", UIDefine.POINT_WITH_K(entry.One.s));
    }

    internal static void ResetStatics() => IsEnableDrag = true;
}
