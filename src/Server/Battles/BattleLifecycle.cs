using System.Security.Cryptography;
using System.Text;
using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Starts and ends battles of any kind. The game plays the battle, and the server checks its log.</summary>
static class BattleLifecycle
{
    /// <summary>Maximum difference between the clocks of game and server that is tolerated, in seconds.</summary>
    const int ClockTolerance = 10;

    /// <summary>
    /// Methods that count finished battles, for missions and records for example. They are called in this order.
    /// </summary>
    static readonly Action<RequestContext, FinishedBattle>[] counters = [RecordCounter.Count, LeagueSeason.Count,
        WorldMissionCounters.Count,
        WeeklyRewardRankings.Count, EventProgress.Count, ClanMissionProgress.Count, LineupStatistics.Count];

    /// <summary>Starts a battle. One that is still running is given up.</summary>
    /// <param name="lineup">Which lineup fights, see <see cref="LineupKind"/>.</param>
    /// <param name="battle">Its mode, and what is fought. This method adds seed, time and lineups.</param>
    /// <param name="foes">The heroes of the other player; null without another player.</param>
    /// <exception cref="RequestRefusedException">The lineup is empty, or one of its heroes is on an
    /// exploration.</exception>
    public static CurrentBattle Begin(RequestContext context, int lineup, CurrentBattle battle,
        IEnumerable<HeroInfo>? foes = null)
    {
        GiveUpDuel(context);
        var five = context.Account.GetLineup(lineup).ToList();
        if (five.Count == 0) throw new RequestRefusedException(ErrorCode.Missing);
        if (five.Exists(hero => context.Account.Work.exploration_hero.Contains(hero.id)))
            throw new RequestRefusedException(ErrorCode.HeroAway);
        battle.Seed = context.Dice.GetHexString(16, lowercase: true);
        battle.Begun = context.Now;
        battle.Stamp = context.Time.GetTimestamp();
        battle.Team = BattleLog.TeamOf(five);
        battle.Foes = BattleLog.TeamOf(foes ?? []);
        context.Account.Battle = battle;
        return battle;
    }

    /// <summary>
    /// Ends the open battle with the log that the game has sent. If the game sends the same log again, it gets the same
    /// reply, and nothing changes.
    /// </summary>
    /// <param name="settle">
    /// Throws if the log is impossible. Otherwise it applies the result and returns what the reply contains beside
    /// totals and records.
    /// </param>
    public static JsonObject End(RequestContext context, CurrentBattle.Kind mode,
        Func<CurrentBattle, BattleLog, object> settle)
    {
        string result = context.Text("result", int.MaxValue),
            mark = Convert.ToHexString(SHA256.HashData(Encoding.UTF8.GetBytes(result)));
        if (context.Account.Battle is not { } battle || battle.Mode != mode)
            throw new RequestRefusedException(ErrorCode.BattleOver);
        if (battle.Log == mark) return battle.Reply!;

        context.Session.CheckPacket(context.Parameters<Packet>().value);
        if (battle is { Log: not null, HasMoreRounds: false }) throw new RequestRefusedException(ErrorCode.BattleOver);
        var log = context.Log ?? throw new RequestRefusedException(ErrorCode.Unclear);
        // The log is longer than the time since the battle began.
        if (log.Seconds > GetTimeSinceStart(context, battle).TotalSeconds + ClockTolerance)
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (log.Team != battle.Team || log.Foes != battle.Foes)
            throw new RequestRefusedException(ErrorCode.BattleOver);
        var before = ClanBattleNews.Of(context.Account);
        // The whole reply, so that it can be sent again if it gets lost.
        battle.Reply = context.WithAccountChanges(context.WithTotals(settle(battle, log))).AsObject();
        battle.Reply["user_exp"] = context.Account.Exp;
        battle.Reply.Remove("record_info");
        // In this reply the records are members of their own.
        foreach (var (name, value) in JsonSerializer.SerializeToNode(context.Account.Records)!.AsObject())
            battle.Reply[name] = value!.DeepClone();
        battle.Log = mark;
        ClanBattleNews.Announce(context, before, battle.Reply);
        return battle.Reply;
    }

    /// <summary>Passes a finished battle to everything that counts battles.</summary>
    /// <exception cref="RequestRefusedException">The result is impossible, see
    /// <see cref="FinishedBattle.Impossibility"/>.</exception>
    public static void Publish(RequestContext context, FinishedBattle finishedBattle)
    {
        // In a conquest the game doesn't report the start of a fight.
        bool isOpened = finishedBattle.Kind != CurrentBattle.Kind.Conquest;
        if (finishedBattle.Impossibility is { } why) throw LogImpossibleResult(context, finishedBattle.Kind, why);
        if (isOpened
            && finishedBattle.HasShortestTime
            && GetTimeSinceStart(context, context.Account.Battle!).TotalSeconds is var passed
            && passed < finishedBattle.ShortestSince)
        {
            throw LogImpossibleResult(context, finishedBattle.Kind,
                $"it ended {passed:0} s after its beginning, in place of {finishedBattle.ShortestSince}");
        }
        foreach (var count in counters) count(context, finishedBattle);
    }

    /// <summary>
    /// Logs that a player has sent a result that isn't possible, and returns the exception that refuses it. Such a
    /// result pays nothing.
    /// </summary>
    public static RequestRefusedException LogImpossibleResult(RequestContext context, CurrentBattle.Kind kind,
        string why)
    {
        context.ServerLog.Write(context.Account.Nickname, $"sent an impossible result ({kind}): {why}");
        return new(ErrorCode.Unclear);
    }

    /// <summary>
    /// Counts an open League or Tombstone battle as lost, because the player has started another battle or signed in
    /// again. Leaving a battle of another mode has no effect.
    /// </summary>
    public static void GiveUpDuel(RequestContext context)
    {
        // During the tutorial the game leads the player back into the battle.
        if (context.Account is not { DueStep: 0,
            Battle: { Log: null, Mode: CurrentBattle.Kind.League or CurrentBattle.Kind.Tombstone } battle })
        {
            return;
        }
        battle.Log = CurrentBattle.WasLeft;
        Publish(context, FinishedBattle.Left(battle));
    }

    /// <summary>
    /// Time since the start of the battle. Uses the larger of two values, because the system clock may have been set
    /// back and the monotonic clock restarts with the machine.
    /// </summary>
    static TimeSpan GetTimeSinceStart(RequestContext context, CurrentBattle battle)
    {
        TimeSpan shown = context.Now - battle.Begun, passed = context.Time.GetElapsedTime(battle.Stamp);
        return passed > shown ? passed : shown;
    }

    /// <summary>
    /// Whether the player has defeated the other lineup. Throws if the log reports a victory although an enemy hero is
    /// still alive.
    /// </summary>
    public static bool IsDuelWon(BattleLog log) => log.EndRecord switch
    {
        ["0"] => false,
        ["1"] when log.HasBeatenFoes => true,
        _ => throw new RequestRefusedException(ErrorCode.Unclear),
    };

    sealed record Packet(int value);
}
