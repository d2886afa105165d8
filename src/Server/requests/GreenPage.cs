/*
 * Shows the League outside its matches: rankings, the heroes of other players, the caller's log of
 * matches, and the opening of boxes. GreenSeason.Of gives the caller's own season, whose number
 * selects the table from GreenTable.Of. Of turns rows of such a table into the columns that are
 * sent. Requests about another player find him through Named, which refuses unknown nicknames.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What is to be seen on the Long Green besides the matches: tables, other people's fives, and the basket of boxes.</summary>
[Answers("Game")]
static class GreenPage
{
    const int Best = 3, Rows = 50, Reading = 1000;

    public static object LeagueMain(Call call)
    {
        Battles.Leave(call);
        var (account, green) = (call.Account, GreenSeason.Of(call));
        // The whole table is kept because the caller's rank is sought in all of it, while only the
        // first three rows are shown.
        var table = GreenTable.Of(call, green.Season);
        var best = Of(call, table.Take(Best));
        int l_wp = GreenSeason.Points(account);
        return new
        {
            best.rank, best.banner, best.wp, best.nickname, best.clanname,
            r_h = GreenTable.Rest(call.World, green.Season),
            last_season = green.Last is { } last ? new { last_wp = last.Points, last_reward = last.Boxes, last_rank = last.Rank } : null,
            start_date = Day.Text(GreenTable.BeginOf(green.Season)),
            l_rank = GreenTable.RankOf(table, account.Nickname, l_wp), l_wp, l_try = green.Tries, l_box = green.Boxes,
        };
    }

    public static object LeagueRankList(Call call) => Of(call, GreenTable.Of(call, GreenSeason.Of(call).Season).Take(Rows));

    public static object LeagueLastWeekRankList(Call call) => Of(call, GreenTable.Of(call, GreenSeason.Of(call).Season - 1).Take(Rows));

    public static object LeagueLineup(Call call)
    {
        var owner = Named(call);
        return new { hero_id = owner.Five(LineupKind.League), hero_skin = owner.Worn(LineupKind.League) };
    }

    /// <summary>Whoever has played on since then stood there with others.</summary>
    public static object LeagueLastWeekRankInfo(Call call)
    {
        var owner = Named(call);
        // The stored heroes are sent only if the owner's record has reached the current season and
        // has a Last. With a record still at season 11 while SeasonAt gives 12, the present lineup
        // is sent instead.
        return owner.Green is { Last: { } last } green && green.Season == GreenTable.SeasonAt(call.Now)
            ? new { hero_id = last.Heroes, hero_skin = last.Skins }
            : LeagueLineup(call);
    }

    public static object LeagueLineupAnalysis(Call call)
    {
        var hero_info = Named(call).Lineup(LineupKind.League).ToArray();
        // Checked before payment, so an incomplete lineup costs nothing.
        if (hero_info.Length != GreenTable.Five) throw new Refusal(ErrorCode.NobodyFound);
        call.Account.Pay(gold: Reading);
        return call.WithTotals(new { hero_info, c_gold = Reading });
    }

    public static object LeagueBattleLogList(Call call) => new { info = GreenSeason.Of(call).Matches };

    public static object LeagueReward(Call call)
    {
        var (account, green, box, dice) = (call.Account, GreenSeason.Of(call), call.World.Economy.league.box, call.Dice);
        if (green.Boxes == 0) throw new Refusal(ErrorCode.Missing);
        green.Boxes--;
        account.School.LeagueBoxOpen++;
        // Next excludes its upper bound, so 1 is added to make both ends possible: 100 and 200
        // give 100 to 200.
        int r_gold = dice.Next(box.gold[0], box.gold[1] + 1), r_chip = dice.Next(box.chip[0], box.chip[1] + 1);
        (account.Gold, account.Chip) = (account.Gold + r_gold, account.Chip + r_chip);
        // One draw decides over both lists joined, so a box holds a single find and at most one of
        // the three ids below is above 0.
        var find = FindOdds.Pick([.. call.World.Finds.League(), .. call.World.Finds.UnlistedLeague()], dice.NextDouble());
        var (r_mod_id, r_item_id, r_spray_id) = (Found(FindKind.Mod), Found(FindKind.Item), Found(FindKind.Spray));
        return call.WithTotals(new
        {
            r_gold, r_chip, l_box = green.Boxes,
            r_mod_id, mod_message = Give("mod", r_mod_id), r_item_id, item_message = Give("item", r_item_id), r_spray_id,
            spray_message = Give("spray", r_spray_id),
        });

        // Gives 0 for the kinds that were not drawn.
        int Found(FindKind kind) => find.Kind == kind ? find.Id : 0;

        // The test of id comes first, so call.Give is not reached for a kind that was not drawn,
        // and its message is false.
        bool Give(string kind, int id) => id > 0 && call.Give(kind, id, new(Origin.Place.LeagueBox, "1"));
    }

    /// <summary>
    /// Ranks are counted from 1 by position, so the rows passed in must start at the top of the
    /// table. Each nickname in them must belong to somebody call.Find knows, since the owner is
    /// used without a null check.
    /// </summary>
    internal static Columns Of(Call call, IEnumerable<GreenTable.Place> table)
    {
        var rows = table.Select(place => (place.Points, Owner: call.Find(place.Nickname)!)).ToList();
        // Index i means the same player in all five columns. Somebody without a company gets an
        // empty name rather than being left out, which would shift the rows after him.
        return new([.. Enumerable.Range(1, rows.Count)], [.. rows.Select(row => row.Owner.Banner)], [.. rows.Select(row => row.Points)],
            [.. rows.Select(row => row.Owner.Nickname)], [.. rows.Select(row => Companies.Of(call, row.Owner.Id)?.Name ?? "")]);
    }

    static Account Named(Call call) => call.Find(call.Text("nickname")) ?? throw new Refusal(ErrorCode.NobodyFound);

    /// <summary>A table as the game reads it, a row at each index.</summary>
    internal sealed record Columns(int[] rank, int[] banner, int[] wp, string[] nickname, string[] clanname);
}
