using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A player's progress in a conquest, from the payment until <see cref="Settle"/> pays the reward.</summary>
/// <param name="Paid">Gold that was paid; 0 with a pass.</param>
sealed record PaidConquest(int Rank, int Paid)
{
    /// <summary>ID of the party.</summary>
    public long Party { get; set; }

    /// <summary>End of the conquest; null before it has begun.</summary>
    public DateTime? End { get; set; }

    /// <summary>Start of the conquest by the monotonic clock, see <see cref="CurrentBattle.Stamp"/>.</summary>
    public long Stamp { get; set; }

    /// <summary>Remaining action points. Each lost fight costs one.</summary>
    public int Feet { get; set; } = ConquestRanks.StartActionPoints;

    /// <summary>Victories at each place, in the order of the places.</summary>
    public int[] Wins { get; set; } = [];

    /// <summary>
    /// Remaining health of the boss at each place, as a list of numbers that the game has reported: the boss's core and
    /// parts. Empty for an unhurt boss.
    /// </summary>
    public int[][] Left { get; set; } = [];

    /// <summary>Total length of all fights in seconds.</summary>
    public int Seconds { get; set; }

    /// <summary>Hashes of the logs that counted. A log that is sent twice counts once.</summary>
    public HashSet<string> Logs { get; set; } = [];

    /// <summary>The progress in the format that the game receives after each change.</summary>
    public object State => new { party = Party, feet = Feet, wins = Wins, left = Left, logs = Logs };

    /// <summary>
    /// Ends the conquest. Refunds the price if the conquest never began; otherwise pays the share of the reward that
    /// the player has earned.
    /// </summary>
    /// <returns>The reply to the game: the gold, the victories, and the player's new totals and records.</returns>
    public static JsonObject Settle(RequestContext context, Account account)
    {
        var (conquest, records) = (account.Conquest, account.Records);
        account.Conquest = null;
        int r_gold = conquest switch
        {
            null => 0,
            { End: null } => conquest.Paid,
            _ => conquest.ComputeReward(context.Content.Economy),
        };
        if (conquest is { End: { } end } && conquest.Wins.Sum() is > 0 and var won)
        {
            records.TotalConquest++;
            if (end <= context.Now && won >= ConquestRanks.WinsForClass)
            {
                records.TotalConquestWin++;
                records.FellowshipConquestCompetitionExp += RecordCounter.FellowshipOfConquest;
                records.TotalConquestRank = Math.Max(records.TotalConquestRank, conquest.Rank + 1);
            }
        }
        if (conquest is { End: null }) account.Refund(r_gold);
        else account.Earn(r_gold);
        return new()
        {
            ["r_gold"] = r_gold, ["won"] = conquest is { End: not null } ? conquest.Wins.Sum() : null,
            ["t_gold"] = account.Gold, ["t_chip"] = account.Chip, ["t_ball"] = account.Ball,
            ["t_ball_super"] = account.BallSuper,
            ["t_q"] = records.TotalConquest, ["t_q_w"] = records.TotalConquestWin,
            ["t_q_m"] = records.TotalConquestMission,
            ["t_q_h"] = records.TotalConquestHidden, ["t_q_r"] = records.TotalConquestRank,
        };
    }

    /// <summary>Whether the player has at least the given number of victories at a place.</summary>
    public bool HasWins(int place, int wins) => Wins.ElementAtOrDefault(place - 1) >= wins;

    /// <summary>Counts a victory at a place.</summary>
    /// <returns>Whether the place now has all victories that it needs.</returns>
    public bool CountWin(int place, int needed)
    {
        if (Wins.Length < place) Wins = [.. Wins, .. new int[place - Wins.Length]];
        Wins[place - 1]++;
        return HasWins(place, needed);
    }

    public void SetHealthLeft(int place, int[] left)
    {
        if (Left.Length < place) Left = [.. Left, .. Enumerable.Repeat<int[]>([], place - Left.Length)];
        Left[place - 1] = left;
    }

    /// <summary>Returns the reward for the player's victories.</summary>
    int ComputeReward(Economy economy) =>
        economy.conquest.gold_by_rank[Rank] * Math.Min(Wins.Sum(), ConquestRanks.WinsForFullReward)
        / ConquestRanks.WinsForFullReward;
}
