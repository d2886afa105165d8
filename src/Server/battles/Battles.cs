using System.Security.Cryptography;
using System.Text;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How a battle of any kind begins and ends. The game fights it; here it is judged by its log.</summary>
static class Battles
{
    /// <summary>The clocks of both sides need not run alike. In seconds.</summary>
    const int Leeway = 10;

    /// <param name="lineup">With whom it is fought, by kind.</param>
    /// <param name="foes">Another player's heroes.</param>
    /// <exception cref="Refusal">Nobody would march, or somebody who is away.</exception>
    public static OpenBattle Begin(Call call, OpenBattle.Kind mode, int lineup, int place, int step, IEnumerable<HeroInfo>? foes = null)
    {
        var five = call.Account.Lineup(lineup).ToList();
        if (five.Count == 0) throw new Refusal(ErrorCode.Missing);
        if (five.Exists(hero => call.Account.Work.exploration_hero.Contains(hero.id))) throw new Refusal(ErrorCode.HeroAway);
        return call.Account.Battle = new()
        {
            Mode = mode,
            Place = place,
            Step = step,
            Seed = call.Dice.GetHexString(16, lowercase: true),
            Begun = call.Now,
            Team = BattleLog.TeamOf(five),
            Foes = BattleLog.TeamOf(foes ?? []),
        };
    }

    /// <summary>Finds what is open, and that the log tells of it. The same log brings the same reply, however often it comes.</summary>
    /// <param name="settle">Refuses what cannot have happened, counts the rest, and says what the game is told.</param>
    public static JsonObject End(Call call, OpenBattle.Kind mode, Func<OpenBattle, BattleLog, JsonObject> settle)
    {
        string result = call.Text("result", int.MaxValue), mark = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(result)));
        if (call.Account.Battle is not { } battle || battle.Mode != mode) throw new Refusal(ErrorCode.Unclear);
        if (battle.Log == mark) return battle.Reply!;

        call.Session.CheckPacket(call.Parameters<Packet>().value);
        var log = call.Log ?? throw new Refusal(ErrorCode.Unclear);
        if (log.Seconds > (call.Now - battle.Begun).TotalSeconds + Leeway) throw new Refusal(ErrorCode.Unclear); // Nobody has fought so long.
        if (battle is { Log: not null, GoesOn: false } || log.Team != battle.Team || log.Foes != battle.Foes) throw new Refusal(ErrorCode.Unclear);
        var before = Feats.Of(call.Account);
        battle.Reply = settle(battle, log);
        battle.Log = mark;
        if (log.Ending is ["1", ..] || mode == OpenBattle.Kind.World && log.IsWon) Contests.AddGuests(call, log.Heroes);
        call.Account.Fair.Count(EventBattles.OfLineup((int)mode + 1), call.Account.Records.d_d);
        Companies.Of(call, call.Account.Id)?.Errand.Help(call, mode);
        Feats.Tell(call, before, battle.Reply);
        return battle.Reply;
    }

    /// <summary>Whoever says that he has beaten another lineup has beaten each of them.</summary>
    public static bool IsDuelWon(BattleLog log) => log.Ending switch
    {
        ["0"] => false,
        ["1"] when log.HasBeatenFoes => true,
        _ => throw new Refusal(ErrorCode.Unclear),
    };

    sealed record Packet(int value);
}
