using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How a battle of any kind begins and ends. The game fights it; here it is judged by its log.</summary>
static class Battles
{
    /// <summary>The clocks of both sides need not run alike. In seconds.</summary>
    const int Leeway = 10;

    /// <summary>Whoever counts battles hears of each, in this order.</summary>
    static readonly Action<Call, Fought>[] counters = [Tallies.Count, GreenSeason.Count, Weekly.Count, Contests.Count, Fair.Count, Errand.Count, Ledger.Count];

    /// <param name="lineup">With whom it is fought, by kind.</param>
    /// <param name="rival">Another player, and his heroes.</param>
    /// <exception cref="Refusal">Nobody would march, or somebody who is away.</exception>
    public static OpenBattle Begin(Call call, OpenBattle.Kind mode, int lineup, int place, int step, string rival = "", IEnumerable<HeroInfo>? foes = null)
    {
        Leave(call);
        var five = call.Account.Lineup(lineup).ToList();
        if (five.Count == 0) throw new Refusal(ErrorCode.Missing);
        if (five.Exists(hero => call.Account.Work.exploration_hero.Contains(hero.id))) throw new Refusal(ErrorCode.HeroAway);
        return call.Account.Battle = new()
        {
            Mode = mode,
            Place = place,
            Step = step,
            Rival = rival,
            Seed = call.Dice.GetHexString(16, lowercase: true),
            Begun = call.Now,
            Stamp = call.Time.GetTimestamp(),
            Team = BattleLog.TeamOf(five),
            Foes = BattleLog.TeamOf(foes ?? []),
        };
    }

    /// <summary>Finds what is open, and that the log tells of it. The same log brings the same reply, however often it comes.</summary>
    /// <param name="settle">Refuses what cannot have happened, tells of the rest, and says what the game hears beside the player's records.</param>
    public static JsonObject End(Call call, OpenBattle.Kind mode, Func<OpenBattle, BattleLog, object> settle)
    {
        string result = call.Text("result", int.MaxValue), mark = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(result)));
        if (call.Account.Battle is not { } battle || battle.Mode != mode) throw new Refusal(ErrorCode.BattleOver);
        if (battle.Log == mark) return battle.Reply!;

        call.Session.CheckPacket(call.Parameters<Packet>().value);
        var log = call.Log ?? throw new Refusal(ErrorCode.Unclear);
        if (log.Seconds > Passed(call, battle).TotalSeconds + Leeway) throw new Refusal(ErrorCode.Unclear); // Nobody has fought so long.
        if (battle is { Log: not null, GoesOn: false } || log.Team != battle.Team || log.Foes != battle.Foes) throw new Refusal(ErrorCode.BattleOver);
        var before = Feats.Of(call.Account);
        battle.Reply = call.WithTidings(call.WithTotals(settle(battle, log))).AsObject(); // All of it: should it get lost, it is told again.
        battle.Reply["user_exp"] = call.Account.Exp;
        battle.Reply.Remove("record_info");
        // Here they lie open.
        foreach (var (name, value) in JsonSerializer.SerializeToNode(call.Account.Records)!.AsObject()) battle.Reply[name] = value!.DeepClone();
        battle.Log = mark;
        Feats.Tell(call, before, battle.Reply);
        return battle.Reply;
    }

    /// <summary>A battle is over: everybody who counts any hears what it was.</summary>
    /// <exception cref="Refusal">Nobody can have fought it.</exception>
    public static void Tell(Call call, Fought fought)
    {
        bool isOpened = fought.Kind != OpenBattle.Kind.March; // On a way together nobody tells when a fight begins.
        if (!fought.IsPossible || isOpened && fought.IsWon && Passed(call, call.Account.Battle!).TotalSeconds < fought.ShortestSince)
            throw new Refusal(ErrorCode.Unclear);
        foreach (var count in counters) count(call, fought);
    }

    /// <summary>The player does something else, or comes in anew: a battle against others that is still open was left, which is a defeat.
    /// However long he pauses, he has not gone. Elsewhere nobody minds.</summary>
    public static void Leave(Call call)
    {
        // On his first day somebody leads him back.
        if (call.Account is not { DueStep: 0, Battle: { Log: null, Mode: OpenBattle.Kind.League or OpenBattle.Kind.Tombstone } battle }) return;
        battle.Log = OpenBattle.WasLeft;
        Tell(call, Fought.Left(battle));
    }

    /// <summary>Since it began, also when the clock was set back meanwhile. After a restart of the machine only the clock knows.</summary>
    static TimeSpan Passed(Call call, OpenBattle battle)
    {
        TimeSpan shown = call.Now - battle.Begun, passed = call.Time.GetElapsedTime(battle.Stamp);
        return passed > shown ? passed : shown;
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
