namespace Fablemarch.Server;

/// <summary>A chat line or a piece of news.</summary>
/// <param name="Time">In UTC.</param>
/// <param name="Body">The text of a line, the ID of a phrase, or the data of a piece of news.</param>
sealed record ChatEntry(DateTime Time, string Nickname, ChatEntry.ChatEntryKind Kind, string Body)
{
    /// <summary>Kinds of chat entries. The game uses the same numbers.</summary>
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

    /// <summary>How long entries are shown to players who connect later.</summary>
    public static TimeSpan Lasts { get; } = TimeSpan.FromHours(2);

    public bool IsNews => Kind > ChatEntryKind.Phrase;

    public long Seconds => new DateTimeOffset(Time, TimeSpan.Zero).ToUnixTimeSeconds();
}
