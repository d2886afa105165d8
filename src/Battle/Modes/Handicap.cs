namespace Fablemarch.Battle;

/// <summary>
/// Factors for the health, attack, defence and dealt damage of a unit in a battle mode. 1 changes nothing.
/// </summary>
public readonly record struct Handicap(float Hp, float Atk, float Def, float Damage)
{
    public static Handicap None => new(1, 1, 1, 1);
}
