namespace Fablemarch.Server;

/// <summary>What the board of a company tells. The game has a sentence for each kind, with two words in their places.</summary>
sealed record ClanNews(DateTime Time, ClanNews.ClanNewsKind Kind, string First = "", string Second = "")
{
    /// <summary>The board has room for so many.</summary>
    public const int Most = 15;

    /// <summary>As the game numbers them.</summary>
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
