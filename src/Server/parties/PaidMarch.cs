using System.Text.Json.Nodes;

namespace Fablemarch.Server;

/// <summary>A march that somebody has paid for. It is settled once, when he hears that it is over for him.</summary>
/// <param name="Paid">Nothing with a travel pass.</param>
sealed record PaidMarch(int Rank, int Paid)
{
    /// <summary>When it is over; none as long as it has not begun.</summary>
    public DateTime? End { get; set; }

    /// <summary>His money back, or his share of a march that is over; nothing for whoever leaves it earlier.</summary>
    /// <returns>What he hears of it: the gold, and what he has now.</returns>
    public static JsonObject Settle(Call call, Account account)
    {
        var (march, records, r_gold) = (account.March, account.Records, 0);
        account.March = null;
        if (march is { End: null }) r_gold = march.Paid;
        else if (march?.End <= call.Now)
        {
            r_gold = call.World.Economy.conquest.gold_by_rank[march.Rank];
            records.t_q++;
            records.t_q_w++;
            records.t_q_m++;
            records.t_q_h++;
            records.q_p_f_e += Tallies.FriendshipOfMarch;
            records.t_q_r = Math.Max(records.t_q_r, Math.Min(march.Rank + 1, Rules.MarchClasses.Highest));
        }
        account.Gold += r_gold;
        return new()
        {
            ["r_gold"] = r_gold, ["t_gold"] = account.Gold, ["t_chip"] = account.Chip, ["t_ball"] = account.Ball, ["t_ball_super"] = account.BallSuper,
            ["t_q"] = records.t_q, ["t_q_w"] = records.t_q_w, ["t_q_m"] = records.t_q_m, ["t_q_h"] = records.t_q_h, ["t_q_r"] = records.t_q_r,
        };
    }
}
