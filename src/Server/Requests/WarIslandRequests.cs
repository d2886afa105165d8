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
        if (bought >= MostCharges) throw new RequestRefusedException(ErrorCode.Unclear);
        account.Pay(ballSuper: context.Content.Economy.prices.extra_play_ball_super);
        if (kind == Defence) records.DailyDefencePlayCharge++;
        else if (kind == Summon) records.DailySummonPlayCharge++;
        else account.Tombstone.DailyTombstonePlayCharge++;
        return context.WithTotals();
    }

    public static object ContentSuperDiceUp(RequestContext context)
    {
        var (account, records) = (context.Account, context.Account.Records);
        int kind = context.Int("kind");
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
        var (records, content) = (context.Account.Records, context.Content);
        int kind = context.Int("kind");
        var (exp, level) = kind switch
        {
            0 => (records.FellowshipSummonExp, records.FellowshipSummonLv),
            1 => (records.FellowshipDefenceExp, records.FellowshipDefenceLv),
            2 => (records.FellowshipConquestCompetitionExp, records.FellowshipConquestCompetitionLv),
            _ => throw new RequestRefusedException(ErrorCode.Unclear)
        };
        if (level >= 100 || exp < content.WarIsland.GetFellowshipPoints(level + 1))
            throw new RequestRefusedException(ErrorCode.Missing);
        level++;
        if (kind == 0) records.FellowshipSummonLv = level;
        else if (kind == 1) records.FellowshipDefenceLv = level;
        else records.FellowshipConquestCompetitionLv = level;
        int rank = level % 10 == 0 ? Legendary : Rare;
        if (level is 50 or 100) rank = Super;
        int mod_id = context.DrawGift("mod", rank);
        return new { mod_id,
            mod_message = context.Give("mod", mod_id,
                new(RewardPlace.Fellowship, kind switch { 0 => "KAREN_NAME", 1 => "JOE_NAME", _ => "KIM_NAME" },
                    $"{level}")) };
    }
}
