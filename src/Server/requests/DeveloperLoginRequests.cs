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
            int season = LeagueRanking.SeasonAt(context.Now);
            if (context.Content.Bots.Row(account.Id) is { } bot)
                account.Points[LeagueRanking.TableOf(season)] = LeagueRanking.Invented(context, season, [bot]).First().Points;
            var place = Clans.FindByMember(context, account.Id)?.Find(account.Id);
            account.Guest = Guid.NewGuid().ToString("n");
            context.Accounts.Add(account, context.Text("machine_id"));
            place?.Id = account.Id;
        }
        context.Sessions.Enter(context.Session, account.Id);
        return SessionRequests.ComeIn(context);
    }
}
