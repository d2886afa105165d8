using System.Globalization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests of Defence battles. The game reports every round separately and each is rewarded at once. The server counts
/// the rounds itself.
/// </summary>
static class DefenceRequests
{
    /// <summary>ID of the ranking table for Defence.</summary>
    public const int RankingTable = 9999;

    public static object DefenceStart(RequestContext context)
    {
        var (account, records) = (context.Account, context.Account.Records);
        if (records.DailyDefencePlay >= DailyTryLimits.Most(records, records.DailyDefencePlayCharge))
            throw new RequestRefusedException(ErrorCode.NoTriesLeft);
        int start_round = DefenceRounds.StartAfter(records.TotalDefenceRound), goldBefore = account.Gold;
        var series = SeriesOf(context, start_round);
        account.PayBattle(BattlePrices.Defence(series.Round, 1, Clans.Effects(context).PriceOf(ClanBuffModes.Defence)),
            context.Now);
        records.DailyDefencePlay++;
        var battle = BattleLifecycle.Begin(context, LineupKind.Defence,
            new() { Mode = CurrentBattle.Kind.Defence, FirstRound = start_round, Round = start_round });
        battle.HasMoreRounds = true;
        battle.Stake = goldBefore - account.Gold;
        battle.Series = series.Left > 0 ? series : null;
        return context.WithTotals(
            new { start_round, d_d_p = records.DailyDefencePlay, seed = battle.Seed, achievements = 0 });
    }

    public static object DefenceEnd(RequestContext context) =>
        BattleLifecycle.End(context, CurrentBattle.Kind.Defence, (battle, log) =>
        {
            var account = context.Account;
            var records = context.Account.Records;
            var content = context.Content;
            var round = battle.Round;
            int points = Points(context.Text("point"));
            if (log.EndRecord is not ["0" or "1", "True" or "False"])
                throw new RequestRefusedException(ErrorCode.Unclear);
            bool isHeld = log.EndRecord[0] == "1", isOver = log.EndRecord[1] == "True";
            bool isLast = round == DefenceRounds.LastRound;
            if (isHeld && isOver != isLast) throw new RequestRefusedException(ErrorCode.Unclear);
            if (!content.WarIsland.FoesOf(round).IsSubsetOf(log.Units))
                throw BattleLifecycle.LogOtherEnemies(context, battle.Mode);

            if (points > BattleLimits.DefencePoints(content.WarIsland, battle.FirstRound, round))
                throw BattleLifecycle.LogImpossibleResult(context, battle.Mode, $"{points} points in round {round}");

            int best = records.TotalDefenceRound;
            BattleLifecycle.Publish(context, FinishedBattle.Of(battle, log, isHeld) with { Points = points });
            int r_gold = 0, r_ball = 0, r_mod_id = 0;
            // The price of the run is returned when the player wins a round or gets further than ever before.
            if (isHeld || round > best) (r_gold, battle.Stake) = (battle.Stake, 0);
            if (isHeld)
            {
                int balls = DefencePayout.BallsOf(DefencePayout.BlockOf(round));
                r_gold += DefencePayout.GoldOf(round);
                r_ball = Clans.Effects(context).Balls(ClanBuffModes.Defence, balls);
                r_mod_id = content.WarIsland.DrawMod(content.DropRates.Defence(best, records.DefenceSuperUP),
                    content.Economy.defence.drop_mod, 1, context.Dice);
            }
            account.Earn(r_gold, ball: r_ball);
            (battle.Round, battle.HasMoreRounds) = (round + 1, isHeld && !isOver);
            var source = new RewardSource(RewardPlace.Defence, Number(battle.FirstRound), Number(round));
            return new
            {
                last_round = round, r_gold, r_ball, r_mod_id,
                mod_message = r_mod_id > 0 && context.Give("mod", r_mod_id, source),
                c_s_r = WarIslandRanking.Compare(context, RankingTable, points, round),
            };
        });

    public static object DefenceMain(RequestContext context) =>
        new { c_s_r = WarIslandRanking.Of(context, RankingTable) };

    /// <summary>
    /// Returns the series to which the next run belongs. The player has agreed to the price of the first run for all of
    /// them, although a better result would make the next one more expensive.
    /// </summary>
    static DefenceSeries SeriesOf(RequestContext context, int round)
    {
        int runs = context.HasField("bin") ? context.Parameters<Choice>().auto : 1;
        if (runs == 0 && context.Account.Battle is { Mode: CurrentBattle.Kind.Defence, Series: { Left: > 0 } last })
            return last with { Left = last.Left - 1 };
        var records = context.Account.Records;
        return new(round, Math.Clamp(runs - 1, 0, DailyTryLimits.Most(records, records.DailyDefencePlayCharge)));
    }

    static int Points(string formula)
    {
        try
        {
            return PointText.Evaluate(formula);
        }
        catch (FormatException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
    }

    static string Number(int number) => number.ToString(CultureInfo.InvariantCulture);

    /// <param name="auto">Number of runs that the player starts at once; 0 for a run that follows another by
    /// itself.</param>
    sealed record Choice(int auto = 1);
}
