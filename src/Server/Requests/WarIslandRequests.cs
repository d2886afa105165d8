/*
 * Sells additional tries and better chances for three battle modes, and hands out a mod for each
 * fellowship level. Both purchases read the state of the requested mode first, refuse what is used
 * up or unknown, then take the same price in super balls and update that mode. The state of
 * Defence and Summon lies in account.Records, that of Tombstone in account.Tombstone, where
 * TombstoneStart and TombstoneEnd use it. FellowshipReward compares points with the next level and
 * grants one level per request.
 */
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>
/// Requests of the WarIsland screen: buy additional tries and better chances, and take the rewards of the fellowship.
/// </summary>
static class WarIslandRequests
{
    const int Defence = 0; // Number of the Defence mode in requests for additional tries.
    const int Summon = 1; // Number of the Summon mode in requests for additional tries.
    const int Tombstone = 2; // Number of the Tombstone mode in requests for additional tries.
    const int MostCharges = 3; // How often a day the player can buy tries, for each mode.

    const int HighestFellowship = 100; // Highest level of the fellowship.

    public static object ContentPlayCharge(RequestContext context)
    {
        var (account, records) = (context.Account, context.Account.Records);
        int kind = context.Int("kind"),
            bought = kind switch
            {
                Defence => records.DailyDefencePlayCharge,
                Summon => records.DailySummonPlayCharge,
                Tombstone => account.Tombstone.DailyTombstonePlayCharge,
                _ => throw new RequestRefusedException(ErrorCode.Unclear)
            };
        // Counts of 0, 1 and 2 still allow a purchase; 3 is refused before anything is paid.
        if (bought >= MostCharges) throw new RequestRefusedException(ErrorCode.Unclear);
        account.Pay(ballSuper: context.Content.Economy.prices.extra_play_ball_super);
        // The last branch can only mean Tombstone, since the switch above has refused other
        // numbers. A new mode needs a branch in both places.
        if (kind == Defence) records.DailyDefencePlayCharge++;
        else if (kind == Summon) records.DailySummonPlayCharge++;
        else account.Tombstone.DailyTombstonePlayCharge++;
        return context.WithTotals();
    }

    public static object ContentSuperDiceUp(RequestContext context)
    {
        var (account, records) = (context.Account, context.Account.Records);
        int kind = context.Int("kind");
        // True means refusal: either the mode already has its better chance, or the number is
        // unknown. So a second purchase is never charged while the flag is set.
        if (kind switch
        {
            Defence => records.DefenceSuperUP,
            Summon => records.SummonSuperUP,
            Tombstone => account.Tombstone.TombstoneSuperUP,
            _ => true,
        })
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
        account.Pay(ballSuper: context.Content.Economy.prices.extra_play_ball_super);
        if (kind == Defence) records.DefenceSuperUP = true;
        else if (kind == Summon) records.SummonSuperUP = true;
        else account.Tombstone.TombstoneSuperUP = true;
        return context.WithTotals();
    }

    public static object FellowshipReward(RequestContext context)
    {
        var records = context.Account.Records;
        // The numbers here are those of FellowshipKind, not the constants at the top of the class.
        // The cast accepts any number, so the switch must refuse unknown ones.
        var mode = (FellowshipKind)context.Int("kind");
        var (points, reached, guide) = mode switch
        {
            FellowshipKind.Summon => (records.FellowshipSummonExp, records.FellowshipSummonLv, "KAREN_NAME"),
            FellowshipKind.Defence => (records.FellowshipDefenceExp, records.FellowshipDefenceLv, "JOE_NAME"),
            FellowshipKind.Conquest =>
                (records.FellowshipConquestCompetitionExp, records.FellowshipConquestCompetitionLv, "KIM_NAME"),
            _ => throw new RequestRefusedException(ErrorCode.Unclear)
        };
        // Levels are rewarded in order, without gaps. A player with points for levels 4 to 6 who
        // has taken level 3 needs three requests.
        int level = reached + 1;
        // The bound is tested first, so no points are looked up beyond the highest level.
        if (level > HighestFellowship || points < context.Content.WarIsland.GetFellowshipPoints(level))
            throw new RequestRefusedException(ErrorCode.Missing);
        if (mode == FellowshipKind.Summon) records.FellowshipSummonLv = level;
        else if (mode == FellowshipKind.Defence) records.FellowshipDefenceLv = level;
        else records.FellowshipConquestCompetitionLv = level;

        // Level 7 brings a Rare mod, 20 a Legendary one, 50 and 100 a Super one. The test for 50
        // must come last, because its multiples are multiples of 10 too.
        int rank = level % 10 == 0 ? Legendary : Rare;
        if (level % 50 == 0) rank = Super;
        int mod_id = context.DrawGift("mod", rank);
        bool mod_message = context.Give("mod", mod_id, new(RewardPlace.Fellowship, guide, $"{level}"));
        return new { mod_id, mod_message };
    }
}
