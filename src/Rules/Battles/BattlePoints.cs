namespace Fablemarch.Rules;

/// <summary>
/// Formulas for the points of battles, by which players are ranked. The points of bots are computed with them as well.
/// </summary>
public static class BattlePoints
{
    /// <summary>
    /// Points in a stage or a match for each second that was left, for each surviving hero, and for each kill. Each
    /// point of damage is worth one more.
    /// </summary>
    public const int SecondLeft = 100, Survivor = 10_000, Kill = 100;

    const int SummonPart = 1000; // Points for a destroyed part of a super monster.

    /// <summary>Points of a battle in a stage or of a match.</summary>
    /// <param name="survivors">Number of surviving heroes. An average may have a fraction.</param>
    /// <param name="damage">Damage that the heroes have dealt and taken together.</param>
    /// <param name="level">Challenge level; 0 outside a challenge.</param>
    public static int OfStage(int seconds, double survivors, int kills, long damage, int level)
    {
        long left = Math.Max(0, PlayerLimits.BattleSeconds - seconds);
        double sum = left * SecondLeft + survivors * Survivor + (long)kills * Kill + damage;
        return (int)Math.Min(int.MaxValue, sum * (1 + 0.1 * Math.Max(0, level - 1)));
    }

    /// <summary>
    /// Points of a battle against a super monster: for the damage to its core and for each destroyed part, multiplied
    /// by its rank.
    /// </summary>
    public static int OfSummon(int damage, int parts, int rank) =>
        (int)Math.Min(int.MaxValue, ((long)damage + SummonPart * parts) * rank);

    /// <summary>
    /// Points of a defence so far, as the formula that <see cref="PointText"/> evaluates. They begin again at 0 after
    /// every tenth round.
    /// </summary>
    /// <param name="buffPoints">Points for buff cards that the player hasn't spent.</param>
    /// <param name="dealt">Damage that the heroes have dealt.</param>
    /// <param name="taken">Damage that the heroes have taken.</param>
    public static string TextOfDefence(int buffPoints, float kills, float dealt, float taken, float factor = 1) =>
        FormattableString.Invariant($"({buffPoints}*1500+{kills:G7}*10+({dealt:G7}+{taken:G7})/10)*{factor:G7}");
}
