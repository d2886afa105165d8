/*
 * Opens and settles league matches. LeagueStart checks the lineup, takes the price, picks a rival
 * and opens the battle with his five. LeagueEnd hands Battles.End a callback that tells the
 * result, pays the reward and answers with the new standing. No points are added here: they are
 * read before and after Battles.Tell, and the difference is what the match brought.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Matches on the Long Green: an opponent is found, the game plays, and the points follow from its log.</summary>
[Answers("Game")]
static class LeagueMatches
{
    const int ShownRanks = 5;

    /// <summary>Where the best battles are kept beside those of the tales.</summary>
    const int Best = 9998;

    public static object LeagueStart(Call call)
    {
        var (account, green) = (call.Account, GreenSeason.Of(call));
        if (account.Lineup(LineupKind.League).Count() < GreenTable.Five) throw new Refusal(ErrorCode.Missing);
        var first = FirstDay.Rival(call);
        // A rival from FirstDay makes the match free. Otherwise the price goes by the tries made
        // so far, so Tries may rise only after it is paid; the free match counts as a try too.
        if (first == null) account.PayBattle(BattlePrices.League(green.Tries, 1, Companies.Effects(call).PriceOf(MarchKind.Green)), call.Now);
        green.Tries++;

        var rival = first ?? GreenTable.Rival(call, green, GreenSeason.Points(account));
        var ((_, enemy_formation, enemy_chain_attack), five) = (rival.Lineups[LineupKind.League].InUse(), rival.Lineup(LineupKind.League).ToArray());
        // A rival who isn't in the season's table goes into battle with 0 points.
        int enemy_wp = GreenTable.Of(call, green.Season).Find(one => one.Nickname == rival.Nickname)?.Points ?? 0;
        green.Meet(rival.Nickname);
        var battle = Battles.Begin(call, OpenBattle.Kind.League, LineupKind.League, enemy_wp, 0, rival.Nickname, five);
        return call.WithTotals(new
        {
            seed = battle.Seed, enemy_nickname = rival.Nickname, enemy_exp = rival.Exp, enemy_wp, enemy_hero_info = five,
            enemy_formation, enemy_chain_attack,
            achievements = 0, r_h = GreenTable.Rest(call.World, green.Season), user_banner = Banners.Of(call, account), enemy_banner = Banners.Of(call, rival),
        });
    }

    public static object LeagueEnd(Call call) => Battles.End(call, OpenBattle.Kind.League, (battle, log) =>
    {
        var (account, green, pay, isWon) = (call.Account, GreenSeason.Of(call), call.World.Economy.league, Battles.IsDuelWon(log));
        // Must be read before Battles.Tell: the grade for the reward is the one held before the
        // match, and l_r_wp is measured from these points, so 1200 before and 1215 after give 15.
        int before = GreenSeason.Points(account), grade = Grades.OfPoints(before);
        Battles.Tell(call, Fought.Of(battle, log, isWon));

        var (share, studies) = (isWon ? pay.win : pay.loss, Companies.Effects(call));
        // The cast drops the fraction before the studies are applied: 150 gold at a factor of 1.25
        // is 187.5 and goes on as 187.
        int r_gold = studies.Gold(MarchKind.Green, (int)(share.gold * pay.grade_gold[Grades.Letters[grade].ToString()])),
            r_ball = studies.Yarn(MarchKind.Green, share.balls);
        (account.Gold, account.Ball, green.Boxes) = (account.Gold + r_gold, account.Ball + r_ball, green.Boxes + share.boxes);

        var table = GreenTable.Of(call, green.Season);
        int l_wp = GreenSeason.Points(account);
        return new
        {
            r_gold, r_ball,
            l_rank = GreenTable.RankOf(table, account.Nickname, l_wp), l_r_wp = l_wp - before, l_wp, l_try = green.Tries, l_box = green.Boxes,
            c_s_r = DrumrockTables.Compare(call, Best, log.Points(0), 0),
            rank_list = GreenPage.Of(call, table.Take(ShownRanks)),
        };
    });
}
