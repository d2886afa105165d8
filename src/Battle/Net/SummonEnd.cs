/*
 * Reports the end of a battle against a super monster through the inherited Report, and in Succeed
 * updates the rank record and adds the rewards, with the loot kept apart.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

public sealed class SummonEnd : BattleEndHandler
{
    public int loot_gold { get; set; }

    public int s_id { get; set; }

    public int s_rank { get; set; }

    /// <summary>Highest rank at which the player has defeated this super monster.</summary>
    public int t_s_r { get; set; }

    public int w { get; set; }

    protected override string[] Needed => ["user_exp", "s_id", "s_rank", "s_hp"];

    public static void Request(Action<SummonEnd>? callback) => Report(callback);

    public override void Succeed()
    {
        base.Succeed();
        var (user, stage) = (UserData.Instance, FormattableString.Invariant($"{s_id},{s_rank}"));
        // Passes t_s_r, the best rank so far, while s_rank only goes into the stage text.
        UserRecord.Instance.UpdateSummondRankFellowship(s_id, t_s_r);
        user.IncResouce(RewardPlace.Summon,
            new AddResourceData().AddGold(r_gold).AddBall(r_ball).AddMod(NotByMail(r_mod_id, mod_message)), stage,
            true);
        // Loot is booked separately: with s_id 7, s_rank 3, r_gold 100 and loot_gold 30, stage
        // "7,3" gets two entries, of 100 and 30 gold.
        if (loot_gold > 0)
            user.IncResouce(RewardPlace.SummonLoot, new AddResourceData().AddGold(loot_gold), stage, true);
    }
}
