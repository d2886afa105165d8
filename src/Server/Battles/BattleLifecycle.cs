using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Starts and ends battles of any kind. The game runs the battle and sends a log of all battle commands, which the
/// server checks.
/// </summary>
static class BattleLifecycle
{
    /// <summary>Maximum difference between the clocks of game and server that is tolerated, in seconds.</summary>
    const int ClockTolerance = 10;

    /// <summary>
    /// Number of battles a day that are taken back because the player hasn't seen them. The server can't check whether
    /// a reply was lost. Without a limit, a changed game could leave every battle that it is about to lose.
    /// </summary>
    const int MostUnseenBattles = 3;

    /// <summary>
    /// Methods that count finished battles, for missions and records for example. They are called in this order.
    /// </summary>
    static readonly Action<RequestContext, FinishedBattle>[] counters =
    [
        RecordCounter.Count, LeagueSeason.Count, WorldMissionCounters.Count, WeeklyRewardRankings.Count,
        EventProgress.Count, ClanMissionProgress.Count, LineupStatistics.Count,
    ];

    /// <summary>Starts a battle. One that is still running is given up.</summary>
    /// <param name="lineup">Which lineup fights, see <see cref="LineupKind"/>.</param>
    /// <param name="battle">Its mode, and what is fought. This method adds seed, time and lineups.</param>
    /// <param name="foes">The heroes of the other player; null without another player.</param>
    /// <exception cref="RequestRefusedException">The lineup is empty, or one of its heroes is on an
    /// exploration.</exception>
    public static CurrentBattle Begin(RequestContext context, int lineup, CurrentBattle battle,
        IEnumerable<HeroInfo>? foes = null)
    {
        Leave(context);
        var heroes = context.Account.GetLineup(lineup).ToList();
        if (heroes.Count == 0) throw new RequestRefusedException(ErrorCode.Missing);
        if (heroes.Exists(hero => context.Account.Work.exploration_hero.Contains(hero.id)))
            throw new RequestRefusedException(ErrorCode.HeroAway);
        battle.StartRequest = context.Order == "" ? "" : BattleStartId.Of(context.Session.Key, context.Order);
        battle.Seed = context.Dice.GetHexString(16, lowercase: true);
        battle.Begun = context.Now;
        battle.Stamp = context.Time.GetTimestamp();
        battle.Team = BattleLog.TeamOf(heroes);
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
        string hash = TextHash.Compute(context.Text("result", int.MaxValue));
        if (context.Account.Battle is not { } battle || battle.Mode != mode)
            throw new RequestRefusedException(ErrorCode.BattleOver);
        if (battle.Log == hash)
        {
            var known = battle.Reply ?? throw new RequestRefusedException(ErrorCode.BattleOver);
            return AddChanges(context, known); // The account may have changed since.
        }

        context.Session.CheckPacket(context.Parameters<Packet>().value);
        if (battle is { Log: not null, HasMoreRounds: false }) throw new RequestRefusedException(ErrorCode.BattleOver);
        var log = context.Log ?? throw new RequestRefusedException(ErrorCode.Unclear);
        // The log is longer than the time since the battle began.
        if (log.Seconds > GetSecondsSince(context, battle.Begun, battle.Stamp) + ClockTolerance)
            throw new RequestRefusedException(ErrorCode.Unclear);
        if (log.Team != battle.Team || log.Foes != battle.Foes)
            throw new RequestRefusedException(ErrorCode.BattleOver);
        var before = ClanBattleNews.Of(context.Account);
        var reply = AddChanges(context, settle(battle, log));
        (battle.Log, battle.Reply) = (hash, reply);
        ClanBattleNews.Announce(context, before, reply);
        return reply;
    }

    /// <summary>
    /// Called at the login, by which the game gets the account with all rewards. It must not add them again if it
    /// repeats the log.
    /// </summary>
    public static void ForgetReply(Account account) => account.Battle?.Reply = null;

    /// <summary>Adds everything that the battle has changed to its reply, so that it can be sent again.</summary>
    static JsonObject AddChanges(RequestContext context, object result)
    {
        var reply = context.WithAccountChanges(context.WithTotals(result)).AsObject();
        reply["user_exp"] = context.Account.Exp;
        // In this reply the records are members of their own.
        reply.Remove("record_info");
        foreach (var (name, value) in JsonSerializer.SerializeToNode(context.Account.Records)!.AsObject())
            reply[name] = value!.DeepClone();
        return reply;
    }

    /// <summary>Checks a finished battle, and passes it to everything that counts battles.</summary>
    /// <exception cref="RequestRefusedException">See <see cref="Check"/>.</exception>
    public static void Publish(RequestContext context, FinishedBattle battle)
    {
        Check(context, battle);
        Count(context, battle);
    }

