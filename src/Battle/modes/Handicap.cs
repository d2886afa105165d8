namespace Fablemarch.Battle;

/// <summary>Factors that make a unit stronger or weaker in a battle mode. 1 changes nothing.</summary>
public readonly record struct Handicap(float Hp, float Atk, float Def, float Damage)
{
    public static Handicap None => new(1, 1, 1, 1);
}
