namespace Fablemarch.Server;

/// <summary>How a player stands on the Long Green. His points lie with those of his other tables, by season.</summary>
sealed class LeagueProgress
{
    const int MostBoxes = 99, MostMatches = 30, Remembered = 3;

    /// <summary>0 before his first.</summary>
    public int Season { get; set; }

    /// <summary>Matches begun today: each costs more than the one before.</summary>
    public int Tries { get; set; }

    public int Boxes { get; set => field = Math.Min(value, MostBoxes); }

    /// <summary>Whom he has met last, the newest first: they do not come again at once.</summary>
    public List<string> Rivals { get; set; } = [];

    /// <summary>The oldest first.</summary>
    public List<LeagueMatchResult> Matches { get; set; } = [];

    /// <summary>Until when visitors have been counted.</summary>
    public DateTime Visited { get; set; }

    /// <summary>Of seasons that he has left: until when visitors were counted, and how many boxes it has brought him.</summary>
    public Dictionary<int, SeasonVisit> Stays { get; set; } = [];

    /// <summary>How the season before went; null for whoever had no points.</summary>
    public SeasonResult? Last { get; set; }

    public SeasonVisit StayIn(int season) => Stays.GetValueOrDefault(season) ?? new(default, 0);

    public void Meet(string rival) => Rivals = [rival, .. Rivals.Take(Remembered - 1)];

    public void Note(LeagueMatchResult match) => Matches = [.. Matches.TakeLast(MostMatches - 1), match];

    /// <summary>In the names under which the game reads it.</summary>
    /// <param name="a_n">Who came.</param>
    /// <param name="d_n">To whom.</param>
    /// <param name="a_w">What it brought the one, and <paramref name="d_w"/> the other.</param>
    public sealed record LeagueMatchResult(string a_n, string d_n, int a_w, int d_w);

    public sealed record SeasonVisit(DateTime Visited, int Boxes);

    /// <param name="Heroes">With whom he stood there at its end.</param>
    public sealed record SeasonResult(int Points, int Boxes, int Rank, int[] Heroes, int[] Skins);
}
