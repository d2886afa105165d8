namespace Fablemarch.Server;

/// <summary>An entry in the clan's news, such as a new member. The game has a text for each kind.</summary>
sealed record ClanNews(DateTime Time, ClanNews.ClanNewsKind Kind, string First = "", string Second = "")
{
    /// <summary>Maximum number of entries that a clan keeps: of news, and of results of friendly matches.</summary>
    public const int MostEntries = 15;

    /// <summary>Kinds of clan news. The game uses the same numbers.</summary>
    public enum ClanNewsKind
    {
        Captain = 1,
        Joined = 2,
        SentOff = 3,
        Left = 4,
        Sync = 5,
        Points = 6,
        League = 7,
        Defence = 8,
        Hero = 9,
        Summon = 10,
        Leads = 11,
        ResearchStarted = 12,
        ResearchReady = 13,
        ResearchOver = 14,
        NewMission = 15,
        MissionDone = 16,
        RollCall = 17,
    }
}
