/*
 * Ranks invented players and accounts together for one table, afresh on each call. All merges and
 * sorts them; Of cuts its list to the top rows, while Compare hands the whole of it on.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Who fights best on Drumrock. The invented players are as good as their tier, a little more or less from week to week.</summary>
static class DrumrockTables
{
    const int Rows = 30, ARound = 9_000, ATier = 60_000;

    /// <summary>The best of everybody.</summary>
    public static TopRanking[] Of(Call call, int table) => [.. All(call, table).Take(Rows)];

    /// <summary>
    /// The caller's own row is dropped by nickname, since his points come in separately.
    /// </summary>
    public static RankingInfo Compare(Call call, int table, int points, int round) =>
        PointRanks.Of(call.Account, table, points, [.. All(call, table).Where(one => one.nickname != call.Account.Nickname)], round);

    static IEnumerable<TopRanking> All(Call call, int table)
    {
        // Part of the seed in Mood, so an invented score holds still until the ISO week changes.
        int week = System.Globalization.ISOWeek.GetWeekOfYear(call.Now);
        bool isBridge = table == BridgeRuns.Table;
        // On the bridge, a defence_round of 10 gives 90,000 times the mood: 81,000 to 99,000.
        var invented = call.World.People.All.Select(one =>
            new TopRanking
            {
                nickname = one.nickname, s = (int)((isBridge ? one.defence_round * ARound : one.tier * ATier) * Mood(one.id, table, week)),
                d_r = isBridge ? one.defence_round : 0
            });
        var players = call.Accounts.Ranking(table)
            .Select(one => new TopRanking
            {
                nickname = one.Nickname, s = one.Points, d_r = isBridge ? call.Accounts.Get(one.Id).Records.TotalDefenceRound : 0
            });
        // The sort is stable: at equal points invented players stand before accounts.
        return invented.Concat(players).Where(one => one.s > 0).OrderByDescending(one => one.s);
    }

    /// <summary>From 0.9 to 1.1.</summary>
    static double Mood(int person, int table, int week) => 0.9 + new Random(unchecked(person * 7919 + table * 31 + week)).NextDouble() * 0.2;
}
