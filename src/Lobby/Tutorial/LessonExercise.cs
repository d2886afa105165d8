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

    static LessonExercise? Of(SORT lesson) => lesson switch
    {
        SORT.GUIDE_CLICK_SCHOOL_ID_42 =>
            new(static () => string.Join(',', LineupManager.Instance.GetChainAttack(WorldLineup)),
                static () =>
                    LineupManager.ChainAttackSets(LineupManager.Instance.GetLineup(WorldLineup, completed: false)).Count
                    > 1,
                IsOpen<ChainAttackController>),
        SORT.GUIDE_CLICK_SCHOOL_ID_63 => new(static () => $"{HeroData.GET_EXPLORATION_COUNT()}",
            static () =>
                WorldExplorationInfo.FindRace() != null
                && UserData.Instance.Gold >= HeroExplorationPanel.PriceOf(CheapestHours),
            IsOpen<WorldExplorationInfo>),
        SORT.GUIDE_CLICK_SCHOOL_ID_101 => new(static () => $"{CountResearches()}",
            static () => ResearchScript.RESEARCH_ID.Values.Any(static research => research.isMeetCondition()),
            IsOpen<ResearchView>),
        SORT.GUIDE_CLICK_SCHOOL_ID_120 =>
            new(static () => $"{UserRecord.Instance.BallOpen + UserRecord.Instance.BallSuperOpen}",
                static () => UserData.Instance.Ball + UserData.Instance.BallSuper > 0,
                IsOpen<RelayStationView>),
        SORT.GUIDE_CLICK_SCHOOL_ID_180 => new(static () => $"{UserData.Instance.Banner}",
            static () => ResearchScript.GET_LIST(ResearchScript.KIND.BANNER).Any(static banner =>
                banner.isMeetCondition() || (banner.IsComplete() && banner.Reward != UserData.Instance.Banner)),
            IsOpen<ResearchView>),
        _ => null,
    };

    /// <summary>Number of researches that the player has finished.</summary>
    public static int CountResearches() => UserRecord.Instance.ItemResearchCount + UserRecord.Instance.ModResearchCount
        + ResearchScript.RESEARCH_ID.Keys.Count(UserRecord.Instance.IsCompleteResearch);

    /// <summary>Lets the player do the exercise of the current lesson.</summary>
    public static void Begin()
    {
        if (Of(TutorialManager.Instance.tutorialScript!.sort) is not { } exercise || !exercise.CanDo()) return;
        string before = exercise.State();
        TutorialManager.Instance.WaitForPlayer(() => exercise.State() != before && !IsRewardShown(),
            () => TutorialScreens.IsReached() && !exercise.IsThere());
    }

    /// <summary>Whether the player still looks at what he has received.</summary>
    static bool IsRewardShown() =>
        IgnoreClicks.isOn || BallSeries.IsOn || PopupReward.IsOn() || IsOpen<RewardHistory>();

    static bool IsOpen<T>()
        where T : Component => Loop.Current.Scenes.Get<T>() is { Destroyed: false, Object.ActiveInScene: true };
}
