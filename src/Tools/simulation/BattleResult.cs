namespace Fablemarch.Tools;

/// <summary>How a battle came out.</summary>
/// <param name="Seconds">By the battle's own clock.</param>
/// <param name="Idle">Who stood about while there were enemies.</param>
/// <param name="Log">As it can be played again.</param>
public sealed record BattleResult(bool IsWon, float Seconds, IReadOnlyList<BattleResult.Hero> Heroes, IReadOnlyList<string> Idle, string Log)
{
    /// <summary>The player could have called an ending.</summary>
    public bool IsChainAttackOffered { get; init; }

    /// <summary>The player's own, which he may never have told.</summary>
    public ChainAttackUsage Own { get; init; } = new();

    /// <summary>What lay about and holds something.</summary>
    public int Boxes { get; init; }

    public int Opened { get; init; }

    /// <summary>Whom anybody's blows and skills have reached.</summary>
    public IReadOnlyList<Skill> Skills { get; init; } = [];

    public int Fallen => Heroes.Count(hero => hero.HasFallen);

    public override string ToString() =>
        FormattableString.Invariant(
            $"{(IsWon ? "the heroes have won" : "the heroes have lost")} after {Seconds:0.0} s, {Fallen} of them fell, they struck down {Heroes.Sum(hero => hero.Kills)}");

    /// <param name="Life">What is left of it, from 0 to 1.</param>
    public sealed record Hero(int Id, bool HasFallen, float Life, float Damage, float Suffered, float Healing, int Skills, int Kills);

    /// <param name="Offered">So many seconds its button was up, in all.</param>
    /// <param name="Longest">And at a stretch.</param>
    /// <param name="At">When it was told, by the battle's clock; null for never.</param>
    /// <param name="Before">What its victim had left, from 0 to 1.</param>
    /// <param name="Team">The same of the five.</param>
    public sealed record ChainAttackUsage(float Offered = 0, float Longest = 0, float? At = null, int Victim = 0, float Before = 0, float After = 0, float Team = 0,
        float TeamAfter = 0);

    /// <param name="Unit">By its row.</param>
    /// <param name="Reached">So often somebody was there for it.</param>
    public sealed record Skill(int Unit, int Slot, int Used, int Reached);
}
