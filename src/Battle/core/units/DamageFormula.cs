namespace Fablemarch.Battle;

/// <summary>The sums behind one blow.</summary>
public static class DamageFormula
{
    /// <summary>However well armoured, everybody feels something.</summary>
    const float MostReduction = 85;

    /// <summary>From which defence on each further point weighs how much.</summary>
    static ReadOnlySpan<float> From => [0, 80, 200, 500, 1000, float.MaxValue];

    static ReadOnlySpan<float> Weight => [0.25f, 0.0833f, 0.025f, 0.01f, 0.005f];

    /// <summary>Blows of one strength differ a little.</summary>
    public static ReadOnlySpan<float> Spread => [0.94f, 0.97f, 1, 1.03f, 1.06f];

    /// <summary>In percent.</summary>
    public static float Reduction(float defence)
    {
        float sum = 0;
        for (int i = 0; i < Weight.Length; i++) sum += Math.Clamp(defence - From[i], 0, From[i + 1] - From[i]) * Weight[i];
        return MathF.Min(sum, MostReduction);
    }

    /// <summary>Before any armour. Who strikes slowly strikes harder.</summary>
    public static float Strength(int attack, float tableSpeed, float skillDamage, int rank) =>
        ((80 - tableSpeed) * 0.0083f + 1) * attack + skillDamage * (rank * 0.04f + 1);

    /// <summary>The weight of a normal attack within its sequence.</summary>
    public static float Sequence(Unit.HERO_ATK_TYPE type, int slot) =>
        type is Unit.HERO_ATK_TYPE.MELEE_SEQUENCE or Unit.HERO_ATK_TYPE.RANGE_SEQUENCE && slot < 3 ? 0.5f + slot * 0.5f : 1;
}
