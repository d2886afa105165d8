using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Ranking of a stage's best challenge scores, with players and bots.</summary>
static class ChallengeRanking
{
    /// <summary>
    /// Maximum deviation of a bot's score from the usual one of its challenge level: 0.08 means up to 8 % more or less.
    /// </summary>
    const double ScoreSpread = 0.08;

    /// <summary>The ranking of a stage.</summary>
    public static Ranking Of(RequestContext context, int stage)
    {
        var account = context.Account;
        bool isRanked = account.Points.TryGetValue(stage, out int own)
            && own <= context.Content.HighestScores.Of(stage);
        return Create(context, stage, isRanked ? [new(account.Nickname, own)] : []);
    }

    /// <summary>The ranking of a stage without the player.</summary>
    public static Ranking Others(RequestContext context, int stage) => Create(context, stage, []);

    static Ranking Create(RequestContext context, int stage, Ranking.Place[] own)
    {
        var content = context.Content;
        var bots = content.Bots.All.Select(bot => new Ranking.Place(bot.nickname, Points(content, bot, stage)));
        return new(context.Accounts.Summaries, stage, before: [], after: bots.Where(bot => bot.Points > 0).Concat(own),
            content.HighestScores.Of(stage), except: context.Account.Id);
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
