using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>How a battle of any kind begins and ends. The game fights it; here it is judged by its log.</summary>
static class BattleLifecycle
{
    /// <summary>The clocks of both sides need not run alike. In seconds.</summary>
    const int Leeway = 10;

    /// <summary>Whoever counts battles hears of each, in this order.</summary>
    static readonly Action<RequestContext, FinishedBattle>[] counters = [RecordCounter.Count, LeagueSeason.Count, WorldMissionCounters.Count,
        WeeklyRewardRankings.Count, EventProgress.Count, ClanMissionProgress.Count, LineupStatistics.Count];

    /// <param name="lineup">With whom it is fought, by kind.</param>
    /// <param name="rival">Another player, and his heroes.</param>
    /// <exception cref="RequestRefusedException">Nobody would march, or somebody who is away.</exception>
    public static CurrentBattle Begin(RequestContext context, CurrentBattle.Kind mode, int lineup, int place, int step, string rival = "",
        IEnumerable<HeroInfo>? foes = null)
    {
        Leave(context);
        var five = context.Account.Lineup(lineup).ToList();
        if (five.Count == 0) throw new RequestRefusedException(ErrorCode.Missing);
        if (five.Exists(hero => context.Account.Work.exploration_hero.Contains(hero.id))) throw new RequestRefusedException(ErrorCode.HeroAway);
        return context.Account.Battle = new()
        {
            Mode = mode,
            Place = place,
            Step = step,
            Rival = rival,
            Seed = context.Dice.GetHexString(16, lowercase: true),
            Begun = context.Now,
            Stamp = context.Time.GetTimestamp(),
            Team = BattleLog.TeamOf(five),
            Foes = BattleLog.TeamOf(foes ?? []),
        };
    }

    /// <summary>Finds what is open, and that the log tells of it. The same log brings the same reply, however often it comes.</summary>
    /// <param name="settle">Refuses what cannot have happened, tells of the rest, and says what the game hears beside the player's records.</param>
    public static JsonObject End(RequestContext context, CurrentBattle.Kind mode, Func<CurrentBattle, BattleLog, object> settle)
    {
        string result = context.Text("result", int.MaxValue), mark = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(result)));
        if (context.Account.Battle is not { } battle || battle.Mode != mode) throw new RequestRefusedException(ErrorCode.BattleOver);
        if (battle.Log == mark) return battle.Reply!;

        context.Session.CheckPacket(context.Parameters<Packet>().value);
        var log = context.Log ?? throw new RequestRefusedException(ErrorCode.Unclear);
        if (log.Seconds > Passed(context, battle).TotalSeconds + Leeway) throw new RequestRefusedException(ErrorCode.Unclear); // Nobody has fought so long.
        if (battle is { Log: not null, HasMoreRounds: false } || log.Team != battle.Team || log.Foes != battle.Foes)
            throw new RequestRefusedException(ErrorCode.BattleOver);
        var before = ClanBattleNews.Of(context.Account);
        battle.Reply = context.WithAccountChanges(context.WithTotals(settle(battle, log))).AsObject(); // All of it: should it get lost, it is told again.
        battle.Reply["user_exp"] = context.Account.Exp;
        battle.Reply.Remove("record_info");
        // Here they lie open.
        foreach (var (name, value) in JsonSerializer.SerializeToNode(context.Account.Records)!.AsObject()) battle.Reply[name] = value!.DeepClone();
        battle.Log = mark;
        ClanBattleNews.Tell(context, before, battle.Reply);
        return battle.Reply;
    }

    /// <summary>A battle is over: everybody who counts any hears what it was.</summary>
    /// <exception cref="RequestRefusedException">Nobody can have fought it.</exception>
    public static void Publish(RequestContext context, FinishedBattle finishedBattle)
    {
        bool isOpened = finishedBattle.Kind != CurrentBattle.Kind.Conquest; // On a way together nobody tells when a fight begins.
        if (finishedBattle.Impossibility is { } why) throw Impossible(context, finishedBattle.Kind, why);
        if (isOpened
            && finishedBattle.TakesTime
            && Passed(context, context.Account.Battle!).TotalSeconds is var passed
            && passed < finishedBattle.ShortestSince)
            throw Impossible(context, finishedBattle.Kind, $"it ended {passed:0} s after its beginning, in place of {finishedBattle.ShortestSince}");
        foreach (var count in counters) count(context, finishedBattle);
    }

    /// <summary>Refuses a result that no battle can have had. It pays nothing, and the log names the player.</summary>
    public static RequestRefusedException Impossible(RequestContext context, CurrentBattle.Kind kind, string why) =>
        new(ErrorCode.Unclear) { LogLine = $"{context.Account.Nickname} sent an impossible result ({kind}): {why}" };

    /// <summary>The player does something else, or comes in anew: a battle against others that is still open was left, which is a defeat.
    /// However long he pauses, he has not gone. Elsewhere nobody minds.</summary>
    public static void Leave(RequestContext context)
    {
        // On his first day somebody leads him back.
        if (context.Account is not { DueStep: 0, Battle: { Log: null, Mode: CurrentBattle.Kind.League or CurrentBattle.Kind.Tombstone } battle }) return;
        battle.Log = CurrentBattle.WasLeft;
        Publish(context, FinishedBattle.Left(battle));
    }

    /// <summary>Since it began, also when the clock was set back meanwhile. After a restart of the machine only the clock knows.</summary>
    static TimeSpan Passed(RequestContext context, CurrentBattle battle)
    {
        TimeSpan shown = context.Now - battle.Begun, passed = context.Time.GetElapsedTime(battle.Stamp);
        return passed > shown ? passed : shown;
    }

    /// <summary>Whoever says that he has beaten another lineup has beaten each of them.</summary>
    public static bool IsDuelWon(BattleLog log) => log.ChainAttack switch
    {
        ["0"] => false,
        ["1"] when log.HasBeatenFoes => true,
        _ => throw new RequestRefusedException(ErrorCode.Unclear),
    };

    sealed record Packet(int value);
}
