using System.Text.Json;
using System.Text.Json.Nodes;
using System.Text.Json.Serialization;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// The player's progress in all events. It is reset when an event begins and stops counting when the event ends.
/// </summary>
sealed class EventProgress
{
    /// <summary>Events that run today.</summary>
    public ScheduledEvent[] Running { get; set; } = [];

    public EventWordCompletionInfo Words { get; set; } = new();
    [JsonPropertyName("BlueHour")] public EventWordCompletionInfo JpnWords { get; set; } = new();
    [JsonPropertyName("UpsideDown")] public FoolsDayProgress FoolsDay { get; set; } = new();
    public EventPresent DrumPresent { get; set; } = new();
    [JsonPropertyName("Quilt")] public BingoProgress Bingo { get; set; } = new();
    [JsonPropertyName("Stall")] public JoeTradeProgress JoeTrade { get; set; } = new();
    [JsonPropertyName("Lamp")] public MonitoringRobotProgress MonitoringRobot { get; set; } = new();

    /// <summary>Indices of the treasure hunt's rewards that the player has taken.</summary>
    public HashSet<int> Dug { get; set; } = [];

    /// <summary>IDs of the stages whose reward the player has taken.</summary>
    [JsonPropertyName("Told")] public HashSet<int> RewardedStages { get; set; } = [];

    /// <summary>
    /// Progress in events that have ended, or that a wrong clock has interrupted. The most recent one is last.
    /// </summary>
    public List<SuspendedEvent> Left { get; set; } = [];

    const int MostPastEvents = 12; // Number of past events whose progress is kept.

    /// <summary>
    /// Number of days before the end of the trade event on which <see cref="GetEventsWithReward"/> starts to report
    /// it. Earlier, players may still be saving points.
    /// </summary>
    const int LastDays = 2;

    /// <summary>
    /// IDs of events in which a reward is waiting. Includes only events whose progress the game can't calculate itself.
    /// </summary>
    public IEnumerable<int> GetEventsWithReward(DailyProgress today) =>
        Running.Where(run => HasReward(run, today)).Select(run => (int)run.Kind);

    bool HasReward(ScheduledEvent run, DailyProgress today) => run.Kind switch
    {
        EVENT_KIND.TRESURE_HUNT => CanDig(today),
        EVENT_KIND.BINGO => Bingo.GetUnspentPoints(today) >= EventThresholds.BingoPointsPerCell,
        EVENT_KIND.MONITORING_ROBOT => MonitoringRobot.EarnedCount > MonitoringRobot.Taken,
        EVENT_KIND.JOE_TRADE => today.Date.AddDays(LastDays) >= run.Ends && CanTrade(),
        _ => false,
    };

    bool CanDig(DailyProgress today)
    {
        var points = EventThresholds.TreasureHuntPoints;
        return Enumerable.Range(0, points.Count)
            .Any(place => today.TreasurePoints >= points[place] && !Dug.Contains(place));
    }

    bool CanTrade() => Enumerable.Range(0, EventThresholds.JoeTradePoints.Count)
        .Any(ware => EventThresholds.Left(ware, JoeTrade.Points(), JoeTrade.Bought[ware]) > 0);

    public bool Runs(EVENT_KIND kind) => Array.Exists(Running, run => run.Kind == kind);

    /// <summary>Refuses the request if an event isn't running.</summary>
    /// <exception cref="RequestRefusedException">The event isn't running.</exception>
    public void Check(EVENT_KIND kind)
    {
        if (!Runs(kind)) throw new RequestRefusedException(ErrorCode.Over);
    }

    public void EndDay(DailyProgress last) => Bingo.AddPoints(last);

    public void BeginDay(Account account, DateOnly date, GameContent content)
    {
        var before = Running;
        Running = [.. content.Events.Running(DateOnly.FromDateTime(account.Begun), date)];
        foreach (var run in before.Except(Running)) Suspend(run, account);
        var again = new HashSet<EVENT_KIND>(); // Events whose progress of this very day was restored.
        foreach (var run in Running.Except(before))
        {
            var left = Left.Find(suspended => (suspended.Kind, suspended.Begins) == (run.Kind, run.Begins));
            Begin(run, account, left);
            if (left != null && account.Today.IsAgain) again.Add(run.Kind);
        }
        if (!again.Contains(EVENT_KIND.WORD)) Words.BeginDay();
        if (!again.Contains(EVENT_KIND.JPN_WORD)) JpnWords.BeginDay();
        if (!again.Contains(EVENT_KIND.MONITORING_ROBOT)) MonitoringRobot.BeginDay();
        Bingo.BeginDay(account.Today);
    }

