namespace Fablemarch.Server;

/// <summary>What the board of a company tells. The game has a sentence for each kind, with two words in their places.</summary>
sealed record News(DateTime Time, News.Of Kind, string First = "", string Second = "")
{
    /// <summary>The board has room for so many.</summary>
    public const int Most = 15;

    /// <summary>As the game numbers them.</summary>
    public enum Of
    {
        Captain = 1,
        Joined = 2,
        SentOff = 3,
        Left = 4,
        Bond = 5,
        Points = 6,
        Green = 7,
        Bridge = 8,
        Hero = 9,
        Colossal = 10,
        Leads = 11,
        StudyBegun = 12,
        StudyReady = 13,
        StudyOver = 14,
        NewErrand = 15,
        ErrandDone = 16,
        RollCall = 17,
    }
}
