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
        foreach (var run in Running)
            if (!before.Contains(run)) Begin(run, account);
        Words.BeginDay();
        BlueHour.BeginDay();
        Lamp.BeginDay();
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

    void Begin(EventRun run, Account account)
    {
        switch (run.Kind)
        {
            case EVENT_KIND.WORD: Words = new(); break;
            case EVENT_KIND.JPN_WORD: BlueHour = new(); break;
            case EVENT_KIND.APRIL_FOOL: UpsideDown = new() { Battles = new() { Kind = KnownBattle(run, account) } }; break;
            case EVENT_KIND.JPN_DAZO_PRESENT: DrumPresent = new() { Kind = KnownBattle(run, account) }; break;
            case EVENT_KIND.BINGO: Quilt = new(); break;
            case EVENT_KIND.JOE_TRADE: Stall = new(); break;
            case EVENT_KIND.MONITORING_ROBOT: Lamp = new(); break;
            case EVENT_KIND.JPN_WORLD_CLEAR: Told = []; break;
            case EVENT_KIND.TRESURE_HUNT: (Dug, account.Today.TreasurePoints) = ([], 0); break;
        }
    }

    /// <summary>One that the player knows. Never the bridge: what is counted there begins anew each day.</summary>
    static int KnownBattle(EventRun run, Account account)
    {
        var open = new List<EventBattle> { EventBattle.World };
        if (account.Records.TotalLeague > 0) open.Add(EventBattle.League);
        if (account.Records.TotalSummon > 0) open.Add(EventBattle.Summon);
        return (int)open[(int)((account.Id + run.Begins.DayNumber) % open.Count)];
    }
}
