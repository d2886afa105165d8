namespace Fablemarch.Battle;

/// <summary>What a mode makes of a unit's strength; 1 is all of it.</summary>
public readonly record struct Handicap(float Hp, float Atk, float Def, float Damage)
{
    public static Handicap None => new(1, 1, 1, 1);
}
