using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Requests of the League's other screens: rankings, lineups of other players, and reward boxes.</summary>
static class LeaguePageRequests
{
    const int PodiumPlaces = 3; // Number of players who are shown on the League's main page.
    const int Rows = 50; // Number of players in the ranking.
    const int AnalysisPrice = 1000; // Price in gold for seeing the details of an opponent's lineup.

    public static object LeagueMain(RequestContext context)
    {
        BattleLifecycle.GiveUpDuel(context);
        var (account, league) = (context.Account, LeagueSeason.GetProgress(context));
        var table = LeagueRanking.GetRanking(context, league.Season);
        var best = Of(context, table.Take(PodiumPlaces));
        int l_wp = LeagueSeason.Points(account);
        return new
        {
            best.rank, best.banner, best.wp, best.nickname, best.clanname,
            r_h = LeagueRanking.WeakenedHeroes(context.Content, league.Season),
            last_season = league.Last is { } last
                ? new { last_wp = last.Points, last_reward = last.Boxes, last_rank = last.Rank }
                : null,
            first_season = IsFirstSeason(account),
            start_date = MessageTime.Write(LeagueRanking.BeginOf(league.Season)),
            l_rank = table.RankOf(l_wp), l_wp, l_try = league.Tries,
            l_box = league.Boxes,
        };
    }

    public static object LeagueRankList(RequestContext context) =>
        Of(context, LeagueRanking.GetRanking(context, LeagueSeason.GetProgress(context).Season).Take(Rows));

    public static object LeagueLastWeekRankList(RequestContext context) =>
        Of(context, LeagueRanking.GetRanking(context, LeagueSeason.GetProgress(context).Season - 1).Take(Rows));

    public static object LeagueLineup(RequestContext context)
    {
        var owner = FindNamed(context);
        return new
        {
            hero_id = owner.GetLineupIds(LineupKind.League),
            hero_skin = owner.GetLineupSkins(LineupKind.League),
        };
    }

    /// <summary>
    /// Lineup that a player had at the end of the previous season. If it isn't known, the current lineup is returned.
    /// </summary>
    public static object LeagueLastWeekRankInfo(RequestContext context)
    {
        var owner = FindNamed(context);
        return owner.League is { Last: { } last } league && league.Season == LeagueRanking.SeasonAt(context.Now)
            ? new { hero_id = last.Heroes, hero_skin = last.Skins }
            : LeagueLineup(context);
    }

    public static object LeagueLineupAnalysis(RequestContext context)
    {
        var hero_info = FindNamed(context).GetLineup(LineupKind.League).ToArray();
        if (hero_info.Length != PlayerLimits.LineupSize) throw new RequestRefusedException(ErrorCode.NobodyFound);
        context.Account.Pay(gold: AnalysisPrice);
        return context.WithTotals(new { hero_info, c_gold = AnalysisPrice });
    }

    public static object LeagueBattleLogList(RequestContext context) =>
        new { info = LeagueSeason.GetProgress(context).Matches };

    public static object LeagueReward(RequestContext context)
    {
        var account = context.Account;
        var league = LeagueSeason.GetProgress(context);
        var box = context.Content.Economy.league.box;
        var dice = context.Dice;
        if (league.Boxes == 0) throw new RequestRefusedException(ErrorCode.Missing);
        league.Boxes--;
        account.School.LeagueBoxOpen++;
        int r_gold = dice.Next(box.gold[0], box.gold[1] + 1), r_chip = dice.Next(box.chip[0], box.chip[1] + 1);
        account.Earn(r_gold, r_chip);
        var chance = DropRates.Pick(
            [.. context.Content.DropRates.League(), .. context.Content.DropRates.UnlistedLeague()], dice.NextDouble());
        var r_mod_id = Found(DropKind.Mod);
        var r_item_id = Found(DropKind.Item);
        var r_spray_id = Found(DropKind.Spray);
        return context.WithTotals(new
        {
            r_gold, r_chip, l_box = league.Boxes,
            r_mod_id, mod_message = Give("mod", r_mod_id), r_item_id, item_message = Give("item", r_item_id),
            r_spray_id,
            spray_message = Give("spray", r_spray_id),
        });

        int Found(DropKind kind) => chance.Kind == kind ? chance.Id : 0;

        bool Give(string kind, int id) => id > 0 && context.Give(kind, id, new(RewardPlace.LeagueBox, "1"));
    }

    internal static Columns Of(RequestContext context, IEnumerable<Ranking.Place> table)
    {
        Ranking.Place[] places = [.. table];
        var owners = Array.ConvertAll(places, place => Find(place.Nickname));
        return new(
            rank: LeagueRanking.RanksOf(places),
            banner: Array.ConvertAll(owners, owner => owner.Banner),
            wp: Array.ConvertAll(places, place => place.Points),
            nickname: Array.ConvertAll(places, place => place.Nickname),
            clanname: Array.ConvertAll(owners, owner => Clans.FindByMember(context, owner.Id)?.Name ?? ""));

        (long Id, int Banner) Find(string nickname)
        {
            if (context.Accounts.FindSummary(nickname) is { } player) return (player.Id, player.Banner);
            var bot = context.Content.Bots.All.First(bot => bot.nickname == nickname);
            return (-bot.id, bot.banner);
        }
    }

    /// <summary>
    /// Whether the player hasn't played in an earlier season. Accounts from earlier versions don't contain the season
    /// of the first match. For these, the first season is the one in which the player began.
    /// </summary>
    static bool IsFirstSeason(Account account)
    {
        var league = account.League;
        if (account.Records.TotalLeague == 0 || league.FirstSeason >= league.Season) return true;
        return league.FirstSeason == 0 && !league.Stays.Keys.Any(left => left > 0 && left < league.Season);
    }

    static Account FindNamed(RequestContext context) =>
        context.Find(context.Text("nickname")) ?? throw new RequestRefusedException(ErrorCode.NobodyFound);

    /// <summary>A ranking in the format that the game reads: one array for each column.</summary>
    internal sealed record Columns(int[] rank, int[] banner, int[] wp, string[] nickname, string[] clanname);
}
