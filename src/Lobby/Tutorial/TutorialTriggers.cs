using Fablemarch.Rules;
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Starts tutorials when the player has made a certain progress. For the first visit to a screen, add a
/// <see cref="FirstVisitTutorial"/> to it.
/// </summary>
static class TutorialTriggers
{
    /// <summary>
    /// Number of the stage that unlocks the clans (SecondStage), and of the one that unlocks the war island
    /// (ThirdStage).
    /// </summary>
    public const int SecondStage = 2, ThirdStage = 3;

    // Up to this level of sync (overall progress), a tutorial explains how to ask the support.
    const int BeginnerSyncIndex = 2;

    internal static bool IsCompleted(int stageId) =>
        StageDataScript.GET(stageId) is { } stage && WorldStage.GetStageProgressInt(stage) >= WorldStage.FullProgress;

    /// <summary>Whether the player can research a hero and has never done so before.</summary>
    static bool IsFirstToCome => ResearchScript.GET_LIST(ResearchScript.KIND.HERO) is var researches
        && researches.Any(research => research.isMeetCondition())
        && !researches.Any(research => UserRecord.Instance.IsCompleteResearch(research.ID));

    static IEnumerable<SORT> OnMap()
    {
        if (EventRecord.Instance.CheckEventTime(EVENT_KIND.TRESURE_HUNT)) yield return SORT.EVENT_TREASURE_HUNT;
        if (IsFirstToCome) yield return SORT.FIRST_RESEARCH_HERO;
        if (IsCompleted(SecondStage)) yield return SORT.WORLD_PLAY_2;
        if (IsCompleted(ThirdStage))
        {
            // Requested here, too: otherwise the war island would stay closed for a player who has never talked to Joe.
            yield return SORT.FIRST_JOE;
            yield return SORT.FIRST_JOE3;
        }
        if (UserData.Instance.GetSyncRate(UserData.Instance.Exp) >= SyncLevels.TombstonePercent)
            yield return SORT.SYNC_50_WORLD_VIEW;
        if (StageDataScript.GET_LIST().All(stage => UserData.Instance.IsCompletedStage(stage.ID)))
            yield return SORT.WORLD_PLAY_100;
    }

    static IEnumerable<SORT> OnWarIsland()
    {
        for (int level = 1; level <= ChallengeLevels.Levels; level++)
        {
            int stages = StageDataScript.GET_LIST().Count(stage =>
                UserData.Instance.IsCompleteChallenge(stage.ID, level));
            if (stages >= IPlayerInventory.StagesForLevel) yield return SORT.WORLD_PLAY_101 + level - 1;
        }
    }

    /// <summary>
    /// Returns the tutorial that follows when the player has finished all click school lessons of one kind.
    /// </summary>
    static IEnumerable<SORT> InClickSchool(ClickSchoolScript lesson)
    {
        if (lesson.sort == ClickSchoolScript.SORT.STATISTICS_FIRST) yield return SORT.CLICK_SCHOOL_LEARNING_CLEAR;
        else if (UserRecord.Instance.IsAllClickSchoolSortClear((int)lesson.sort))
            yield return lesson.sort switch
            {
                ClickSchoolScript.SORT.VICTORY => SORT.CLICK_SCHOOL_VICTORY_CLEAR,
                ClickSchoolScript.SORT.COLLECT => SORT.CLICK_SCHOOL_COLLECT_CLEAR,
                ClickSchoolScript.SORT.STATISTICS => SORT.CLICK_SCHOOL_STATISTICS_CLEAR,
                _ => SORT.NONE,
            };
    }

    static void RequestTutorials(IEnumerable<SORT> tutorials)
    {
        foreach (var lesson in tutorials) TutorialManager.Instance.Want(lesson);
    }

    internal static void Register() => UserData.OnUpdateDataEvent += static _ =>
    {
        // Needed while the map is open: a player who has spent everything can research a hero only after taking the
        // gift of the first stage.
        if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.world) return;
        if (!TutorialManager.IsComplete(SORT.FIRST_RESEARCH_HERO) && IsFirstToCome)
            RequestTutorials([SORT.FIRST_RESEARCH_HERO]);
    };

    internal static void OnWorldMapShown() => RequestTutorials(OnMap());

    internal static void OnLessonPaid(ClickSchoolScript lesson) => RequestTutorials(InClickSchool(lesson));

    /// <param name="data">The parameter with which the view was opened.</param>
    internal static void OnViewOpened(View view, string? data)
    {
        if (view == View.WarIsland) RequestTutorials(OnWarIsland());
        // Explains that some mods help only one kind of hero. On the first day another tutorial explains this screen. A
        // player who comes for something else, such as an upgrade after a defeat, isn't held up.
        bool isHeroScreen = view == View.hero && data == HeroBookView.HubInitData;
        if (isHeroScreen && TutorialManager.IsComplete(SORT.FIRST_LOGIN)
            && UserData.Instance.GetAllMods().Values.Sum() > 0)
            RequestTutorials([SORT.FIRST_SEAL]);
        if (view == View.question && UserData.Instance.GetSyncIndex() <= BeginnerSyncIndex
            && !TutorialManager.IsComplete(SORT.GUIDE_FIRST_QUESTION))
        {
            RequestTutorials([SORT.GUIDE_FIRST_QUESTION]);
        }
    }
}
