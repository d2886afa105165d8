namespace Fablemarch.Server;

/// <summary>
/// What a battle was, read from its log once. Whoever counts battles is told of each by <see cref="BattleLifecycle.Publish"/>, and asks nobody else.
/// </summary>
/// <param name="Place">See <see cref="CurrentBattle.Place"/>, and <see cref="CurrentBattle.Step"/> for the next.</param>
sealed record FinishedBattle(CurrentBattle.Kind Kind, int Place, int Step, End End)
{
    /// <summary>No battle has half as many.</summary>
    const int MostEnemies = 200;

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

    /// <summary>Whether anybody can have fought it.</summary>
    public bool IsPossible => Kills <= Beaten.Length && Beaten.Length <= MostEnemies && (!IsWon || Seconds >= Shortest);

    /// <summary>The strongest five take twice as many seconds to win against the weakest. A colossal may have been all but calmed before.</summary>
    int Shortest => Kind switch { CurrentBattle.Kind.World => 12, CurrentBattle.Kind.Summon => 0, _ => 5 };

    /// <summary>The same since it began: a run has more than one round.</summary>
    public int ShortestSince => Kind == CurrentBattle.Kind.Defence ? Shortest * (Step - Place + 1) : Shortest;

    public static FinishedBattle Of(CurrentBattle battle, BattleLog log, bool isWon) => Of(battle, isWon ? End.Won : End.Lost) with
    {
        Beaten = [.. log.Beaten], Kills = log.Kills, Deaths = log.Deaths, Parcels = log.Parcels, Seconds = log.Seconds, IsFirst = battle.Log == null,
    };

    /// <summary>One that nobody has told the end of.</summary>
    public static FinishedBattle Left(CurrentBattle battle) => Of(battle, End.Left);

    static FinishedBattle Of(CurrentBattle battle, End end) =>
        new(battle.Mode, battle.Place, battle.Step, end) { Rival = battle.Rival, Heroes = [.. BattleLog.HeroesOf(battle.Team)] };
}

enum End { Won, Lost, Left }
