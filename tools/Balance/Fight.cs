namespace Fablemarch.Balance;

/// <summary>A battle to be played. What is null is as a player would have it by then.</summary>
sealed record Fight(string Stage, int Seed, string Lineup, int? Rank, int? Tech, int? Gear, int Vanish, string Foes = "", string Places = "")
{
    /// <summary>They hold each hero once, and each can tell a whole ending; the first are the starters whom the game advises.</summary>
    public static readonly string[] Lineups = ["7,2,53,58,42", "1,3,23,11,60", "5,57,10,22,16", "18,62,54,28,34", "36,46,19,35,49", "27,29,13,51,4"];

    public int? Below { get; init; }

    /// <summary>What the player's hand does, see <see cref="Lobby.SimulatedPlayer"/>.</summary>
    public string Endings { get; init; } = "";

    public string Things { get; init; } = "";

    public static IEnumerable<Fight> Of(Options options, string stage, (string Things, string Endings) hand) =>
        options.SeedsInOrder
            .Select(seed =>
                new Fight(stage, seed, options.Lineup != "" ? options.Lineup : IsFirstTale(stage) ? Options.Starters : Lineups[seed % Lineups.Length],
                    options.Rank, options.Tech, options.Gear, options.Vanish)
                {
                    Below = options.Below, Things = hand.Things, Endings = hand.Endings
                });

    /// <summary>Nobody has other heroes yet than those he began with.</summary>
    public static bool IsFirstTale(string stage) => stage is "1-1" or "1-2" or "1-3";
}
