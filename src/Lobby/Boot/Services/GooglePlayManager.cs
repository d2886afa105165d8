using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Achievements and leaderboards of the player's platform. There is no service for them, so they are kept in memory
/// until the game is closed. Some lessons of the ClickSchool (rewarded lessons about the game) have an achievement.
/// </summary>
public sealed class GooglePlayManager : Singleton<GooglePlayManager>
{
    static readonly IReadOnlyList<(int From, int To)> lessons =
        [(2000, 2014), (2050, 2054), (2070, 2075), (2090, 2095), (2110, 2115), (2130, 2135), (2150, 2155), (2300, 2305),
            (2400, 2419), (2500, 2508)];

    static HashSet<int> achievements = [];
    static Dictionary<string, int> boards = [];
    bool isLoadingComplete;

    /// <summary>IDs of the ClickSchool lessons whose achievement is unlocked.</summary>
    internal static IReadOnlySet<int> Achievements => achievements;

    /// <summary>Highest reported score of each leaderboard, by its ID.</summary>
    public static IReadOnlyDictionary<string, int> Boards => boards;

    public static bool IsSignedIn => PlatformService.IsThere && SettingManager.Instance.settingData.googleId != "";

    public void ReportAchievement(int lesson)
    {
        if (IsSignedIn && lessons.Any(range => lesson >= range.From && lesson <= range.To)) achievements.Add(lesson);
    }

    public void ReportLeaderBoard(string board, int score)
    {
        string id = $"fablemarch_{board}";
        if (IsSignedIn && LeaderboardScript.GET(id) != null) boards[id] = Math.Max(score, boards.GetValueOrDefault(id));
    }

    /// <summary>Reports a score against a super monster. Does nothing if the rank has no leaderboard.</summary>
    public void ReportSummonSlayerLeaderBoard(int monster, int rank, int score)
    {
        if (rank is > 0 and <= 6)
            ReportLeaderBoard(
                $"{StageUnitScript.GET(monster)?.template}_{SubViewSummon.RANK_STR[rank].ToLowerInvariant()}", score);
    }

    /// <summary>Shows a leaderboard. It contains only this player.</summary>
    public static void ShowLeaderBoardUI(LeaderboardScript board)
    {
        if (IsSignedIn)
            WarIslandRankingPanel.Open(boards.TryGetValue(board.leaderboard_id, out int best)
                ? [new() { nickname = UserData.Instance.Nickname ?? "", s = best }] : [],
                board.name);
    }

    void Report(BattleEndHandler battle)
    {
        var record = UserRecord.Instance;
        if (battle is StageEnd) ReportLeaderBoard("world", record.TotalWorldWin + record.TotalWorldChallengeWin);
        else if (battle is LeagueEnd) ReportLeaderBoard("league", record.TotalLeagueWin);
        else if (battle is DefenceEnd) ReportLeaderBoard("defence", record.TotalDefence);
        else if (battle is SummonEnd summon) ReportSummonSlayerLeaderBoard(summon.s_id, summon.s_rank, summon.w);
    }

    /// <summary>
    /// Unlocks the achievements for ClickSchool lessons that the player completed before he signed in to the platform.
    /// Runs once per session.
    /// </summary>
    internal void Init()
    {
        if (isLoadingComplete || !IsSignedIn) return;
        isLoadingComplete = true;
        foreach (var (from, to) in lessons)
            for (int lesson = from; lesson <= to; lesson++)
                if (UserRecord.Instance.IsAlreadyRewardSchool(lesson)) ReportAchievement(lesson);
    }

    internal static void Register()
    {
        UserRecord.ClickSchoolRewarded += id => Instance.ReportAchievement(id);
        BattleEndHandler.Reported += end => Instance.Report(end);
    }

    internal static void ResetStatics()
    {
        achievements = [];
        boards = [];
    }
}