    /// <summary>Counts a battle for the running events. Battles that the player has left don't count.</summary>
    public static void Count(RequestContext context, FinishedBattle battle)
    {
        var (account, eventProgress) = (context.Account, context.Account.Events);
        if (battle.End == End.Left) return;
        eventProgress.Count(EventBattleNumbers.OfDay((int)battle.Kind), account.Records.DailyDefence);
        if (battle is { IsWon: true, Kind: CurrentBattle.Kind.World } && eventProgress.Runs(EVENT_KIND.TRESURE_HUNT))
            account.Today.TreasurePoints += context.Content.Events.scraps_a_tale;
    }

    /// <summary>Counts a battle for all running events.</summary>
    /// <param name="rounds">Defence rounds won today.</param>
    internal void Count(EventBattleKind battle, int rounds = 0)
    {
        if (Runs(EVENT_KIND.WORD)) Words.Add(battle);
        if (Runs(EVENT_KIND.JPN_WORD)) JpnWords.Add(battle);
        if (Runs(EVENT_KIND.APRIL_FOOL)) FoolsDay.Battles.Add(battle, rounds);
        if (Runs(EVENT_KIND.JPN_DAZO_PRESENT)) DrumPresent.Add(battle, rounds);
    }

    /// <summary>Prepares the progress for an event that has begun.</summary>
    /// <param name="left">Earlier progress in the same run of the event; null if there is none.</param>
    void Begin(ScheduledEvent run, Account account, SuspendedEvent? left)
    {
        switch (run.Kind)
        {
            case EVENT_KIND.WORD: Words = Done(new EventWordCompletionInfo()); break;
            case EVENT_KIND.JPN_WORD: JpnWords = Done(new EventWordCompletionInfo()); break;
            case EVENT_KIND.APRIL_FOOL:
                FoolsDay = Done(new FoolsDayProgress { Battles = new() { Kind = KnownBattle(run, account) } });
                break;
            case EVENT_KIND.JPN_DAZO_PRESENT: DrumPresent = Done(new EventPresent { Kind = KnownBattle(run, account) });
                break;
            case EVENT_KIND.BINGO: Bingo = Done(new BingoProgress()); break;
            case EVENT_KIND.JOE_TRADE: JoeTrade = Done(new JoeTradeProgress()); break;
            case EVENT_KIND.MONITORING_ROBOT: MonitoringRobot = Done(new MonitoringRobotProgress()); break;
            case EVENT_KIND.JPN_WORLD_CLEAR: RewardedStages = Done(new HashSet<int>()); break;
            case EVENT_KIND.TRESURE_HUNT: (Dug, account.Today.TreasurePoints) = Done(new TreasureHuntProgress([], 0));
                break;
        }

        T Done<T>(T nothing) => left == null ? nothing : left.Done.Deserialize<T>()!;
    }

    /// <summary>Stores the progress in an event that has ended. <see cref="Begin"/> restores it.</summary>
    void Suspend(ScheduledEvent run, Account account)
    {
        if (ProgressIn(run.Kind, account) is not { } done) return;
        Left.RemoveAll(suspended => (suspended.Kind, suspended.Begins) == (run.Kind, run.Begins));
        Left = [.. Left.TakeLast(MostPastEvents - 1),
            new(run.Kind, run.Begins, JsonSerializer.SerializeToNode(done, done.GetType())!)];
    }

    /// <summary>The progress in an event; null for an event without any.</summary>
    object? ProgressIn(EVENT_KIND kind, Account account) => kind switch
    {
        EVENT_KIND.WORD => Words,
        EVENT_KIND.JPN_WORD => JpnWords,
        EVENT_KIND.APRIL_FOOL => FoolsDay,
        EVENT_KIND.JPN_DAZO_PRESENT => DrumPresent,
        EVENT_KIND.BINGO => Bingo,
        EVENT_KIND.JOE_TRADE => JoeTrade,
        EVENT_KIND.MONITORING_ROBOT => MonitoringRobot,
        EVENT_KIND.JPN_WORLD_CLEAR => RewardedStages,
        EVENT_KIND.TRESURE_HUNT => new TreasureHuntProgress(Dug, account.Today.TreasurePoints),
        _ => null,
    };

    /// <summary>
    /// Chooses the kind of battle that an event counts, from those that the player has fought before. Defence is
    /// excluded, because its rounds are limited by day.
    /// </summary>
    static int KnownBattle(ScheduledEvent run, Account account)
    {
        var open = new List<EventBattleKind> { EventBattleKind.World };
        if (account.Records.TotalLeague > 0) open.Add(EventBattleKind.League);
        if (account.Records.TotalSummon > 0) open.Add(EventBattleKind.Summon);
        return (int)open[(int)((account.Id + run.Begins.DayNumber) % open.Count)];
    }

    public sealed record SuspendedEvent(EVENT_KIND Kind, DateOnly Begins, JsonNode Done);

    sealed record TreasureHuntProgress(HashSet<int> Dug, int Points);
}
