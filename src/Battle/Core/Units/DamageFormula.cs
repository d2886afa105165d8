namespace Fablemarch.Battle;

/// <summary>Formulas for the damage of an attack.</summary>
public static class DamageFormula
{
    /// <summary>Highest reduction by defence, in percent.</summary>
    const float MaxReductionPercent = 85;

    /// <summary>
    /// Limits between the ranges of defence values. In each range, a point of defence has another <see cref="Weight"/>.
    /// </summary>
    static ReadOnlySpan<float> From => [0, 80, 200, 500, 1000, float.MaxValue];

    static ReadOnlySpan<float> Weight => [0.25f, 0.0833f, 0.025f, 0.01f, 0.005f];

    /// <summary>Random factors for damage. Each hit uses one of them.</summary>
    public static ReadOnlySpan<float> Spread => [0.94f, 0.97f, 1, 1.03f, 1.06f];

    /// <summary>Returns by how many percent a defence value reduces damage.</summary>
    public static float Reduction(float defence)
    {
        float sum = 0;
        for (int i = 0; i < Weight.Length; i++)
            sum += Math.Clamp(defence - From[i], 0, From[i + 1] - From[i]) * Weight[i];
        return MathF.Min(sum, MaxReductionPercent);
    }

    /// <summary>Returns the damage before the reduction by defence. Slow attackers cause more damage per hit.</summary>
    public static float Strength(int attack, float tableSpeed, float skillDamage, int rank) =>
        ((80 - tableSpeed) * 0.0083f + 1) * attack + skillDamage * (rank * 0.04f + 1);

    /// <summary>Returns the damage factor for a normal attack that belongs to a sequence of attacks.</summary>
    public static float Sequence(Unit.HERO_ATK_TYPE type, int slot) =>
        type is Unit.HERO_ATK_TYPE.MELEE_SEQUENCE or Unit.HERO_ATK_TYPE.RANGE_SEQUENCE && slot < 3
            ? 0.5f + slot * 0.5f
            : 1;
}
