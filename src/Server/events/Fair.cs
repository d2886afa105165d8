using System.Text.Json;
using System.Text.Json.Nodes;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>All that a player has done in the events. Each begins with nothing on its first day, and what is over counts no more.</summary>
sealed class Fair
{
    /// <summary>Today's.</summary>
    public EventRun[] Running { get; set; } = [];

    public EventWordCompletionInfo Words { get; set; } = new();
    public EventWordCompletionInfo BlueHour { get; set; } = new();
    public UpsideDownDay UpsideDown { get; set; } = new();
    public EventPresent DrumPresent { get; set; } = new();
    public Quilt Quilt { get; set; } = new();
    public Stall Stall { get; set; } = new();
    public Lamp Lamp { get; set; } = new();

    /// <summary>What of the treasure map has been dug up, and which tales have given their present.</summary>
    public HashSet<int> Dug { get; set; } = [];
    public HashSet<int> Told { get; set; } = [];

    /// <summary>What he has done in events that have ended, or that the clock has led away from. The one that was left last comes last.</summary>
    public List<LeftEvent> Left { get; set; } = [];

    const int MostLeft = 12;

    /// <summary>Until so many days before its end one may be saving for the sale.</summary>
    const int LastDays = 2;

    /// <summary>Where something can be taken, of the events whose state the game asks for only on their pages.</summary>
    public IEnumerable<int> Ripe(Day today) => Running.Where(run => run.Kind switch
    {
        EVENT_KIND.TRESURE_HUNT => Enumerable.Range(0, Milestones.Hunt.Count).Any(place => today.TreasurePoints >= Milestones.Hunt[place] && !Dug.Contains(place)),
        EVENT_KIND.BINGO => Quilt.Left(today) >= Milestones.Patches,
        EVENT_KIND.MONITORING_ROBOT => Lamp.Ripe > Lamp.Taken,
        EVENT_KIND.JOE_TRADE => today.Date.AddDays(LastDays) >= run.Ends
            && Enumerable.Range(0, Milestones.Wares.Count).Any(ware => Milestones.Left(ware, Stall.Points(), Stall.Bought[ware]) > 0),
        _ => false,
    }).Select(run => (int)run.Kind);

    public bool Runs(EVENT_KIND kind) => Array.Exists(Running, run => run.Kind == kind);

    /// <exception cref="Refusal">It is over.</exception>
    public void Check(EVENT_KIND kind)
    {
        if (!Runs(kind)) throw new Refusal(ErrorCode.Over);
    }

    public void EndDay(Day last) => Quilt.Gather(last);

    public void BeginDay(Account account, DateOnly date, World world)
    {
        var before = Running;
        Running = [.. world.Events.Running(DateOnly.FromDateTime(account.Begun), date)];
        foreach (var run in before.Except(Running)) Leave(run, account);
        var again = new HashSet<EVENT_KIND>(); // With all that he has done there on this very day.
        foreach (var run in Running.Except(before))
        {
            var left = Left.Find(one => (one.Kind, one.Begins) == (run.Kind, run.Begins));
            Begin(run, account, left);
            if (left != null && account.Today.IsAgain) again.Add(run.Kind);
        }
        if (!again.Contains(EVENT_KIND.WORD)) Words.BeginDay();
        if (!again.Contains(EVENT_KIND.JPN_WORD)) BlueHour.BeginDay();
        if (!again.Contains(EVENT_KIND.MONITORING_ROBOT)) Lamp.BeginDay();
        Quilt.BeginDay(account.Today);
    }

    /// <summary>What was left halfway is no battle here.</summary>
    public static void Count(Call call, Fought one)
    {
        var (account, fair) = (call.Account, call.Account.Fair);
        if (one.End == End.Left) return;
        fair.Count(EventBattles.OfDay((int)one.Kind), account.Records.DailyDefence);
        if (one is { IsWon: true, Kind: OpenBattle.Kind.World } && fair.Runs(EVENT_KIND.TRESURE_HUNT))
            account.Today.TreasurePoints += call.World.Events.scraps_a_tale;
    }

    /// <param name="rounds">Held on the bridge today.</param>
    internal void Count(EventBattle battle, int rounds = 0)
    {
        if (Runs(EVENT_KIND.WORD)) Words.Add(battle);
        if (Runs(EVENT_KIND.JPN_WORD)) BlueHour.Add(battle);
        if (Runs(EVENT_KIND.APRIL_FOOL)) UpsideDown.Battles.Add(battle, rounds);
        if (Runs(EVENT_KIND.JPN_DAZO_PRESENT)) DrumPresent.Add(battle, rounds);
    }

    /// <param name="left">What he has done there before.</param>
    void Begin(EventRun run, Account account, LeftEvent? left)
    {
        switch (run.Kind)
        {
            case EVENT_KIND.WORD: Words = Done(new EventWordCompletionInfo()); break;
            case EVENT_KIND.JPN_WORD: BlueHour = Done(new EventWordCompletionInfo()); break;
            case EVENT_KIND.APRIL_FOOL: UpsideDown = Done(new UpsideDownDay { Battles = new() { Kind = KnownBattle(run, account) } }); break;
            case EVENT_KIND.JPN_DAZO_PRESENT: DrumPresent = Done(new EventPresent { Kind = KnownBattle(run, account) }); break;
            case EVENT_KIND.BINGO: Quilt = Done(new Quilt()); break;
            case EVENT_KIND.JOE_TRADE: Stall = Done(new Stall()); break;
            case EVENT_KIND.MONITORING_ROBOT: Lamp = Done(new Lamp()); break;
            case EVENT_KIND.JPN_WORLD_CLEAR: Told = Done(new HashSet<int>()); break;
            case EVENT_KIND.TRESURE_HUNT: (Dug, account.Today.TreasurePoints) = Done(new Hunt([], 0)); break;
        }

        T Done<T>(T nothing) => left == null ? nothing : left.Done.Deserialize<T>()!;
    }

    void Leave(EventRun run, Account account)
    {
        object? done = run.Kind switch
        {
            EVENT_KIND.WORD => Words,
            EVENT_KIND.JPN_WORD => BlueHour,
            EVENT_KIND.APRIL_FOOL => UpsideDown,
            EVENT_KIND.JPN_DAZO_PRESENT => DrumPresent,
            EVENT_KIND.BINGO => Quilt,
            EVENT_KIND.JOE_TRADE => Stall,
            EVENT_KIND.MONITORING_ROBOT => Lamp,
            EVENT_KIND.JPN_WORLD_CLEAR => Told,
            EVENT_KIND.TRESURE_HUNT => new Hunt(Dug, account.Today.TreasurePoints),
            _ => null,
        };
        if (done == null) return;
        Left.RemoveAll(one => (one.Kind, one.Begins) == (run.Kind, run.Begins));
        Left = [.. Left.TakeLast(MostLeft - 1), new(run.Kind, run.Begins, JsonSerializer.SerializeToNode(done, done.GetType())!)];
    }

    /// <summary>One that the player knows. Never the bridge: what is counted there begins anew each day.</summary>
    static int KnownBattle(EventRun run, Account account)
    {
        var open = new List<EventBattle> { EventBattle.World };
        if (account.Records.TotalLeague > 0) open.Add(EventBattle.League);
        if (account.Records.TotalSummon > 0) open.Add(EventBattle.Summon);
        return (int)open[(int)((account.Id + run.Begins.DayNumber) % open.Count)];
    }

    public sealed record LeftEvent(EVENT_KIND Kind, DateOnly Begins, JsonNode Done);

    sealed record Hunt(HashSet<int> Dug, int Points);
}
