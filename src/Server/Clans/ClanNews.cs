namespace Fablemarch.Server;

/// <summary>An entry in the clan's news, such as a new member. The game has a text for each kind.</summary>
sealed record ClanNews(DateTime Time, ClanNewsKind Kind, string First = "", string Second = "")
{
    /// <summary>Maximum number of entries that a clan keeps: of news, and of results of friendly matches.</summary>
    public const int MostEntries = 15;
}
