/*
 * Runs a friendly match against the lineup that a clan member has set for such matches.
 * FriendlyStart begins the battle with the rival's heroes and sends them to the game; FriendlyEnd
 * checks the reported log and adds the result to the clan's list. The rival's nickname travels
 * between the two in the battle.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Requests for friendly matches between clan members. They cost and pay nothing and aren't counted in statistics.
/// </summary>
static class FriendlyRequests
{
    public static object FriendlyStart(RequestContext context)
    {
        var rival = context.Find(context.Text("nickname"));
        if (rival == null || rival.Id == context.Account.Id || Clans.OwnClan(context).Find(rival.Id) == null)
            throw new RequestRefusedException(ErrorCode.NobodyFound);
        var (_, enemy_formation, enemy_chain_attack) = rival.Lineups[LineupKind.Friendly].GetActiveLineup();
        var foes = rival.GetLineup(LineupKind.Friendly).ToArray();
        // A rival who has set no heroes for friendly matches can't be challenged.
        if (foes.Length == 0) throw new RequestRefusedException(ErrorCode.Missing);
        var battle = BattleLifecycle.Begin(context, LineupKind.Friendly,
            new() { Mode = CurrentBattle.Kind.Friendly, Rival = rival.Nickname }, foes);
        return new
        {
            seed = battle.Seed, enemy_nickname = rival.Nickname, enemy_exp = rival.Exp, enemy_hero_info = foes,
            enemy_formation, enemy_chain_attack,
            user_banner = BannerRequests.TextOf(context, context.Account),
            enemy_banner = BannerRequests.TextOf(context, rival),
        };
    }

    public static object FriendlyEnd(RequestContext context) =>
        BattleLifecycle.End(context, CurrentBattle.Kind.Friendly, (battle, log) =>
        {
            bool isWon = BattleLifecycle.IsDuelWon(log);
            BattleLifecycle.Check(context, FinishedBattle.Of(battle, log, isWon));
            // The clan is looked up anew, since the player may belong to none by now. The match
            // then ends normally but is recorded nowhere.
            if (Clans.FindByMember(context, context.Account.Id) is { } clan)
            {
                clan.FriendlyMatches.Add(new(context.Now, context.Account.Nickname, battle.Rival, isWon));
                ClanChannel.NotifyChanged(context, clan);
            }
            return new { };
        });
}
