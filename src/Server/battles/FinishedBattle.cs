namespace Fablemarch.Server;

/// <summary>
/// What a battle was, read from its log once. Whoever counts battles is told of each by <see cref="BattleLifecycle.Publish"/>, and asks nobody else.
/// </summary>
/// <param name="Place">See <see cref="CurrentBattle.Place"/>, and <see cref="CurrentBattle.Step"/> for the next.</param>
sealed record FinishedBattle(CurrentBattle.Kind Kind, int Place, int Step, End End)
{
    /// <summary>Another player's five; nobody's in most.</summary>
    public string Rival { get; init; } = "";

    public int[] Heroes { get; init; } = [];

    /// <summary>The units of all enemies who fell.</summary>
    public int[] Beaten { get; init; } = [];

    public int Kills { get; init; }
    public int Deaths { get; init; }

    /// <summary>Broken open on the way.</summary>
    public int Parcels { get; init; }

    public int Seconds { get; init; }

    /// <summary>A further round of a run is no battle of its own.</summary>
    public bool IsFirst { get; init; } = true;

    /// <summary>How often the tale had been told before.</summary>
    public int Level { get; init; }

    /// <summary>Taken off a colossal.</summary>
    public int Parts { get; init; }

    /// <summary>What it is worth where battles are compared.</summary>
    public int Points { get; init; }

    public bool IsWon => End == End.Won;

    /// <summary>Held on the bridge.</summary>
    public int Rounds => IsWon && Kind == CurrentBattle.Kind.Defence ? 1 : 0;

    /// <summary>Heroes who were left.</summary>
    public int Survivors { get; init; }

    /// <summary>What the heroes have dealt and taken.</summary>
    public long Damage { get; init; }

    /// <summary>Hit points of all enemies together, where damage counts for points; elsewhere 0.</summary>
    public double EnemyHealth { get; init; }

    /// <summary>The fewest seconds that it can have taken. The strongest five take twice as many to win against the weakest.</summary>
    public int Shortest { get; init; } = Kind switch
    {
        CurrentBattle.Kind.World => 12,
        CurrentBattle.Kind.Defence => BattleLimits.ShortestRound(Step),
        CurrentBattle.Kind.Summon => 0, // It may have been all but calmed before.
        _ => 5,
    };

    /// <summary>The fewest seconds since its beginning: a run has more than one round.</summary>
    public int ShortestSince => Kind == CurrentBattle.Kind.Defence ? Enumerable.Range(Place, Step - Place + 1).Sum(BattleLimits.ShortestRound) : Shortest;

    /// <summary>A battle can be lost at once. What is taken off a colossal stays off, also when it wins.</summary>
    public bool TakesTime => IsWon || Kind == CurrentBattle.Kind.Summon;

    /// <summary>Why nobody can have fought it; null when somebody can.</summary>
    public string? Impossibility =>
        Kills > Beaten.Length * BattleLimits.KillsOfEnemy ? $"{Kills} kills, but {Beaten.Length} enemies fell"
        : Beaten.Length > BattleLimits.Enemies ? $"{Beaten.Length} enemies fell"
        : Survivors > LeagueRanking.LineupSize ? $"{Survivors} heroes were left"
        : EnemyHealth > 0 && !BattleLimits.IsDamagePossible(Damage, EnemyHealth, Seconds) ? $"{Damage} damage, but the enemies have {EnemyHealth:0} hit points"
        : TakesTime && Seconds < Shortest ? $"it took {Seconds} s in place of {Shortest}"
        : null;

    public static FinishedBattle Of(CurrentBattle battle, BattleLog log, bool isWon) => Of(battle, isWon ? End.Won : End.Lost) with
    {
        Beaten = [.. log.Beaten], Kills = log.Kills, Deaths = log.Deaths, Parcels = log.Parcels, Seconds = log.Seconds, IsFirst = battle.Log == null,
        Survivors = log.Survivors, Damage = log.Damage,
    };

    /// <summary>One that nobody has told the end of.</summary>
    public static FinishedBattle Left(CurrentBattle battle) => Of(battle, End.Left);

    static FinishedBattle Of(CurrentBattle battle, End end) =>
        new(battle.Mode, battle.Place, battle.Step, end) { Rival = battle.Rival, Heroes = [.. BattleLog.HeroesOf(battle.Team)] };
}

enum End { Won, Lost, Left }
