/*
 * Closes a summon battle: Request goes through the inherited Report, and Succeed carries the
 * received values into the shared UserData and UserRecord. The base class's part runs first, then
 * experience, counters and the colossal's state, and the gains come last.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class SummonEnd : BattleEndHandler
{
    public int loot_gold { get; set; }

    public int t_s { get; set; }

    public int t_s_w { get; set; }

    public int t_s_k { get; set; }

    public int t_s_d { get; set; }

    public int d_s { get; set; }

    public int d_s_w { get; set; }

    public int s_id { get; set; }

    public int s_try { get; set; }

    public int s_rank { get; set; }

    /// <summary>Joined by commas, the core's first.</summary>
    public string s_hp { get; set; } = "";

    public int s_f_e { get; set; }

    /// <summary>The best rank calmed of this colossal.</summary>
    public int t_s_r { get; set; }

    public int w { get; set; }

    protected override string[] Needed => ["user_exp", "s_id", "s_rank", "s_hp"];

    public static void Request(Action<SummonEnd>? callback) => Report(callback);

    public override void Succeed()
    {
        base.Succeed();
        // Id and rank as one text, "3,2" for s_id 3 and s_rank 2, which goes with both gains
        // below. It is invariant, so that the culture of the device can't change it.
        var (user, record, tale) = (UserData.Instance, UserRecord.Instance, FormattableString.Invariant($"{s_id},{s_rank}"));
        user.UpdateExp(user_exp);
        record.UpdateOpenCount(0, 0, 0, supplyOpenCount);
        record.SetTotalSummon(t_s, t_s_w, t_s_k, t_s_d);
        record.SetDailySummon(d_s, d_s_w);
        record.UpdateSummon(s_id, s_try, s_rank, s_hp);
        record.UpdateFellowshipSummonExp(s_f_e);
        record.UpdateSummondRankFellowship(s_id, t_s_r);
        user.IncResouce(RecordManager.Place.Summon, new AddResourceData().AddGold(r_gold).AddBall(r_ball).AddMod(InHand(r_mod_id, mod_message)), tale, true);
        // Loot is entered under a place of its own, apart from the reward. At 0 there is no second
        // entry.
        if (loot_gold > 0) user.IncResouce(RecordManager.Place.SummonLoot, new AddResourceData().AddGold(loot_gold), tale, true);
    }
}
