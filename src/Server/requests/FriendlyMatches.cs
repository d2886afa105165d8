/*
 * Starts and ends a duel between two members of one company. FriendlyStart opens the battle with
 * the rival's nickname and heroes, and FriendlyEnd reads that nickname back from the battle to
 * enter the result in the company's Garden.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Matches in a company's back garden. They cost nothing, pay nothing, and count for nobody.</summary>
[Answers("Game")]
static class FriendlyMatches
{
    public static object FriendlyStart(Call call)
    {
        var rival = call.Find(call.Text("nickname"));
        // Somebody unknown, the caller himself and a player outside the company all get the same
        // refusal.
        if (rival == null || rival.Id == call.Account.Id || Companies.Mine(call).Find(rival.Id) == null) throw new Refusal(ErrorCode.NobodyFound);
        var ((_, enemy_formation, enemy_chain_attack), foes) = (rival.Lineups[LineupKind.Friendly].InUse(), rival.Lineup(LineupKind.Friendly).ToArray());
        // Checked before Battles.Begin, so a rival without heroes leaves no battle open.
        if (foes.Length == 0) throw new Refusal(ErrorCode.Missing);
        var battle = Battles.Begin(call, OpenBattle.Kind.Friendly, LineupKind.Friendly, 0, 0, rival.Nickname, foes);
        return new
        {
            seed = battle.Seed, enemy_nickname = rival.Nickname, enemy_exp = rival.Exp, enemy_hero_info = foes,
            enemy_formation, enemy_chain_attack,
            user_banner = Banners.Of(call, call.Account), enemy_banner = Banners.Of(call, rival),
        };
    }

    public static object FriendlyEnd(Call call) => Battles.End(call, OpenBattle.Kind.Friendly, (battle, log) =>
    {
        bool isWon = Battles.IsDuelWon(log);
        // The company is looked up again at the end; without one the match ends with no entry.
        if (Companies.Of(call, call.Account.Id) is { } company)
        {
            company.Garden.Add(new(call.Now, call.Account.Nickname, battle.Rival, isWon));
            CompanyLine.Renew(call, company);
        }
        return new { };
    });
}
