using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Rankings by score on the WarIsland, with players and bots. The scores of bots vary by up to 5 % from week to week.
/// </summary>
static class WarIslandRanking
{
    const int Rows = 30; // Number of rows in the ranking.

    /// <summary>The best entries of a ranking table, best first.</summary>
    public static TopRanking[] Of(RequestContext context, int table) =>
        [.. All(context, table).Take(Rows).Select(place => place.ToRow())];

    public static RankingInfo Compare(RequestContext context, int table, int points, int round) =>
        ScoreComparison.Of(context, table, points,
            Create(context, table, context.Account.Id, bot => bot.nickname != context.Account.Nickname), round);

    public static Ranking All(RequestContext context, int table) => Create(context, table, except: 0, static _ => true);

    static Ranking Create(RequestContext context, int table, long except, Func<Bots.Bot, bool> isIncluded)
    {
        int week = System.Globalization.ISOWeek.GetWeekOfYear(context.Now);
        bool isBridge = table == DefenceRequests.RankingTable;
        var bots = context.Content.Bots.All.Where(isIncluded).Select(bot =>
            new Ranking.Place(bot.nickname,
                (int)(BestOf(context.Content.BotPoints, bot, table) * GetWeeklyFactor(bot.id, table, week)),
                isBridge ? bot.defence_round : 0));
        return new(context.Accounts.Summaries, table, before: bots.Where(bot => bot.Points > 0), after: [],
            context.Content.HighestScores.Of(table), except);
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