    /// <summary>Refuses a result that no battle can have, and logs it.</summary>
    /// <exception cref="RequestRefusedException">The result is impossible, see
    /// <see cref="FinishedBattle.FindImpossibility"/>.</exception>
    public static void Check(RequestContext context, FinishedBattle battle)
    {
        // In a conquest the game doesn't report the start of a fight.
        double sinceStart = battle.Kind == CurrentBattle.Kind.Conquest
            ? double.PositiveInfinity
            : GetSecondsSince(context, battle.Battle.Begun, battle.Battle.Stamp);
        if (battle.FindImpossibility(sinceStart) is { } why) throw LogImpossibleResult(context, battle.Kind, why);
    }

    static void Count(RequestContext context, FinishedBattle battle)
    {
        foreach (var count in counters) count(context, battle);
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
    /// Logs that a player has fought other enemies than those of this server, and returns the exception that refuses
    /// the result. So it is if game and server have different versions, and the enemies have changed between them.
    /// </summary>
    public static RequestRefusedException LogOtherEnemies(RequestContext context, CurrentBattle.Kind kind)
    {
        context.ServerLog.Write(context.Account.Nickname,
            $"fought other enemies than those of this server ({kind}): his game has another version");
        return new(ErrorCode.OtherVersion);
    }

    /// <summary>
    /// Leaves the open battle, because the player has signed in again or opened the page of its mode. Does nothing if
    /// <see cref="RequestContext.HasUnsentResult"/> is true.
    /// </summary>
    public static void GiveUpDuel(RequestContext context)
    {
        if (!context.HasUnsentResult) Leave(context);
    }

    /// <summary>
    /// Takes back an open battle that the player hasn't seen, because he has closed the game before the reply that
    /// should start it came. It doesn't count, and the player gets its price back. Battles without a price stay open.
    /// </summary>
    public static void TakeBackUnseen(RequestContext context)
    {
        if (context.Account is not { DueStep: 0, Battle: { Log: null, StartRequest: not "" } battle } account
            || !context.UnseenStarts.Contains(battle.StartRequest) || account.Today.UnseenBattles >= MostUnseenBattles)
        {
            return;
        }
        var records = account.Records;
        switch (battle.Mode)
        {
            case CurrentBattle.Kind.League: account.League.Tries = OneLess(account.League.Tries); break;
            case CurrentBattle.Kind.Tombstone:
                account.Tombstone.TombstoneTry = OneLess(account.Tombstone.TombstoneTry);
                break;
            case CurrentBattle.Kind.Defence: records.DailyDefencePlay = OneLess(records.DailyDefencePlay); break;
            case CurrentBattle.Kind.Summon: records.SummonTry = OneLess(records.SummonTry); break;
            default: return;
        }
        account.Today.UnseenBattles++;
        account.Refund(battle.Stake);
        account.Battle = null;

        // A new day may have begun since, with no tries.
        static int OneLess(int tries) => Math.Max(0, tries - 1);
    }

    /// <summary>
    /// Counts an open League or Tombstone battle as lost. Leaving a battle of another mode has no effect.
    /// </summary>
    public static void Leave(RequestContext context)
    {
        if (context.Account.Battle is not
            { Log: null, Mode: CurrentBattle.Kind.League or CurrentBattle.Kind.Tombstone } battle)
        {
            return;
        }
        if (battle.Mode == CurrentBattle.Kind.League && TutorialRequests.IsFirstMatchDue(context)) return;
        battle.Log = CurrentBattle.WasLeft;
        double seconds = Math.Min(GetSecondsSince(context, battle.Begun, battle.Stamp), BattleLimits.LongestSeconds);
        Count(context, FinishedBattle.Left(battle) with { Seconds = (int)seconds });
    }

    /// <summary>
    /// Seconds since the start of a battle or a conquest. Uses the larger of two values, because the system clock may
    /// have been set back, and the monotonic clock stands still while the machine sleeps. Infinite if the monotonic
    /// clock shows that the machine has restarted since: nobody can then tell whether the system clock was set back.
    /// </summary>
    /// <param name="begun">Start by the system clock.</param>
    /// <param name="stamp">Start by the monotonic clock.</param>
    public static double GetSecondsSince(RequestContext context, DateTime begun, long stamp)
    {
        double passed = context.Time.GetElapsedTime(stamp).TotalSeconds;
        return passed < 0 ? double.PositiveInfinity : Math.Max(passed, (context.Now - begun).TotalSeconds);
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
