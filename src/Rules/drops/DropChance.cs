namespace Fablemarch.Rules;

/// <summary>What may be found, and how likely, from 0 to 1.</summary>
/// <param name="Id">The grade of a <see cref="DropKind.SuperItem"/>; 0 for any of its kind.</param>
/// <param name="IsLucky">Today it is found more often than on other days.</param>
public readonly record struct DropChance(DropKind Kind, int Id, double Chance, bool IsLucky = false);
