using Fablemarch.Rules;
namespace Fablemarch.Server;

/// <summary>
/// Result of a battle, read from the log of its commands. <see cref="BattleLifecycle.Publish"/> passes it to everything
/// that counts battles.
/// </summary>
sealed record FinishedBattle(CurrentBattle Battle, End End)
{
    public CurrentBattle.Kind Kind => Battle.Mode;

    /// <summary>Unit IDs of the player's heroes.</summary>
    public int[] Heroes { get; } = [.. BattleLog.HeroesOf(Battle.Team)];

    /// <summary>Unit IDs of the enemies that fell.</summary>
    public int[] FallenEnemies { get; init; } = [];

    public int Kills { get; init; }
    public int Deaths { get; init; }

    /// <summary>Number of supply boxes that were opened.</summary>
    public int SupplyBoxes { get; init; }

    public int Seconds { get; init; }

    /// <summary>
    /// Whether this is the first log of the battle. Further rounds of a Defence run don't count as battles.
    /// </summary>
    public bool IsFirst { get; init; } = true;

    /// <summary>Challenge level; 0 outside a challenge.</summary>
    public int Level { get; init; }

    /// <summary>Number of parts that a monster has lost in this battle.</summary>
    public int Parts { get; init; }

    /// <summary>Score for rankings and weekly rewards.</summary>
    public int Points { get; init; }

    public bool IsWon => End == End.Won;

    /// <summary>Number of Defence rounds won: 0 or 1.</summary>
    public int Rounds => IsWon && Kind == CurrentBattle.Kind.Defence ? 1 : 0;

    /// <inheritdoc cref="BattleLog.Survivors"/>
    public int Survivors { get; init; }

    /// <summary>Sum of the damage that the heroes have dealt and the damage that they have taken.</summary>
    public long Damage { get; init; }

    /// <summary>Total hit points of all enemies, for modes in which damage gives points; otherwise 0.</summary>
    public double EnemyHealth { get; init; }

    /// <summary>
    /// Minimum length of the battle in seconds by its log. Even the strongest lineup needs twice as long against the
    /// weakest enemies.
    /// </summary>
    public int Shortest { get; init; } = Battle.Mode switch
    {
        CurrentBattle.Kind.World => BattleLimits.ShortestStage,
        CurrentBattle.Kind.Defence => BattleLimits.ShortestRound(Battle.Round),
        // The monster may have had hardly any health left, and the friend may have only one hero.
        CurrentBattle.Kind.Summon or CurrentBattle.Kind.Friendly => 0,
        _ => BattleLimits.ShortestDuel,
    };

    /// <summary>
    /// Minimum time in seconds from the start of the battle to its result, also of a lost one. For a Defence run it
    /// includes the earlier rounds.
    /// </summary>
    public int ShortestSince
    {
        get
        {
            int fight = HasShortestTime ? Shortest : 0;
            if (Kind == CurrentBattle.Kind.Defence)
                fight += Enumerable.Range(Battle.FirstRound, Battle.Round - Battle.FirstRound)
                    .Sum(BattleLimits.ShortestRound);
            return Math.Max(fight, BattleLimits.SoonestResult(Kind, IsWon));
        }
    }

    /// <summary>
    /// Whether the minimum length applies. A lost battle can be short, but in a battle against a SuperMonster the
    /// damage counts even if it is lost.
    /// </summary>
    bool HasShortestTime => IsWon || IsSummon;

    /// <summary>Whether the enemy is a SuperMonster.</summary>
    public bool IsSummon { get; init; } = Battle.Mode == CurrentBattle.Kind.Summon;

    /// <summary>Returns why the result is impossible, for the log; null if it is possible.</summary>
    /// <param name="sinceStart">Seconds from the start of the battle to its result.</param>
    public string? FindImpossibility(double sinceStart = double.PositiveInfinity)
    {
        if (Kills > FallenEnemies.Length * BattleLimits.KillsOfEnemy)
            return $"{Kills} kills, but {FallenEnemies.Length} enemies fell";
        if (FallenEnemies.Length > BattleLimits.MostEnemies) return $"{FallenEnemies.Length} enemies fell";
        if (Seconds > BattleLimits.LongestSeconds) return $"it took {Seconds} s";
        if (Survivors > PlayerLimits.LineupSize) return $"{Survivors} heroes were left";
        if (EnemyHealth > 0 && !BattleLimits.IsDamagePossible(Damage, EnemyHealth, Seconds))
            return $"{Damage} damage, but the enemies have {EnemyHealth:0} hit points";
        if (HasShortestTime && Seconds < Shortest) return $"it took {Seconds} s in place of {Shortest}";
        return sinceStart < ShortestSince
            ? $"it ended {sinceStart:0.0} s after its beginning, in place of {ShortestSince}"
            : null;
    }

    public static FinishedBattle Of(CurrentBattle battle, BattleLog log, bool isWon) =>
        new(battle, isWon ? End.Won : End.Lost)
        {
            FallenEnemies = [.. log.FallenEnemies], Kills = log.Kills, Deaths = log.Deaths,
            SupplyBoxes = log.SupplyBoxes,
            Seconds = log.Seconds, IsFirst = battle.Log == null,
            Survivors = log.Survivors, Damage = log.Damage,
        };

    /// <summary>Creates the result of a battle that the player has left, for which there is no log.</summary>
    public static FinishedBattle Left(CurrentBattle battle) => new(battle, End.Left);
}

enum End { Won, Lost, Left }
