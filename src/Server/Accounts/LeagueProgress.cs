using Fablemarch.Rules;
namespace Fablemarch.Server;

/// <summary>A player's state in the League. The points are in <see cref="Account.Points"/>.</summary>
sealed class LeagueProgress
{
    const int MostMatches = 30; // Number of matches that are kept in the list of the latest ones.
    const int RememberedRivals = 3; // Number of latest opponents who are not drawn again.

    /// <summary>Number of the season; 0 before the first one.</summary>
    public int Season { get; set; }

    /// <summary>
    /// Season in which the player has started the first match; 0 before, and in accounts from versions that didn't
    /// store it.
    /// </summary>
    public int FirstSeason { get; set; }

    /// <summary>Matches started today. Each costs more than the one before.</summary>
    public int Tries { get; set; }

    public int Boxes { get; set => field = Math.Min(value, PlayerLimits.MostLeagueBoxes); }

    /// <summary>Nicknames of the last opponents, newest first. They aren't chosen again soon.</summary>
    public List<string> Rivals { get; set; } = [];

    /// <summary>Results of the player's most recent matches, oldest first.</summary>
    public List<LeagueMatchResult> Matches { get; set; } = [];

    /// <summary>Time up to which matches were simulated that other players started against this one.</summary>
    public DateTime Visited { get; set; }

    /// <summary>
    /// Seasons that the player has left, by number, each with the time up to which matches were simulated and the
    /// number of boxes paid.
    /// </summary>
    public Dictionary<int, SeasonVisit> Stays { get; set; } = [];

    /// <summary>Result of the previous season; null without points.</summary>
    public SeasonResult? Last { get; set; }

    /// <summary>Returns the player's visit in a season, or an empty one.</summary>
    public SeasonVisit GetVisit(int season) => Stays.GetValueOrDefault(season) ?? new(default, 0);

    public void AddRival(string rival) => Rivals = [rival, .. Rivals.Take(RememberedRivals - 1)];

    public void AddMatch(LeagueMatchResult match) => Matches = [.. Matches.TakeLast(MostMatches - 1), match];

    /// <summary>Result of a League match. The member names are those of the protocol.</summary>
    /// <param name="a_n">Nickname of the attacker.</param>
    /// <param name="d_n">Nickname of the defender.</param>
    /// <param name="a_w">Change of the attacker's points. <paramref name="d_w"/> is that of the defender's.</param>
    public sealed record LeagueMatchResult(string a_n, string d_n, int a_w, int d_w);

    public sealed record SeasonVisit(DateTime Visited, int Boxes);

    /// <summary>The player's result in a past season.</summary>
    /// <param name="Heroes">Lineup of the player when the season ended.</param>
    public sealed record SeasonResult(int Points, int Boxes, int Rank, int[] Heroes, int[] Skins);
}
