using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A conquest that a player has paid for. <see cref="Settle"/> ends it once, when the player is told that it is over.</summary>
/// <param name="Paid">Gold that was paid; 0 with a pass.</param>
sealed record PaidConquest(int Rank, int Paid)
{
    /// <summary>End of the conquest; null before it has begun.</summary>
    public DateTime? End { get; set; }

    /// <summary>Action points that are left. Each lost fight costs one.</summary>
    public int Feet { get; set; } = ConquestRanks.StartActionPoints;

    /// <summary>Victories at each place, in the order of the places.</summary>
    public int[] Wins { get; set; } = [];

    /// <summary>
    /// Health that the boss of each place has left, in the order of the places; empty for a boss who isn't hurt. Only the game reads these numbers.
    /// </summary>
    public int[][] Left { get; set; } = [];

    /// <summary>Length of all fights together.</summary>
    public int Seconds { get; set; }

    /// <summary>Hashes of the logs that counted. A log that is sent twice counts once.</summary>
    public HashSet<string> Logs { get; set; } = [];

    /// <summary>State that the game receives after each change.</summary>
    public object State => new { feet = Feet, wins = Wins, left = Left };

    /// <summary>Ends the conquest. Pays the price back if it never began, and otherwise the share of the reward that the player has earned.</summary>
    /// <returns>What the game is told: the gold, the victories, and the player's new totals and records.</returns>
    public static JsonObject Settle(RequestContext context, Account account)
    {
        var (march, records) = (account.Conquest, account.Records);
        account.Conquest = null;
        int r_gold = march switch { null => 0, { End: null } => march.Paid, _ => march.Share(context.Content.Economy) };
        if (march is { End: { } end } && march.Wins.Sum() is > 0 and var won)
        {
            records.TotalConquest++;
            if (end <= context.Now && won >= ConquestRanks.WinsForFullReward / 2)
            {
                records.TotalConquestWin++;
                records.FellowshipConquestCompetitionExp += RecordCounter.FellowshipOfConquest;
                records.TotalConquestRank = Math.Max(records.TotalConquestRank, Math.Min(march.Rank + 1, ConquestRanks.Highest));
            }
        }
        account.Earn(r_gold);
        return new()
        {
            ["r_gold"] = r_gold, ["won"] = march is { End: not null } ? march.Wins.Sum() : null,
            ["t_gold"] = account.Gold, ["t_chip"] = account.Chip, ["t_ball"] = account.Ball, ["t_ball_super"] = account.BallSuper,
            ["t_q"] = records.TotalConquest, ["t_q_w"] = records.TotalConquestWin, ["t_q_m"] = records.TotalConquestMission,
            ["t_q_h"] = records.TotalConquestHidden, ["t_q_r"] = records.TotalConquestRank,
        };
    }

    /// <summary>Whether the player has won so often at a place.</summary>
    public bool Has(int place, int wins) => Wins.ElementAtOrDefault(place - 1) >= wins;

    /// <returns>Whether the place now has all victories that it needs.</returns>
    public bool Win(int place, int needed)
    {
        if (Wins.Length < place) Wins = [.. Wins, .. new int[place - Wins.Length]];
        Wins[place - 1]++;
        return Has(place, needed);
    }

    public void Hurt(int place, int[] left)
    {
        if (Left.Length < place) Left = [.. Left, .. Enumerable.Repeat<int[]>([], place - Left.Length)];
        Left[place - 1] = left;
    }

    int Share(Economy economy) => economy.conquest.gold_by_rank[Rank] * Math.Min(Wins.Sum(), ConquestRanks.WinsForFullReward) / ConquestRanks.WinsForFullReward;
}
