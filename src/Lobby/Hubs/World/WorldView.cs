using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>
/// The world map with all stages. Tapping a stage opens its page, from which the player can start the battle. Stages
/// that aren't unlocked yet are covered by plain paper.
/// </summary>
public sealed class WorldView : Screen
{
    /// <summary>Pages that can open together with the map. See <see cref="BuildInitData"/>.</summary>
    public enum View { none, stageInfo, tombsone, exploration, weekMission, treasureShip, challengeInfo, flag }

    /// <summary>The pages of this screen. The first is the map.</summary>
    enum Page { Map, Exploration, Challenge, Tombstone, WorldMission }

    /// <summary>Seconds until the map has scrolled to another stage.</summary>
    const float MoveTime = 0.5f;

    /// <summary>
    /// Distance of the selected stage's flag from the left edge of the screen, so that the flag is visible beside the
    /// open page.
    /// </summary>
    const float FlagAt = 458;

    /// <summary>Distance from the corner of the first locked stage's flag to the end of the painted road.</summary>
    const float RoadBeyondFlag = 10;

    /// <summary>Offset of the arrow over the newest stage from the corner of the stage's flag.</summary>
    static readonly Vector2 PointerAt = new(50, 68);

    /// <summary>Seconds until the road to a new stage is painted.</summary>
    const float PaintTime = 1.8f;

    /// <summary>
    /// Index of the newest stage that the player has seen unlocked, in the list of all stages. -1 if he hasn't seen the
    /// map yet.
    /// </summary>
    static int painted = -1;

    static Coroutine painting;

    int nowIndex;
    bool isMove;

    public required ScrollArea MapScroll { get; set; }
    public required Rect ClearedPath { get; set; }
    public required Rect Untold { get; set; }
    public required SceneObject WorldStages { get; set; }
    public required Rect MapEffect { get; set; }
    public required Image ChallengeBadge { get; set; }
    public required HeroLineupController HeroLineupController { get; set; }
    public required WorldStageInfo WorldStageInfo { get; set; }

    /// <summary>Whether the road to a new stage is being painted. Tutorials wait until it is complete.</summary>
    public static bool IsPainting => !painting.Ended;

    static StageDataScript[] Stages => StageDataScript.GET_LIST();

    /// <summary>Whether markers on the map may be animated. False while the page of a stage is open.</summary>
    public bool IsEffectOn => !WorldStageInfo.Object.Active;

    UIView Pages => Object.Get<UIView>()!;

    public static string BuildInitData(View view, int explorationRace) =>
        JsonSerializer.Serialize(new InitData(view, explorationRace));

    public void OnClickStage(int index)
    {
        WorldStageInfo.Init(Stages[index]);
        Choose(index);
        MapEffect.Object.Active = false;
    }

    public void OnClickStageId(int stageId)
    {
        for (int i = 0; i < Stages.Length; i++)
            if (Stages[i].ID == stageId) OnClickStage(i);
    }

    public void OnClickPrev() => MoveBy(-1);

    public void OnClickNext() => MoveBy(1);

    /// <summary>Opens the page with a guide's mission.</summary>
    /// <param name="index">Position of the guide who gives the mission.</param>
    public void OnClickEventStage(int index) => Pages.PushView((int)Page.WorldMission, $"{index}");

    public void OnClickExploration(Unit.RACE race) => Pages.PushView((int)Page.Exploration, $"{(int)race}");

    public void OnClickChallengeButton() => Pages.PushView((int)Page.Challenge);

    /// <summary>
    /// Opens the page of the tombstones. Also used when the player returns from a battle at a tombstone.
    /// </summary>
    public void OpenTombstone() => Pages.GoView((int)Page.Tombstone);

    protected override void OnCreate()
    {
        (Pages.InitAction, Pages.ReturnAction) = (Open, static () => { });
        HeroLineupController.SetData(LineupManager.KIND.WORLD);
        WorldStageInfo.OnChangePrev = OnClickPrev;
        WorldStageInfo.OnChangeNext = OnClickNext;
        WorldStageInfo.OnClose = CloseStageInfo;
        WorldStageInfo.OnChangeInfo = id => Flag(id).UpdateData(StageDataScript.GET(id)!);
        for (int i = 0; i < WorldStages.Children.Count; i++)
        {
            int index = i;
            WorldStages.Children[i].Get<WorldStage>()!.Touch.Tapped = () => GoToStage(index);
        }
        foreach (var race in (ReadOnlySpan<Unit.RACE>)[Unit.RACE.HISTORY, Unit.RACE.MYTHOLOGY, Unit.RACE.LITERATURE])
        {
            var whose = race;
            Part<Button>($"Road/MapScroll/Content/ExplorationEffect/{(int)race}").Tapped = () =>
                OnClickExploration(whose);
        }
    }

    protected override void OnShow()
    {
        (isMove, WorldStageInfo.IsEnableDrag) = (false, true);
        ShowMap();
        EventStage.OnClickEventStage += OnClickEventStage;
        TutorialTriggers.OnWorldMapShown();
    }

    protected override void OnHide() => EventStage.OnClickEventStage -= OnClickEventStage;

