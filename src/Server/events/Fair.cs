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
            if (!before.Contains(run)) Begin(run, account, world);
        Words.BeginDay();
        BlueHour.BeginDay();
        Lamp.BeginDay();
        Quilt.BeginDay(account.Today);
    }

    /// <summary>A battle of the account is over and counts.</summary>
    public void Count(EventBattle battle)
    {
        if (Runs(EVENT_KIND.WORD)) Words.Add(battle);
        if (Runs(EVENT_KIND.JPN_WORD)) BlueHour.Add(battle);
        if (Runs(EVENT_KIND.APRIL_FOOL)) UpsideDown.Battles.Add(battle);
        if (Runs(EVENT_KIND.JPN_DAZO_PRESENT)) DrumPresent.Add(battle);
    }

    void Begin(EventRun run, Account account, World world)
    {
        switch (run.Kind)
        {
            case EVENT_KIND.WORD: Words = new(); break;
            case EVENT_KIND.JPN_WORD: BlueHour = new(); break;
            case EVENT_KIND.APRIL_FOOL: UpsideDown = new() { Battles = new() { l = OpenBattle(run, account, world) } }; break;
            case EVENT_KIND.JPN_DAZO_PRESENT: DrumPresent = new() { l = OpenBattle(run, account, world) }; break;
            case EVENT_KIND.BINGO: Quilt = new(); break;
            case EVENT_KIND.JOE_TRADE: Stall = new(); break;
            case EVENT_KIND.MONITORING_ROBOT: Lamp = new(); break;
            case EVENT_KIND.JPN_WORLD_CLEAR: Told = []; break;
            case EVENT_KIND.TRESURE_HUNT: (Dug, account.Today.TreasurePoints) = ([], 0); break;
        }
    }

    /// <summary>One that the player can fight. Never the bridge: what is counted there begins anew each day.</summary>
    static int OpenBattle(EventRun run, Account account, World world)
    {
        const int Matches = 1, Colossals = 5; // The tales that open them.
        var open = new List<EventBattle> { EventBattle.World };
        if (IsTold(Matches)) open.Add(EventBattle.League);
        if (IsTold(Colossals)) open.Add(EventBattle.Summon);
        return (int)open[(int)((account.Id + run.Begins.DayNumber) % open.Count)];

        bool IsTold(int tale) => account.Stages.Exists(stage => stage.id == tale && world.Stages[tale].IsTold(stage.stage_now));
    }
}
