/*
 * Adds the battle counts of bots and players per hero and mode, and returns them as parallel
 * columns: position n in each array belongs to the hero at position n of id.
 */
using static Fablemarch.Server.BotBattleStatistics;

namespace Fablemarch.Server;

/// <summary>
/// Requests for the number of battles and victories of all heroes, by mode, summed over all players and bots.
/// </summary>
static class HeroRecordRequests
{
    public static object HeroRecord(RequestContext context)
    {
        int[] id = [.. context.Content.Heroes.Keys];
        int modes = Enum.GetValues<Mode>().Length;
        var bots = context.Content.BotBattleTotals.OfHeroes(DateOnly.FromDateTime(context.Now));
        // The bots' counts are copied into a new array, because the loop below adds the players'
        // counts in place and would otherwise change the source.
        var heroes = id.ToDictionary(hero => hero,
            hero => bots.TryGetValue(hero, out var counts) ? [.. counts] : new BattleCounts[modes]);
        // Mode values serve as array indices, so they must run from 0 without gaps.
        foreach (var (hero, counts) in context.Accounts.LineupStatistics.Totals(context.Now).Heroes)
            for (int mode = 0; mode < modes; mode++) heroes[hero][mode] += counts[mode];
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
