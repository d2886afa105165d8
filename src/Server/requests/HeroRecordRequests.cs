/*
 * Sums battles and victories for each hero and mode, first over the bots and then over the stored
 * statistics of lineups, and answers with parallel columns.
 */
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>Requests for the number of battles and victories of all heroes, by mode, summed over all players and bots.</summary>
static class HeroRecordRequests
{
    public static object HeroRecord(RequestContext context)
    {
        // Sets the order of the answer: index i in each column belongs to id[i].
        int[] id = [.. context.Content.Heroes.Keys];
        // The numeric value of a Mode is the index into these arrays, so the values must run from
        // 0 without gaps.
        var heroes = id.ToDictionary(hero => hero, _ => new BattleCounts[Enum.GetValues<Mode>().Length]);
        foreach (var bot in context.Content.Bots.All)
        {
            // A bot's counts go in full to each hero of its lineup: 10 battles add 10 to every one
            // of them, not a share.
            var marched = Until(bot, DateOnly.FromDateTime(context.Now));
            foreach (int hero in bot.lineup)
                for (int mode = 0; mode < marched.Length; mode++) heroes[hero][mode] += marched[mode];
        }
        foreach (var (use, counts) in context.Accounts.LineupStatistics.All())
            foreach (int hero in RequestContext.Numbers(use.Heroes, use.Heroes.Split(',').Length)) heroes[hero][(int)use.Mode] += counts;
        // Reads the sums by id, so it must run after both loops.
        long[] Battles(Mode mode) => [.. id.Select(hero => heroes[hero][(int)mode].Battles)];
        long[] Wins(Mode mode) => [.. id.Select(hero => heroes[hero][(int)mode].Wins)];
        return new
        {
            id,
            w = Battles(Mode.World), w_w = Wins(Mode.World),
            l = Battles(Mode.League), l_w = Wins(Mode.League),
            d = Battles(Mode.Defence), d_w = Wins(Mode.Defence),
            s = Battles(Mode.Summon), s_w = Wins(Mode.Summon),
            q = Battles(Mode.Conquest), q_w = Wins(Mode.Conquest),
            p = Battles(Mode.Competition), p_w = Wins(Mode.Competition),
        };
    }
}
