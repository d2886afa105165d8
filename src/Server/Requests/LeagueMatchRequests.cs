/*
 * Charges for a League match, hands it to the game and settles it once the log comes back.
 * LeagueStart stores the battle through BattleLifecycle.Begin, and LeagueEnd runs as a callback of
 * BattleLifecycle.End, which passes in the battle and its log. Between the two calls, the player's
 * tries, boxes and season stay in the progress object that LeagueSeason.GetProgress returns. The
 * order inside both methods matters, because the price, the stake and the points gained depend on
 * values read before they change.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests to start and end League matches. The server chooses the opponent, the game plays the match, and the server
/// calculates the points from the log.
/// </summary>
static class LeagueMatchRequests
{
    const int ShownRanks = 5; // Number of players in the ranking that is shown after a match.

    /// <summary>ID of the ranking table that holds each player's best score in a single League match.</summary>
    public const int BestMatchRanking = 9998;

    public static object LeagueStart(RequestContext context)
    {
        var (account, league) = (context.Account, LeagueSeason.GetProgress(context));
        // Stake is the fall in gold from here to Begin: 500 before and 450 after give 50.
        int goldBefore = account.Gold;
        if (account.GetLineup(LineupKind.League).Count() < PlayerLimits.LineupSize)
            throw new RequestRefusedException(ErrorCode.Missing);
        var first = TutorialRequests.CreateFirstRival(context);
        // A rival from the tutorial costs nothing and raises Tries only from 0 to 1, so returning
        // to that match isn't counted twice. Otherwise the price depends on the tries before this
        // one, so the increment must stay below the payment.
        if (first == null)
            account.PayBattle(
                BattlePrices.League(league.Tries, 1, Clans.Effects(context).PriceOf(ClanBuffModes.League)),
                context.Now);
        // The tutorial leads the player back into the first match after an interruption.
        if (first == null || league.Tries == 0) league.Tries++;
        // LeaguePageRequests compares this season with the current one to tell newcomers from
        // earlier players. It is set again at each start until TotalLeague is above 0.
        if (account.Records.TotalLeague == 0) league.FirstSeason = league.Season;

        var rival = first ?? LeagueRanking.DrawOpponent(context, league, LeagueSeason.Points(account));
        var (_, enemy_formation, enemy_chain_attack) = rival.Lineups[LineupKind.League].GetActiveLineup();
        var lineup = rival.GetLineup(LineupKind.League).ToArray();
        int enemy_wp = LeagueRanking.GetRanking(context, league.Season).PointsOf(rival.Nickname);
        league.AddRival(rival.Nickname);
        var battle = BattleLifecycle.Begin(context, LineupKind.League,
            new()
            {
                Mode = CurrentBattle.Kind.League,
                Rival = rival.Nickname,
                RivalPoints = enemy_wp,
                Stake = goldBefore - account.Gold,
            }, lineup);
        return context.WithTotals(new
        {
            seed = battle.Seed, enemy_nickname = rival.Nickname, enemy_exp = rival.Exp, enemy_wp,
            enemy_hero_info = lineup,
            enemy_formation, enemy_chain_attack,
            achievements = 0, r_h = LeagueRanking.WeakenedHeroes(context.Content, league.Season),
            user_banner = BannerRequests.TextOf(context, account),
            enemy_banner = BannerRequests.TextOf(context, rival),
        });
    }

    public static object LeagueEnd(RequestContext context) =>
        BattleLifecycle.End(context, CurrentBattle.Kind.League, (battle, log) =>
        {
            var account = context.Account;
            var league = LeagueSeason.GetProgress(context);
            var pay = context.Content.Economy.league;
            var isWon = BattleLifecycle.IsDuelWon(log);
            // Must be read before Publish, since l_r_wp is the difference from the points read
            // afterwards: 1200 and then 1215 give 15. The grade is fixed here too, so the gold
            // follows the grade held before the match.
            int before = LeagueSeason.Points(account), grade = LeagueGrades.OfPoints(before);
            BattleLifecycle.Publish(context,
                FinishedBattle.Of(battle, log, isWon) with { EnemyHealth = context.Content.HealthOf(battle.Foes) });

            var (share, researches) = (isWon ? pay.win : pay.loss, Clans.Effects(context));
            // The cast drops the fraction before clan research is applied: a share of 150 with a
            // grade factor of 1.25 gives 187, not 187.5. Balls depend on the result and the
            // research, not on the grade.
            int r_gold = researches.Gold(ClanBuffModes.League,
                (int)(share.gold * pay.grade_gold[LeagueGrades.Letters[grade].ToString()])),
                r_ball = researches.Balls(ClanBuffModes.League, share.balls);
            account.Earn(r_gold, ball: r_ball);
            league.Boxes += share.boxes;

            var table = LeagueRanking.GetRanking(context, league.Season);
            int l_wp = LeagueSeason.Points(account);
            return new
            {
                r_gold, r_ball,
                l_rank = table.RankOf(l_wp), l_r_wp = l_wp - before, l_wp,
                l_try = league.Tries, l_box = league.Boxes,
                c_s_r = WarIslandRanking.Compare(context, BestMatchRanking, log.Points(0), 0),
                rank_list = LeaguePageRequests.Of(context, table.Take(ShownRanks)),
            };
        });
}
