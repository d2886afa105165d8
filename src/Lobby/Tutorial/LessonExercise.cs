using static Fablemarch.Game.TutorialScript;

namespace Fablemarch.Lobby;

/// <summary>
/// Last part of some lessons of the click school: the player does himself what the guide has explained. The lesson
/// continues when he has done it, and ends without its reward if he leaves the place.
/// </summary>
/// <param name="State">Text that changes when the player has done it.</param>
/// <param name="CanDo">Whether he has what he needs, such as the price. Otherwise the lesson continues at once.</param>
/// <param name="IsThere">Whether the place is still open.</param>
sealed record LessonExercise(Func<string> State, Func<bool> CanDo, Func<bool> IsThere)
{
    const LineupManager.KIND WorldLineup = LineupManager.KIND.WORLD;

    /// <summary>Hours of the cheapest exploration.</summary>
    const int CheapestHours = 1;

    static LessonExercise? Of(SORT lesson)
    {
        switch (lesson)
        {
            case SORT.GUIDE_CLICK_SCHOOL_ID_42:
                return new(ReadChainAttack, HasSeveralChainAttacks,
                    IsOpen<ChainAttackController>);
            case SORT.GUIDE_CLICK_SCHOOL_ID_63:
                return new(static () => $"{HeroData.GET_EXPLORATION_COUNT()}", CanExplore, IsOpen<WorldExplorationInfo>);
            case SORT.GUIDE_CLICK_SCHOOL_ID_101:
                return new(static () => $"{CountResearches()}", CanResearch, IsOpen<ResearchView>);
            case SORT.GUIDE_CLICK_SCHOOL_ID_120:
                return new(static () => $"{UserRecord.Instance.BallOpen + UserRecord.Instance.BallSuperOpen}",
                    static () => UserData.Instance.Ball + UserData.Instance.BallSuper > 0, IsOpen<RelayStationView>);
            case SORT.GUIDE_CLICK_SCHOOL_ID_180:
                return new(static () => $"{UserData.Instance.Banner}", CanChangeBanner, IsOpen<ResearchView>);
            default: return null;
        }
    }

    static string ReadChainAttack() => string.Join(',', LineupManager.Instance.GetChainAttack(WorldLineup));

    static bool HasSeveralChainAttacks()
    {
        var heroes = LineupManager.Instance.GetLineup(WorldLineup, completed: false);
        return LineupManager.ChainAttackSets(heroes).Count > 1;
    }

    static bool CanExplore() =>
        WorldExplorationInfo.FindRace() != null
        && UserData.Instance.Gold >= HeroExplorationPanel.PriceOf(CheapestHours);

    static bool CanResearch() => ResearchScript.RESEARCH_ID.Values.Any(static research => research.isMeetCondition());

    static bool CanChangeBanner() =>
        ResearchScript.GET_LIST(ResearchScript.KIND.BANNER).Any(static banner =>
            banner.isMeetCondition() || (banner.IsComplete() && banner.Reward != UserData.Instance.Banner));

    /// <summary>Number of researches that the player has finished.</summary>
    public static int CountResearches() => UserRecord.Instance.ItemResearchCount + UserRecord.Instance.ModResearchCount
        + ResearchScript.RESEARCH_ID.Keys.Count(UserRecord.Instance.IsCompleteResearch);

    /// <summary>Lets the player do the exercise of the current lesson.</summary>
    public static void Begin()
    {
        if (Of(TutorialManager.Instance.tutorialScript!.sort) is not { } exercise || !exercise.CanDo()) return;
        string before = exercise.State();
        TutorialManager.Instance.WaitForPlayer(HasDoneIt, HasLeft);

        bool HasDoneIt() => exercise.State() != before && !IsRewardShown();
        bool HasLeft() => TutorialScreens.IsReached() && !exercise.IsThere();
    }

    /// <summary>Whether the player still looks at what he has received.</summary>
    static bool IsRewardShown() =>
        IgnoreClicks.isOn || BallSeries.IsOn || PopupReward.IsOn() || IsOpen<RewardHistory>();

    static bool IsOpen<T>()
        where T : Component => Loop.Current.Scenes.Get<T>() is { Destroyed: false, Object.ActiveInScene: true };
}
