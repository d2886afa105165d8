namespace Fablemarch.Tools;

/// <summary>The result of a battle.</summary>
/// <param name="Seconds">Length by the battle's own clock.</param>
/// <param name="Idle">Units that did nothing although there were enemies.</param>
/// <param name="Log">The commands of the battle, from which it can be replayed.</param>
public sealed record BattleResult(bool IsWon, float Seconds, IReadOnlyList<BattleResult.Hero> Heroes,
    IReadOnlyList<string> Idle, string Log)
{
    /// <summary>
    /// Real seconds from the end of loading until the battle was decided, with the entrance of the heroes. For a
    /// defence, all rounds together.
    /// </summary>
    public double SecondsSinceLoading { get; init; }

    /// <summary>Whether the player could have started a chain attack.</summary>
    public bool IsChainAttackOffered { get; init; }

    /// <summary>Data about the player's own chain attack, which he may never have started.</summary>
    public ChainAttackUsage Own { get; init; } = new();

    /// <summary>Number of supply boxes that held something.</summary>
    public int Boxes { get; init; }

    public int Opened { get; init; }

    /// <summary>
    /// Statistics for each attack and skill: how often it was used, and how often it reached a target.
    /// </summary>
    public IReadOnlyList<Skill> Skills { get; init; } = [];

    public int Fallen => Heroes.Count(hero => hero.HasFallen);

    public override string ToString() =>
        FormattableString.Invariant(
            $"{(IsWon ? "the heroes have won" : "the heroes have lost")} after {Seconds:0.0} s, {Fallen} of them fell, they struck down {Heroes.Sum(hero => hero.Kills)}");

    /// <summary>Statistics of one hero in the battle.</summary>
    /// <param name="Life">Share of health that is left, from 0 to 1.</param>
    public sealed record Hero(int Id, bool HasFallen, float Life, float Damage, float Suffered, float Healing,
        int Skills, int Kills);

    /// <summary>When the chain attack was possible, and what it did.</summary>
    /// <param name="Offered">Seconds in which its button was there, all together.</param>
    /// <param name="Longest">Longest time in seconds for which its button was there.</param>
    /// <param name="At">Time on the battle's clock at which it was started; null for never.</param>
    /// <param name="Before">Share of health that its victim had before, from 0 to 1. After is the share that was
    /// left.</param>
    /// <param name="Team">Average share of health of the heroes before; TeamAfter that afterwards.</param>
    public sealed record ChainAttackUsage(float Offered = 0, float Longest = 0, float? At = null, int Victim = 0,
        float Before = 0, float After = 0, float Team = 0, float TeamAfter = 0);

    /// <summary>How often a unit used a skill.</summary>
    /// <param name="Unit">ID of the unit.</param>
    /// <param name="Reached">How often it has reached a target.</param>
    public sealed record Skill(int Unit, int Slot, int Used, int Reached);
}
