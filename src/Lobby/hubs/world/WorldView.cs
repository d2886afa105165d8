using System.Text.Json;

namespace Fablemarch.Lobby;

/// <summary>
/// The map of tales: one painted road. What nobody has told yet lies under bare paper. A touched tale opens its page beside the road,
/// and March! begins it.
/// </summary>
public sealed class WorldView : Screen
{
    public enum View { none, stageInfo, tombsone, exploration, weekMission, treasureShip, challengeInfo, flag }

    /// <summary>The pages of the map, beside the road itself.</summary>
    enum Page { Road, Porch, Night, Tombstone, WorldMission }

    /// <summary>How long the road takes to another tale.</summary>
    const float MoveTime = 0.5f;

    /// <summary>So far from the left edge stands the tale that is open: its page leaves that much of the road.</summary>
    const float FlagAt = 458;

    /// <summary>The road is painted up to here before the first flag that is shut.</summary>
    const float Painted = 10;

    /// <summary>From the corner of a flag.</summary>
    static readonly Vector2 PointerAt = new(50, 68);

    /// <summary>The next tale on the road colours itself in.</summary>
    const float PaintTime = 1.8f;

    /// <summary>The newest tale that the player has seen open; -1 before he has seen the map.</summary>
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

    /// <summary>Nobody talks over that.</summary>
    public static bool IsPainting => !painting.Ended;

    static StageDataScript[] Tales => StageDataScript.GET_LIST();

    /// <summary>Whether the road is free, and its marks may call for attention.</summary>
    public bool IsEffectOn => !WorldStageInfo.Object.Active;

    UIView Pages => Object.Get<UIView>()!;

    public static string BuildInitData(View view, int explorationRace) => JsonSerializer.Serialize(new InitData(view, explorationRace));

    public void OnClickStage(int index)
    {
        WorldStageInfo.Init(Tales[index]);
        Choose(index);
        MapEffect.Object.Active = false;
    }

    public void OnClickStageId(int stageId)
    {
        for (int i = 0; i < Tales.Length; i++)
            if (Tales[i].ID == stageId) OnClickStage(i);
    }

    public void OnClickPrev() => Turn(-1);

    public void OnClickNext() => Turn(1);

    /// <param name="index">Of the guide who asks.</param>
    public void OnClickEventStage(int index) => Pages.PushView((int)Page.WorldMission, $"{index}");

    public void OnClickExploration(Unit.RACE race) => Pages.PushView((int)Page.Porch, $"{(int)race}");

    public void OnClickChallengeButton() => Pages.PushView((int)Page.Night);

    /// <summary>Also for whoever comes back to them.</summary>
    public void OpenTombstone() => Pages.GoView((int)Page.Tombstone);

    protected override void OnCreate()
    {
        (Pages.InitAction, Pages.ReturnAction) = (Open, static () => { });
        HeroLineupController.SetData(LineupManager.KIND.WORLD);
        (WorldStageInfo.OnChangePrev, WorldStageInfo.OnChangeNext, WorldStageInfo.OnClose) = (OnClickPrev, OnClickNext, CloseStageInfo);
        WorldStageInfo.OnChangeInfo = id => Flag(id).UpdateData(StageDataScript.GET(id)!);
        for (int i = 0; i < WorldStages.Children.Count; i++)
        {
            int index = i;
            WorldStages.Children[i].Get<WorldStage>()!.Touch.Tapped = () => Touch(index);
        }
        foreach (var race in (ReadOnlySpan<Unit.RACE>)[Unit.RACE.HISTORY, Unit.RACE.MYTHOLOGY, Unit.RACE.LITERATURE])
        {
            var whose = race;
            Part<Button>($"Road/MapScroll/Content/ExplorationEffect/{(int)race}").Tapped = () => OnClickExploration(whose);
        }
    }

    protected override void OnShow()
    {
        (isMove, WorldStageInfo.IsEnableDrag) = (false, true);
        ShowRoad();
        EventStage.OnClickEventStage += OnClickEventStage;
        TutorialTriggers.OnWorldMapShown();
    }

    protected override void OnHide() => EventStage.OnClickEventStage -= OnClickEventStage;

    WorldStage Flag(int stageId) => WorldStages.Children[stageId - 1].Get<WorldStage>()!;

