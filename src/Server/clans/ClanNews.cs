namespace Fablemarch.Server;

/// <summary>An event in the clan's news. The game has a text for each kind, into which it inserts the two words.</summary>
sealed record ClanNews(DateTime Time, ClanNews.ClanNewsKind Kind, string First = "", string Second = "")
{
    /// <summary>Number of news and match results that are kept.</summary>
    public const int Most = 15;

    /// <summary>Numbers that the game knows.</summary>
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
