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
            account = context.Content.Bots.Find(nickname)
                ?? AccountFactory.Of(nickname, "", context.Now, context.Content);
            if (context.Content.Bots.FindById(account.Id) is { } bot) AddPossessions(context, account, bot);
            var place = Clans.FindByMember(context, account.Id)?.Find(account.Id);
            account.Guest = Guid.NewGuid().ToString("n");
            context.Accounts.Add(account, context.Text("machine_id"));
            place?.Id = account.Id;
        }
        context.Sessions.Enter(context.Session, account.Id);
        return SessionRequests.CompleteLogin(context);
    }

    /// <summary>
    /// Adds what a player has and a bot doesn't need to an account that was created from a bot: heroes beside the
    /// lineup, equipment, savings, open classes of Conquest and the League's seasons.
    /// </summary>
    static void AddPossessions(RequestContext context, Account account, Bots.Bot bot)
    {
        var content = context.Content;
        foreach (int id in content.FirstHeroes.Concat(content.ResearchedHeroes).Take(bot.exp / 100).Except(bot.lineup))
        {
            var hero = account.AddHero(id, content);
            (hero.r, hero.t) = (bot.rank / 2, bot.tech / 2);
        }
        var dice = new Random(bot.id); // The equipment comes from balls, as a player's does.
        for (int i = 0; i < bot.exp / 10; i++) Keep(content.BallDrops.DrawFromBall(dice));
        for (int i = 0; i < bot.exp / 50; i++) Keep(content.BallDrops.DrawFromBallSuper(dice));
        account.Earn(gold: bot.exp * 20, chip: bot.exp / 10, ball: bot.exp / 50, ballSuper: bot.exp / 250);
        account.Records.TotalConquestRank = Math.Max(0,
            ConquestRanks.RequiredLevels.ToArray().Count(level => level <= Math.Min(bot.rank, bot.tech)) - 1);
        int season = LeagueRanking.SeasonAt(context.Now);
        account.League.Season = season - 1; // That season ends when the player opens the League.
        foreach (int one in (int[])[season - 1, season])
            account.Points[LeagueRanking.TableOf(one)] =
                LeagueRanking.GetBotPlaces(context, one).First(place => place.Nickname == bot.nickname).Points;

        void Keep(DropChance found)
        {
            if (found == default) return; // Gold or chips.
            var stock = found.Kind switch
            {
                DropKind.Mod => account.Mods,
                DropKind.Item => account.Items,
                DropKind.Spray => account.Sprays,
                _ => null,
            };
            stock?.Put(found.Id);
        }
    }
}
