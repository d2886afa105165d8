using Fablemarch.Rules;
using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>What is explained once the player has come so far. A place that is simply new has a <see cref="FirstVisitTutorial"/>.</summary>
static class TutorialTriggers
{
    /// <summary>Companies take whoever has told the one, Drumrock opens after the other.</summary>
    public const int SecondStage = 2, ThirdStage = 3;

    const int Whole = 100, StonesSpeakAt = 50, Levels = 9, NewToTales = 2;

    static bool IsTold(int tale) => StageDataScript.GET(tale) is { } stage && WorldStage.GetStageProgressInt(stage) >= Whole;

    /// <summary>Somebody waits at the desk, and nobody has ever been looked up there.</summary>
    static bool IsFirstToCome => ResearchScript.GET_LIST(ResearchScript.KIND.HERO) is var researches
        && researches.Any(research => research.isMeetCondition()) && !researches.Any(research => UserRecord.Instance.IsCompleteResearch(research.ID));

    static IEnumerable<SORT> OnMap()
    {
        if (EventRecord.Instance.CheckEventTime(EVENT_KIND.TRESURE_HUNT)) yield return SORT.EVENT_TREASURE_HUNT;
        if (IsFirstToCome) yield return SORT.FIRST_RESEARCH_HERO;
        if (IsTold(SecondStage)) yield return SORT.WORLD_PLAY_2;
        if (IsTold(ThirdStage))
        {
            yield return SORT.FIRST_JOE; // Whoever has never greeted him would find Drumrock shut for ever.
            yield return SORT.FIRST_JOE3;
        }
        if (UserData.Instance.GetSyncRate(UserData.Instance.Exp) >= StonesSpeakAt) yield return SORT.SYNC_50_WORLD_VIEW;
        if (StageDataScript.GET_LIST().All(stage => UserData.Instance.IsCompletedStage(stage.ID))) yield return SORT.WORLD_PLAY_100;
    }

    static IEnumerable<SORT> OnDrumrock() =>
        from level in Enumerable.Range(1, Levels)
        where StageDataScript.GET_LIST().Count(stage => UserData.Instance.IsCompleteChallenge(stage.ID, level)) >= IPlayerInventory.StagesForLevel
        select SORT.WORLD_PLAY_101 + level - 1;

    /// <summary>The last lesson of its kind was paid.</summary>
    static IEnumerable<SORT> AtSchool(ClickSchoolScript lesson)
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

    static void Want(IEnumerable<SORT> lessons)
    {
        foreach (var lesson in lessons) TutorialManager.Instance.Want(lesson);
    }

    internal static void Register() => UserData.OnUpdateDataEvent += static _ =>
    {
        // Whoever has spent all on ranks can only ask for somebody new once he has taken down the present of the first tale.
        if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.world) return;
        if (!TutorialManager.IsComplete(SORT.FIRST_RESEARCH_HERO) && IsFirstToCome) Want([SORT.FIRST_RESEARCH_HERO]);
    };

    internal static void OnWorldMapShown() => Want(OnMap());

    internal static void OnLessonPaid(ClickSchoolScript lesson) => Want(AtSchool(lesson));

    internal static void OnViewOpened(View view)
    {
        if (view == View.WarIsland) Want(OnDrumrock());
        // Some help only one kind of hero. On the first day somebody else leads through this page.
        if (view == View.hero && TutorialManager.IsComplete(SORT.FIRST_LOGIN) && UserData.Instance.GetAllMods().Values.Sum() > 0) Want([SORT.FIRST_SEAL]);
        if (view == View.question && UserData.Instance.GetSyncIndex() <= NewToTales && !TutorialManager.IsComplete(SORT.GUIDE_FIRST_QUESTION))
            Want([SORT.GUIDE_FIRST_QUESTION]);
    }
}
