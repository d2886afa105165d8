using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Rankings by score on the WarIsland, with players and bots. The scores of bots vary by up to 5 % from week to week.
/// </summary>
static class WarIslandRanking
{
    const int Rows = 30; // Number of rows in the ranking.

    /// <summary>The best entries of a ranking table, best first.</summary>
    public static TopRanking[] Of(RequestContext context, int table) => [.. All(context, table).Take(Rows)];

    public static RankingInfo Compare(RequestContext context, int table, int points, int round) =>
        ScoreComparison.Of(context, table, points,
            [.. All(context, table).Where(ranking => ranking.nickname != context.Account.Nickname)], round);

    /// <summary>All entries of a ranking table, best first.</summary>
    public static IEnumerable<TopRanking> All(RequestContext context, int table)
    {
        int week = System.Globalization.ISOWeek.GetWeekOfYear(context.Now);
        bool isBridge = table == DefenceRequests.RankingTable;
        var invented = context.Content.Bots.All.Select(bot =>
            new TopRanking
            {
                nickname = bot.nickname,
                s = (int)(BestOf(context.Content.BotPoints, bot, table) * GetWeeklyFactor(bot.id, table, week)),
                d_r = isBridge ? bot.defence_round : 0
            });
        var players = context.Accounts.Summaries.Ranking(table, context.Content.HighestScores.Of(table))
            .Select(one => new TopRanking
            {
                nickname = one.Player.Nickname, s = one.Points,
                d_r = isBridge ? one.Player.Records.TotalDefenceRound : 0
            });
        return invented.Concat(players).Where(ranking => ranking.s > 0).OrderByDescending(ranking => ranking.s);
    }

    /// <summary>The bot's usual score in Defence, in League matches or against a SuperMonster.</summary>
    static int BestOf(BotPoints points, Bots.Bot bot, int table) =>
        table switch
        {
            DefenceRequests.RankingTable => points.BestOfDefence(bot),
            LeagueMatchRequests.BestMatchRanking => points.BestOfLeague(bot),
            _ => points.BestOfSummon(bot, table),
        };

    /// <summary>Weekly factor for the score of a bot, from 0.95 to 1.05.</summary>
    static double GetWeeklyFactor(int bot, int table, int week) =>
        0.95 + new Random(unchecked(bot * 7919 + table * 31 + week)).NextDouble() * 0.1;
}
