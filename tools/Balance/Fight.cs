namespace Fablemarch.Balance;

/// <summary>A battle to be played. What is null is as a player would have it by then.</summary>
sealed record Fight(string Stage, int Seed, string Lineup, int? Rank, int? Tech, int? Gear, int Vanish, string Foes = "", string Places = "")
{
    /// <summary>They hold each hero once; the first are the starters whom the game advises.</summary>
    public static readonly string[] Lineups = ["7,2,53,58,42", "1,3,23,13,60", "5,57,10,22,16", "18,62,54,46,34", "36,28,19,35,49", "27,29,11,51,4"];

    public static IEnumerable<Fight> Of(Options options, string stage) =>
        Enumerable.Range(1, options.Seeds)
            .Select(seed =>
                new Fight(stage, seed, options.Lineup != "" ? options.Lineup : IsFirstTale(stage) ? Options.Starters : Lineups[seed % Lineups.Length],
                    options.Rank, options.Tech, options.Gear, options.Vanish));

    /// <summary>Nobody has other heroes yet than those he began with.</summary>
    static bool IsFirstTale(string stage) => stage is "1-1" or "1-2" or "1-3";
}