    void Open(string? text)
    {
        var data = string.IsNullOrEmpty(text) ? new(View.none, -1) : JsonSerializer.Deserialize<InitData>(text)!;
        int fought = GameMaster.Instance.SelectedStageID;
        WorldStageInfo.Leave();
        ShowRoad();
        Choose(Newest());
        MapScroll.Offset = PlaceOf(data.view is View.stageInfo or View.flag ? Math.Max(0, fought - 1) : Newest());
        switch (data.view)
        {
            case View.stageInfo: OnClickStageId(fought); break;
            case View.exploration when data.explorationRace > 0: OnClickExploration((Unit.RACE)data.explorationRace); break;
            case View.weekMission: OpenFavour(); break;
            case View.challengeInfo: OnClickChallengeButton(); break;
            case View.tombsone: TombstoneMapButton.Enter(this); break;
            case View.treasureShip: JoeTreasureShip.Open(null); break;
        }
    }

    /// <summary>Where March! leads: to the tale that is open, else to the newest, without a touch at its flag.</summary>
    void Choose(int index)
    {
        nowIndex = index;
        var stage = Tales[index];
        HeroLineupController.SetEnemyForStage(stage);
        HeroLineupController.SetButtonEnabledForWorld(GameMaster.Instance.IsUnlockStage(stage.ID));
        HeroLineupController.RefreshDropInfo();
    }

    /// <summary>The first that is not done yet.</summary>
    void OpenFavour()
    {
        int index = UserRecord.Instance.WorldMissionList.FindIndex(mission => mission != null && mission.c < WorldMissionScript.GET(mission.i)?.count);
        if (index >= 0) OnClickEventStage(index);
    }

    void ShowRoad()
    {
        foreach (var tale in Tales) Flag(tale.ID).UpdateData(tale);
        int newest = Newest(), known = painted < 0 ? newest : Math.Min(painted, newest);
        if (painting.Ended) ShowTold(PathEndOf(known));
        if (Running)
        {
            if (known < newest) painting = Start(Paint(PathEndOf(known), PathEndOf(newest)));
            painted = newest;
        }
        ChallengeBadge.Sprite = Resources.Load<Sprite>($"banner/b_i_{UserData.Instance.GetChallengeLevel()}");
        ShowPointer();
    }

    float PathEndOf(int tale) => tale + 1 < Tales.Length ? FlagOf(tale + 1).Offset.X + Painted : MapScroll.Content.Size.X;

    void ShowTold(float told)
    {
        float whole = MapScroll.Content.Size.X;
        (ClearedPath.Size, Untold.Size) = (ClearedPath.Size with { X = told }, Untold.Size with { X = whole - told });
        Untold.Object.Active = told < whole;
    }

    IEnumerator<Wait> Paint(float from, float to)
    {
        yield return Wait.Until(() => GameMaster.Instance.isLoadingComplete && TutorialScreens.IsReached());
        SoundManager.instance.PlayUISound(SoundManager.UISound.reward_spray);
        yield return Wait.Over(PaintTime, share => ShowTold(float.Lerp(from, to, share)), Ease.Soft, isReal: true);
    }

    /// <summary>Over the tale that goes on.</summary>
    void ShowPointer()
    {
        int newest = Newest();
        MapEffect.Object.Active = IsEffectOn && !UserData.Instance.IsCompletedStage(Tales[newest].ID);
        MapEffect.Offset = FlagOf(newest).Offset + PointerAt;
    }

    void Touch(int index)
    {
        if (isMove) return;
        OnClickStage(index);
        Start(Move(index));
    }

    void Turn(int by)
    {
        int to = nowIndex + by;
        if (isMove || to < 0 || to >= Tales.Length || TutorialManager.Instance.isPlayTutorial()) return;
        Touch(to);
    }

    IEnumerator<Wait> Move(int index)
    {
        isMove = true;
        Vector2 from = MapScroll.Offset, to = PlaceOf(index);
        yield return Wait.Over(MoveTime, share => MapScroll.Offset = Vector2.Lerp(from, to, share), Ease.Out, isReal: true);
        isMove = false;
    }

    Vector2 PlaceOf(int index) => new(Math.Clamp(FlagOf(index).Offset.X - FlagAt, 0, MapScroll.Reach.X), 0);

    Rect FlagOf(int index) => WorldStages.Children[index].Get<Rect>()!;

    void CloseStageInfo()
    {
        Choose(Newest());
        ShowPointer();
    }

    /// <summary>The position of the last tale that is open.</summary>
    static int Newest()
    {
        int last = 0;
        while (last + 1 < Tales.Length && GameMaster.Instance.IsUnlockStage(Tales[last + 1].ID)) last++;
        return last;
    }

    sealed record InitData(View view, int explorationRace);

    internal static void ResetStatics()
    {
        painted = -1;
        painting = default;
    }
}
