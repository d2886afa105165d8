using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Ranking of a stage's best challenge scores, with players and bots.</summary>
static class ChallengeRanking
{
    /// <summary>
    /// Maximum deviation of a bot's score from the average of its tier: 0.12 means up to 12 % more or less.
    /// </summary>
    const double ScoreSpread = 0.12;

    /// <summary>All entries in the ranking of a stage, best first.</summary>
    public static IEnumerable<TopRanking> Of(RequestContext context, int stage) => Others(context, stage)
        .Concat(context.Account.Points.TryGetValue(stage, out int own) && own <= context.Content.HighestScores.Of(stage)
            ? [new() { nickname = context.Account.Nickname, s = own }]
            : [])
        .OrderByDescending(ranking => ranking.s);

    /// <summary>All entries in the ranking of a stage except the player's own.</summary>
    public static IReadOnlyCollection<TopRanking> Others(RequestContext context, int stage) =>
    [
        .. context.Accounts.Summaries.Ranking(stage, context.Content.HighestScores.Of(stage))
            .Where(one => one.Player.Id != context.Account.Id)
            .Select(one => new TopRanking { nickname = one.Player.Nickname, s = one.Points }),
        .. context.Content.Bots.All.Select(bot =>
            new TopRanking { nickname = bot.nickname, s = Points(context.Content.Bots, bot, stage) })
            .Where(ranking => ranking.s > 0),
    ];

    public static IEnumerable<int> Points(Bots bots, int stage) => bots.All.Select(bot => Points(bots, bot, stage));

    /// <summary>
    /// Score of a bot in a stage; 0 if the bot hasn't reached the stage. It is constant for each bot and stage.
    /// </summary>
    static int Points(Bots bots, Bots.Bot bot, int stage)
    {
        var tier = bots.TierOf(bot);
        return tier.challenge == 0 || stage > tier.stage
            ? 0
            : (int)(tier.points * (1 + ScoreSpread * (2 * new Random(bot.id * 31 + stage).NextDouble() - 1)));
    }
}
