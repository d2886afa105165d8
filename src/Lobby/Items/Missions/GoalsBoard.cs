namespace Fablemarch.Lobby;

/// <summary>
/// Suggests goals to new players: first to upgrade a hero, then to win battles and to research heroes. After that, it
/// shows what else brings rewards.
/// </summary>
public sealed class GoalsBoard : Screen
{
    const int LevelForGoal = 10; // Rank and tech level that a hero must reach for the first goals.
    const int BattlesForGoal = 10; // Number of battles for each goal that counts battles.

    /// <summary>
    /// IDs of research that unlocks heroes: the first one in each of the two groups of goals (FirstHeroResearch and
    /// SecondHeroResearch), and the last one of all (LastHeroResearch).
    /// </summary>
    const int FirstHeroResearch = 501, SecondHeroResearch = 505, LastHeroResearch = 510;

    int heroRankHigh, heroTechHigh;

    public required GoalStatus GoalStatus0 { get; set; }
    public required GoalStatus GoalStatus1 { get; set; }
    public required GoalStatus GoalStatus2 { get; set; }
    public required GoalStatus GoalStatus3 { get; set; }

    protected override void OnShow()
    {
        UserRecord.UpdateMissionAction += updateGoals;
        updateGoals();
    }

    protected override void OnHide() => UserRecord.UpdateMissionAction -= updateGoals;

    void updateGoals()
    {
        heroRankHigh = Math.Max(heroRankHigh, HeroData.HEROES_LIST.Max(hero => hero.Rank));
        heroTechHigh = Math.Max(heroTechHigh, HeroData.HEROES_LIST.Max(hero => hero.Tech));
        var record = UserRecord.Instance;
        if (heroRankHigh < LevelForGoal || heroTechHigh < LevelForGoal)
            Write(new(heroRankHigh >= LevelForGoal, Lang.MSG("GOALS_RANK_10"), View.hero),
                new(heroTechHigh >= LevelForGoal, Lang.MSG("GOALS_TECH_10"), View.hero));
        else if (!AreFound(FirstHeroResearch, SecondHeroResearch - 1))
            Write(Count("RECORD_WORLD", record.TotalWorld, View.world),
                Count("RECORD_LEAGUE", record.TotalLeague, View.league), Pair(FirstHeroResearch),
                Pair(FirstHeroResearch + 2));
        else if (!AreFound(SecondHeroResearch, LastHeroResearch))
            Write(Pair(SecondHeroResearch), Pair(SecondHeroResearch + 2), Pair(SecondHeroResearch + 4));
        else if (OpenRewards() is { Length: > 0 } open) Write(open);
        else Write(new Goal(null, Lang.MSG("GOALS_NONE")));
    }

    /// <summary>Returns what still brings rewards today, the most valuable first.</summary>
    static Goal[] OpenRewards()
    {
        var record = UserRecord.Instance;
        int worldMissions = record.WorldMissionList.Count(mission => mission is { i: > 0, r: false });
        int missions = Enumerable.Range(0, UserRecord.MISSION_MAX)
            .Count(place => record.GetMission(place) != null && !record.IsCompletedMission(place));
        (string Key, int Count, View? View, string? Data)[] all =
        [
            ("BALL_SUPER", UserData.Instance.BallSuper, View.relayStation, null),
            ("WEEK_MISSION", worldMissions, View.world, WorldView.BuildInitData(WorldView.View.weekMission, -1)),
            ("MISSION_TAB_DAY", missions, null, null), // They are on this screen.
        ];
        return [.. from one in all where one.Count > 0
            select new Goal(false, UIDefine.TEXT_WITH_COUNT(Lang.MSG(one.Key), one.Count), one.View, one.Data)];
    }

    static Goal Count(string key, int count, View view) =>
        new(count >= BattlesForGoal, UIDefine.TEXT_WITH_COUNT(Lang.MSG(key), BattlesForGoal), view);

    /// <summary>Describes the goal to research two heroes.</summary>
    static Goal Pair(int research) =>
        new(AreFound(research, research + 1),
            Lang.Format("GOALS_RESEARCH_HERO", GetHeroName(research), GetHeroName(research + 1)), View.research,
            nameof(ResearchScript.KIND.HERO));

    static string GetHeroName(int research) => StageUnitScript.GET(ResearchScript.GET(research)!.Reward)!.name;

    /// <summary>Whether all researches in a range are completed.</summary>
    static bool AreFound(int from, int to) =>
        Enumerable.Range(from, to - from + 1).All(research => ResearchScript.GET(research)!.IsComplete());

    void Write(params Goal[] goals)
    {
        GoalStatus[] lines = [GoalStatus0, GoalStatus1, GoalStatus2, GoalStatus3];
        for (int i = 0; i < lines.Length; i++)
        {
            var goal = goals.ElementAtOrDefault(i) ?? new(null, "");
            lines[i].SetData(goal.IsDone, goal.Text,
                goal.View is { } view ? () => UIViewManager.Instance.PushView(view, goal.Data) : null);
        }
    }

    /// <summary>A line of the board.</summary>
    /// <param name="IsDone">Null for a text that is no goal.</param>
    /// <param name="View">Screen on which the goal is reached; null if it is this one.</param>
    /// <param name="Data">Data for that screen.</param>
    sealed record Goal(bool? IsDone, string Text, View? View = null, string? Data = null);
}