    /// <summary>Returns the flag of a stage on the map.</summary>
    WorldStage Flag(int stageId) => WorldStages.Children[stageId - 1].Get<WorldStage>()!;

    void Open(string? text)
    {
        var data = string.IsNullOrEmpty(text) ? new(View.none, -1) : JsonSerializer.Deserialize<InitData>(text)!;
        int fought = GameMaster.Instance.SelectedStageID;
        WorldStageInfo.Leave();
        ShowMap();
        Choose(Newest());
        MapScroll.Offset = PlaceOf(data.view is View.stageInfo or View.flag ? Math.Max(0, fought - 1) : Newest());
        switch (data.view)
        {
            case View.stageInfo: OnClickStageId(fought); break;
            case View.exploration when data.explorationRace > 0: OnClickExploration((Unit.RACE)data.explorationRace);
                break;
            case View.weekMission: OpenMission(); break;
            case View.challengeInfo: OnClickChallengeButton(); break;
            case View.tombsone: TombstoneMapButton.Enter(this); break;
            case View.treasureShip:
                JoeTreasureShip.Open(Pages.IsPageOnly ? UIViewManager.Instance.PopView : null);
                break;
        }
    }

    /// <summary>Selects a stage for the next battle and shows its enemies.</summary>
    void Choose(int index)
    {
        nowIndex = index;
        var stage = Stages[index];
        HeroLineupController.SetEnemyForStage(stage);
        HeroLineupController.SetButtonEnabledForWorld(GameMaster.Instance.IsUnlockStage(stage.ID));
        HeroLineupController.RefreshDropInfo();
    }

    /// <summary>Opens the first of the guides' weekly missions that isn't complete.</summary>
    void OpenMission()
    {
        int index = UserRecord.Instance.WorldMissionList.FindIndex(mission =>
            mission != null && mission.c < WorldMissionScript.GET(mission.i)?.count);
        if (index >= 0) OnClickEventStage(index);
    }

    void ShowMap()
    {
        foreach (var stage in Stages) Flag(stage.ID).UpdateData(stage);
        int newest = Newest(), known = painted < 0 ? newest : Math.Min(painted, newest);
        if (painting.Ended) ShowPath(PathEndOf(known));
        if (Running)
        {
            if (known < newest) painting = Start(PaintPath(PathEndOf(known), PathEndOf(newest)));
            painted = newest;
        }
        ChallengeBadge.Sprite = Resources.Load<Sprite>($"banner/b_i_{UserData.Instance.GetChallengeLevel()}");
        ShowPointer();
    }

    /// <summary>Returns how far the painted path reaches for a stage.</summary>
    float PathEndOf(int stage) =>
        stage + 1 < Stages.Length ? FlagOf(stage + 1).Offset.X + RoadBeyondFlag : MapScroll.Content.Size.X;

    void ShowPath(float end)
    {
        float whole = MapScroll.Content.Size.X;
        ClearedPath.Size = ClearedPath.Size with { X = end };
        Untold.Size = Untold.Size with { X = whole - end };
        Untold.Object.Active = end < whole;
    }

    IEnumerator<Wait> PaintPath(float from, float to)
    {
        yield return Wait.Until(() => GameMaster.Instance.isLoadingComplete && TutorialScreens.IsReached());
        SoundManager.instance.PlayUISound(SoundManager.UISound.reward_spray);
        yield return Wait.Over(PaintTime, share => ShowPath(float.Lerp(from, to, share)), Ease.Soft, isReal: true);
    }

    /// <summary>Shows an arrow over the newest stage if it isn't complete.</summary>
    void ShowPointer()
    {
        int newest = Newest();
        MapEffect.Object.Active = IsEffectOn && !UserData.Instance.IsCompletedStage(Stages[newest].ID);
        MapEffect.Offset = FlagOf(newest).Offset + PointerAt;
    }

    void GoToStage(int index)
    {
        if (isMove) return;
        OnClickStage(index);
        Start(Move(index));
    }

    void MoveBy(int by)
    {
        int to = nowIndex + by;
        if (isMove || to < 0 || to >= Stages.Length || TutorialManager.Instance.isPlayTutorial()) return;
        GoToStage(to);
    }

    IEnumerator<Wait> Move(int index)
    {
        isMove = true;
        Vector2 from = MapScroll.Offset, to = PlaceOf(index);
        yield return Wait.Over(MoveTime, share => MapScroll.Offset = Vector2.Lerp(from, to, share), Ease.Out,
            isReal: true);
        isMove = false;
    }

    Vector2 PlaceOf(int index) => new(Math.Clamp(FlagOf(index).Offset.X - FlagAt, 0, MapScroll.Reach.X), 0);

    Rect FlagOf(int index) => WorldStages.Children[index].Get<Rect>()!;

    void CloseStageInfo()
    {
        Choose(Newest());
        ShowPointer();
    }

    /// <summary>Index of the newest unlocked stage in the list of all stages.</summary>
    static int Newest()
    {
        int last = 0;
        while (last + 1 < Stages.Length && GameMaster.Instance.IsUnlockStage(Stages[last + 1].ID)) last++;
        return last;
    }

    sealed record InitData(View view, int explorationRace);

    internal static void ResetStatics()
    {
        painted = -1;
        painting = default;
    }
}
