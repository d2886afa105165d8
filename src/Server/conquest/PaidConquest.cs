using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A march that somebody has paid for. It is settled once, when he hears that it is over for him.</summary>
/// <param name="Paid">Nothing with a travel pass.</param>
sealed record PaidConquest(int Rank, int Paid)
{
    /// <summary>When it is over; none as long as it has not begun.</summary>
    public DateTime? End { get; set; }

    /// <summary>How many lost fights his heroes still walk away from.</summary>
    public int Feet { get; set; } = ConquestRanks.StartActionPoints;

    /// <summary>His victories at each place, from the first.</summary>
    public int[] Wins { get; set; } = [];

    /// <summary>What the masters of the places have left, as the game last told: it alone reads that. None for those whom nobody has hurt.</summary>
    public int[][] Left { get; set; } = [];

    /// <summary>All his fights together.</summary>
    public int Seconds { get; set; }

    /// <summary>The marks of their logs: one that was sent twice counts once.</summary>
    public HashSet<string> Logs { get; set; } = [];

    /// <summary>What the game hears of it after each change.</summary>
    public object State => new { feet = Feet, wins = Wins, left = Left };

    /// <summary>His money back, or the share that he has fought for.</summary>
    /// <returns>What he hears of it: the gold, what for, and what he has now.</returns>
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

    /// <summary>Whether he has won there so often.</summary>
    public bool Has(int place, int wins) => Wins.ElementAtOrDefault(place - 1) >= wins;

    /// <returns>Whether that was the last victory which the place wants.</returns>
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
