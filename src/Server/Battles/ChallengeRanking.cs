using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Ranking of a stage's best challenge scores, with players and bots.</summary>
static class ChallengeRanking
{
    /// <summary>
    /// Maximum deviation of a bot's score from the usual one of its challenge level: 0.08 means up to 8 % more or less.
    /// </summary>
    const double ScoreSpread = 0.08;

    /// <summary>All entries in the ranking of a stage, best first.</summary>
    public static IEnumerable<TopRanking> Of(RequestContext context, int stage)
    {
        IEnumerable<TopRanking> all = Others(context, stage);
        var account = context.Account;
        if (account.Points.TryGetValue(stage, out int own) && own <= context.Content.HighestScores.Of(stage))
            all = all.Append(new() { nickname = account.Nickname, s = own });
        return all.OrderByDescending(ranking => ranking.s);
    }

    /// <summary>All entries in the ranking of a stage except the player's own.</summary>
    public static IReadOnlyCollection<TopRanking> Others(RequestContext context, int stage)
    {
        var content = context.Content;
        var players = context.Accounts.Summaries.Ranking(stage, content.HighestScores.Of(stage))
            .Where(one => one.Player.Id != context.Account.Id)
            .Select(one => new TopRanking { nickname = one.Player.Nickname, s = one.Points });
        var bots = content.Bots.All
            .Select(bot => new TopRanking { nickname = bot.nickname, s = Points(content, bot, stage) });
        return [.. players, .. bots.Where(ranking => ranking.s > 0)];
    }

    /// <summary>
    /// Score of a bot in a stage; 0 if the bot hasn't reached the stage. It is constant for each bot and stage.
    /// </summary>
    internal static int Points(GameContent content, Bots.Bot bot, int stage)
    {
        var tier = content.Bots.TierOf(bot);
        if (tier.challenge == 0 || stage > tier.stage || !content.Stages.TryGetValue(stage, out var row)) return 0;
        int usual = content.BotPoints.OfStage(row, row.PageAt(tier.challenge));
        return (int)(usual * Bots.Vary(ScoreSpread, seed: bot.id * 31 + stage));
    }
}
