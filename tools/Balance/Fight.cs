using Fablemarch.Rules;

namespace Fablemarch.Balance;

/// <summary>A battle to be played. For values that are null, the player has what he would have by then.</summary>
/// <param name="Lineup">IDs of the heroes, or a text of <see cref="TextOf"/>.</param>
sealed record Fight(string Stage, int Seed, string Lineup, int? Rank, int? Tech, float? Gear, int Vanish,
    string Foes = "", string Places = "")
{
    /// <summary>
    /// The lineups contain each hero once, and each can do a whole chain attack. The first consists of the starters
    /// that the game recommends.
    /// </summary>
    public static readonly string[] Lineups = ["7,2,53,58,42", "1,3,23,11,60", "5,57,10,22,16", "18,62,54,28,34",
        "36,46,19,35,49", "27,29,13,51,4"];

    public int? Below { get; init; }

    /// <summary>When the player starts a chain attack, see <see cref="SimulatedPlayer"/>.</summary>
    public string Endings { get; init; } = "";

    public string Things { get; init; } = "";

    /// <summary>Health of a colossal's core and parts, separated by commas; empty for an unhurt one.</summary>
    public string Health { get; init; } = "";

    public static IEnumerable<Fight> Of(Options options, string stage, (string Things, string Endings) hand) =>
        options.SeedsInOrder
            .Select(seed =>
                new Fight(stage, seed,
                    options.Lineup != ""
                        ? options.Lineup
                        : IsFirstTale(stage) ? Options.Starters : Lineups[seed % Lineups.Length], options.Rank,
                        options.Tech, options.Gear, options.Vanish)
                {
                    Below = options.Below, Things = hand.Things, Endings = hand.Endings
                });

    /// <summary>Heroes with their ranks and equipment, as they stand in the log of a battle.</summary>
    public static string TextOf(IEnumerable<HeroInfo> heroes) => LineupLogText.Write([.. heroes]);

    public static bool IsChallenge(string stage) => stage.Contains("-c", StringComparison.Ordinal);

    /// <summary>Whether the player has only the heroes with which he began.</summary>
    public static bool IsFirstTale(string stage) => stage is "1-1" or "1-2" or "1-3";
}
