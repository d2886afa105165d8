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
            {
                // The account continues from the previous season, which ends when the player opens the League.
                account.League.Season = season - 1;
                foreach (int one in (int[])[season - 1, season])
                    account.Points[LeagueRanking.TableOf(one)] = LeagueRanking.Invented(context, one, [bot]).First().Points;
            }
            var place = Clans.FindByMember(context, account.Id)?.Find(account.Id);
            account.Guest = Guid.NewGuid().ToString("n");
            context.Accounts.Add(account, context.Text("machine_id"));
            place?.Id = account.Id;
        }
        context.Sessions.Enter(context.Session, account.Id);
        return SessionRequests.ComeIn(context);
    }
}
