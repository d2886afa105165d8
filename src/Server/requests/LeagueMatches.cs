using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Matches on the Long Green: an opponent is found, the game plays, and the points follow from its log.</summary>
[Answers("Game")]
static class LeagueMatches
{
    const int BondsADay = 10, ShownRanks = 5;

    /// <summary>What a victory over an equal brings, and what a defeat takes.</summary>
    const int Won = 10, Lost = 8;

    /// <summary>So many points more make a rival worth one more, within limits.</summary>
    const int Better = 20, Least = 5, Most = 20;

    /// <summary>Where the best battles are kept beside those of the tales.</summary>
    const int Best = 9998;

    public static object LeagueStart(Call call)
    {
        var (account, green) = (call.Account, GreenSeason.Of(call));
        if (account.Lineup(GreenTable.Lineup).Count() < GreenTable.Five) throw new Refusal(ErrorCode.Missing);
        var first = FirstDay.Rival(call);
        if (first == null) account.PayBattle(BattlePrices.League(green.Tries, 1, Companies.Effects(call).PriceOf(MarchKind.Green)), call.Now);
        green.Tries++;

        var rival = first ?? GreenTable.Rival(call, green, GreenSeason.Points(account));
        var ((_, enemy_formation, enemy_chain_attack), five) = (rival.Lineups[GreenTable.Lineup].InUse(), rival.Lineup(GreenTable.Lineup).ToArray());
        int enemy_wp = GreenTable.Of(call, green.Season).Find(one => one.Nickname == rival.Nickname)?.Points ?? 0;
        green.Meet(rival.Nickname);
        var battle = Battles.Begin(call, OpenBattle.Kind.League, GreenTable.Lineup, enemy_wp, 0, five);
        return call.WithTotals(new
        {
            seed = battle.Seed, enemy_nickname = rival.Nickname, enemy_exp = rival.Exp, enemy_wp, enemy_hero_info = five,
            enemy_formation, enemy_chain_attack,
            achievements = 0, r_h = GreenTable.Rest(call.World, green.Season), user_banner = Banners.Of(call, account), enemy_banner = Banners.Of(call, rival),
        });
    }

    public static object LeagueEnd(Call call) => Battles.End(call, OpenBattle.Kind.League, (battle, log) =>
    {
        var (account, records, green, pay) = (call.Account, call.Account.Records, GreenSeason.Of(call), call.World.Economy.league);
        bool isWon = Battles.IsDuelWon(log);
        int before = GreenSeason.Points(account), grade = Grades.OfPoints(before);
        int l_r_wp = Points(before, battle.Place, isWon);
        GreenSeason.Add(account, l_r_wp);
        Contests.Add(call, Contest.Green, l_r_wp);
        green.Note(new(account.Nickname, green.Rivals[0], l_r_wp, 0));
        Count(account, log, isWon, call.Now);

        var share = isWon ? pay.win : pay.loss;
        var studies = Companies.Effects(call);
        int r_gold = studies.Gold(MarchKind.Green, (int)(share.gold * pay.grade_gold[Grades.Letters[grade].ToString()])), r_ball = studies.Yarn(MarchKind.Green, share.balls);
        (account.Gold, account.Ball, green.Boxes) = (account.Gold + r_gold, account.Ball + r_ball, green.Boxes + share.boxes);

        var table = GreenTable.Of(call, green.Season);
        int l_wp = GreenSeason.Points(account);
        return call.WithTotals(new
        {
            user_exp = account.Exp, r_gold, r_ball,
            records.t_l, records.t_l_w, records.t_l_k, records.t_l_d, records.d_l, records.d_l_w,
            l_rank = GreenTable.RankOf(table, account.Nickname, l_wp), l_r_wp, l_wp, l_try = green.Tries, l_box = green.Boxes,
            c_s_r = DrumrockTables.Compare(call, Best, log.Points(0), 0),
            rank_list = GreenPage.Of(call, table.Take(ShownRanks)),
        });
    });

    /// <param name="own">What one had before.</param>
    /// <param name="rival">What the other has.</param>
    internal static int Points(int own, int rival, bool isWon) => isWon ? Math.Clamp(Won + (rival - own) / Better, Least, Most) : -Math.Min(own, Lost);

    static void Count(Account account, BattleLog log, bool isWon, DateTime now)
    {
        var (records, won) = (account.Records, isWon ? 1 : 0);
        (records.t_l, records.t_l_w, records.t_l_k, records.t_l_d) = (records.t_l + 1, records.t_l_w + won, records.t_l_k + log.Kills, records.t_l_d + log.Deaths);
        (records.d_l, records.d_l_w, records.t_l_r) = (records.d_l + 1, records.d_l_w + won, Math.Max(records.t_l_r, Grades.OfPoints(GreenSeason.Points(account))));
        if (!isWon) return;
        if (log.Deaths == GreenTable.Five - 1 && account.School.l_o++ == 0) account.School.l_o_d = Day.Text(now);
        if (account.Wins.l_w >= BondsADay) return;
        account.Wins.l_w++;
        account.Exp++;
    }
}
