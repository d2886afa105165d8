using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Signs in with a nickname alone, for developers. A server for players refuses it.</summary>
static class DeveloperLoginRequests
{
    public static object TestLogin(RequestContext context)
    {
        if (!context.IsDevelopment) throw new RequestRefusedException(ErrorCode.NoAccount);
        string nickname = context.Text("nickname");
        var account = context.Accounts.ByNickname(nickname);
        if (account == null)
        {
            // With the nickname of a bot, the new account starts with the bot's progress.
            account = context.Content.Bots.Find(nickname) ?? AccountFactory.Of(nickname, "", context.Now, context.Content);
            if (context.Content.Bots.Row(account.Id) is { } bot) Continue(context, account, bot);
            var place = Clans.FindByMember(context, account.Id)?.Find(account.Id);
            account.Guest = Guid.NewGuid().ToString("n");
            context.Accounts.Add(account, context.Text("machine_id"));
            place?.Id = account.Id;
        }
        context.Sessions.Enter(context.Session, account.Id);
        return SessionRequests.ComeIn(context);
    }

    /// <summary>
    /// Adds savings, open classes of Conquest and the League's seasons to an account that was created from a bot. Bots themselves don't have these.
    /// </summary>
    static void Continue(RequestContext context, Account account, Bots.Bot bot)
    {
        account.Earn(gold: bot.exp * 20, chip: bot.exp / 10, ball: bot.exp / 50, ballSuper: bot.exp / 250);
        account.Records.TotalConquestRank = Math.Max(0, ConquestRanks.RequiredLevels.ToArray().Count(level => level <= Math.Min(bot.rank, bot.tech)) - 1);
        int season = LeagueRanking.SeasonAt(context.Now);
        account.League.Season = season - 1; // That season ends when the player opens the League.
        foreach (int one in (int[])[season - 1, season])
            account.Points[LeagueRanking.TableOf(one)] = LeagueRanking.Invented(context, one, [bot]).First().Points;
    }
}
