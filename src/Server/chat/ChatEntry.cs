namespace Fablemarch.Server;

/// <summary>Something that was said, or news.</summary>
/// <param name="Time">In universal time.</param>
/// <param name="Body">Words, the number of a phrase, or what news are about.</param>
sealed record ChatEntry(DateTime Time, string Nickname, ChatEntry.ChatEntryKind Kind, string Body)
{
    /// <summary>As the game numbers them.</summary>
    public enum ChatEntryKind
    {
        Words = 0,
        Phrase = 1,
        Review = 3,
        WeekReward = 4,
        RankUp = 5,
        TechUp = 6,
        Find = 7,
        Thing = 8,
        ShipDraw = 9,
        ShipTrade = 10,
        ShipRefresh = 11,
        ShipSpecial = 13,
    }

    /// <summary>Nobody is told of older talk.</summary>
    public static TimeSpan Lasts { get; } = TimeSpan.FromHours(2);

    public bool IsNews => Kind > ChatEntryKind.Phrase;

    public long Seconds => new DateTimeOffset(Time, TimeSpan.Zero).ToUnixTimeSeconds();
}
