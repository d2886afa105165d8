/*
 * Sells extra tries and better drops for three kinds of battle, and hands out a bookmark for each
 * level of friendship. The methods share a pattern: a switch over kind reads the present value, a
 * check refuses, and an if chain writes the new value back. Switch and chain must name the same
 * field for the same kind, or one thing is checked and another changed.
 */
using static Fablemarch.Rules.Rarity;

namespace Fablemarch.Server;

/// <summary>One more try, a little luck, and gifts of friends.</summary>
[Answers("Game")]
static class DrumrockShop
{
    const int Bridge = 0, Colossal = 1, Stones = 2, MostCharges = 3;

    public static object ContentPlayCharge(Call call)
    {
        var (account, records) = (call.Account, call.Account.Records);
        // Unknown kinds are refused here, so the last else further down can only mean Stones.
        int kind = call.Int("kind"),
            bought = kind switch
            {
                Bridge => records.DailyDefencePlayCharge,
                Colossal => records.DailySummonPlayCharge,
                Stones => account.Tombstone.DailyTombstonePlayCharge,
                _ => throw new Refusal(ErrorCode.Unclear)
            };
        // With 2 bought the third is still sold; with 3 the request is refused before payment.
        if (bought >= MostCharges) throw new Refusal(ErrorCode.Unclear);
        account.Pay(ballSuper: call.World.Economy.prices.extra_play_ball_super);
        if (kind == Bridge) records.DailyDefencePlayCharge++;
        else if (kind == Colossal) records.DailySummonPlayCharge++;
        else account.Tombstone.DailyTombstonePlayCharge++;
        return call.WithTotals();
    }

    public static object ContentSuperDiceUp(Call call)
    {
        var (account, records) = (call.Account, call.Account.Records);
        int kind = call.Int("kind");
        // An unknown kind yields true, as if already bought, so one refusal covers both cases.
        if (kind switch { Bridge => records.DefenceSuperUP, Colossal => records.SummonSuperUP, Stones => account.Tombstone.TombstoneSuperUP, _ => true })
            throw new Refusal(ErrorCode.Unclear);
        account.Pay(ballSuper: call.World.Economy.prices.extra_play_ball_super);
        if (kind == Bridge) records.DefenceSuperUP = true;
        else if (kind == Colossal) records.SummonSuperUP = true;
        else account.Tombstone.TombstoneSuperUP = true;
        return call.WithTotals();
    }

    public static object FellowshipReward(Call call)
    {
        var (records, world) = (call.Account.Records, call.World);
        int kind = call.Int("kind");
        // These numbers are not the constants above: here 0 is Summon and 1 is Defence, while
        // Bridge, the Defence kind, is 0 there.
        var (exp, level) = kind switch
        {
            0 => (records.FellowshipSummonExp, records.FellowshipSummonLv),
            1 => (records.FellowshipDefenceExp, records.FellowshipDefenceLv),
            2 => (records.FellowshipConquestCompetitionExp, records.FellowshipConquestCompetitionLv),
            _ => throw new Refusal(ErrorCode.Unclear)
        };
        // Each call raises one level at most. The experience is compared with the threshold of the
        // next level but not used up, so enough of it allows several calls in a row.
        if (level >= 100 || exp < world.Drumrock.FriendshipOf(level + 1)) throw new Refusal(ErrorCode.Missing);
        level++;
        if (kind == 0) records.FellowshipSummonLv = level;
        else if (kind == 1) records.FellowshipDefenceLv = level;
        else records.FellowshipConquestCompetitionLv = level;
        // level is already the new one. 50 and 100 must be tested first because they also divide
        // by 10: level 50 gives Super, 20 Legendary, 7 Rare.
        int mod_id = call.Any("mod", level is 50 or 100 ? Super : level % 10 == 0 ? Legendary : Rare);
        return new { mod_id,
            mod_message = call.Give("mod", mod_id,
                new(Origin.Place.Fellowship, kind switch { 0 => "KAREN_NAME", 1 => "JOE_NAME", _ => "KIM_NAME" }, $"{level}")) };
    }
}
