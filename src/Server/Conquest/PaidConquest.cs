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

    /// <summary>
    /// Seconds from the start of the conquest until the leader expelled the player; 0 if that was before the start,
    /// null if he is still there. Fights that ended sooner count, because the connection may have been broken.
    /// </summary>
    public int? ExpelledAfter { get; set; }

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

    /// <summary>Seconds from the start of the conquest until now, or until the player was expelled.</summary>
    public double GetSecondsPassed(RequestContext context) => ExpelledAfter
        ?? BattleLifecycle.GetSecondsSince(context, End!.Value.AddSeconds(-ConquestRanks.Length), Stamp);

    /// <summary>
    /// Ends the conquest. Refunds the price if it never began, or if the player was expelled before his first fight;
    /// otherwise pays the share of the reward that the player has earned.
    /// </summary>
    /// <returns>
    /// The reply to the game: the gold, the victories (null for a refund), whether the player was expelled, and his new
    /// totals and records.
    /// </returns>
    public static JsonObject Settle(RequestContext context, Account account)
    {
        var conquest = account.Conquest;
        account.Conquest = null;
        int r_gold = 0;
        int? won = null;
        if (conquest is { End: null } or { ExpelledAfter: not null, Logs.Count: 0 })
        {
            r_gold = conquest.Paid;
            account.Refund(r_gold);
        }
        else if (conquest != null)
        {
            (r_gold, won) = (conquest.ComputeReward(context.Content.Economy), conquest.Wins.Sum());
            account.Earn(r_gold);
            if (won > 0) conquest.Count(context, account.Records);
        }
        var reply = DescribeTotals(account);
        reply["r_gold"] = r_gold;
        reply["won"] = won;
        reply["exile"] = conquest?.ExpelledAfter != null;
        return reply;
    }

    /// <summary>Adds a conquest with victories to the player's records.</summary>
    void Count(RequestContext context, RecordInfo records)
    {
        records.TotalConquest++;
        bool hasStayed = End <= context.Now && !(ExpelledAfter < ConquestRanks.Length);
        if (!hasStayed || Wins.Sum() < ConquestRanks.WinsForClass) return;
        records.TotalConquestWin++;
        records.FellowshipConquestCompetitionExp += RecordCounter.FellowshipOfConquest;
        records.TotalConquestRank = Math.Max(records.TotalConquestRank, Rank + 1);
    }

    /// <summary>The player's totals and records, as the messages about the end of a conquest contain them.</summary>
    public static JsonObject DescribeTotals(Account account)
    {
        var records = account.Records;
        return new()
        {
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
