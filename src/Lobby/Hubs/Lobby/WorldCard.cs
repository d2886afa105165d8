namespace Fablemarch.Lobby;

/// <summary>
/// The button to the world map. Shows the stage that the player visited most recently, or the next stage if that one is
/// complete, with three heroes of the lineup and the boss.
/// </summary>
public sealed class WorldCard : Component
{
    const int HeroCount = 3; // Number of heroes who are shown in the stage.

    public required ScenePreview View { get; set; }
    public required Portrait WorldBoss { get; set; }
    public required Label Chapter { get; set; }
    public required Image WorldChallengeLevel { get; set; }

    /// <summary>
    /// Text that explains the sign of the player's challenge level, or tells how many stages he has won for the next
    /// level.
    /// </summary>
    public required Label ToldAgain { get; set; }

    /// <summary>
    /// Returns the stage that the player played last. If it is complete, returns the first one that isn't.
    /// </summary>
    static StageDataScript FindStage()
    {
        var last = StageDataScript.GET(SettingManager.Instance.GetWorldLastStage());
        if (last != null && !UserData.Instance.IsCompletedStage(last.ID)) return last;
        var stages = StageDataScript.GET_LIST();
        return stages.FirstOrDefault(one => !UserData.Instance.IsCompletedStage(one.ID)) ?? last ?? stages[^1];
    }

    protected override void OnShow()
    {
        var stage = FindStage();
        var boss = StageUnitScript.GET(stage.BossName);
        WorldBoss.Object.Active = boss != null && UserData.Instance.GetStageNow(stage.ID) > 0;
        if (boss != null) WorldBoss.Figure = boss.template;
        Chapter.Text = stage.Name;

        int level = UserData.Instance.GetChallengeLevel();
        WorldChallengeLevel.Object.Active = ToldAgain.Object.Parent!.Active = level > 0;
        int next = level < StageDataScript.CHALLENGE_MAX
            ? UserData.Instance.GetCompleteChallengeLevelCount(level + 1)
            : 0;
        ToldAgain.Text = next > 0 ? Lang.Format("NEXT_CHALLENGE_LEVEL", level + 101, next)
            : Lang.Format("CHALLENGE_LEVEL_TITLE", $"{100 + level}{Lang.PERCENT}");
        WorldChallengeLevel.Sprite = UserBanner.GET_ICON_IMAGE(level);

        HeroData[] heroes = [.. (LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)
            ?? []).OfType<HeroData>().Take(HeroCount)];
        View.Template = "templates/lobby/square/march";
        View.Preparing = place => ShowStage(place, stage.ID, heroes);
    }

    void ShowStage(SceneObject place, int stage, HeroData[] heroes)
    {
        place.GetBelow<StageView>(hiddenToo: true)!.Stage =
            Loop.Assets.Load<Stage>(Loop.StringCache.Get($"stage_{stage}:1"));
        string[] marks = ["First", "Second", "Third"];
        for (int i = 0; i < HeroCount; i++) HeroFigureSetup.Show(place.Find(marks[i])!, heroes.ElementAtOrDefault(i));
    }
}
