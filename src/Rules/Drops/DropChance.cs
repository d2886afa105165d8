namespace Fablemarch.Rules;

/// <summary>A possible reward and its probability, from 0 to 1.</summary>
/// <param name="Id">Grade of a <see cref="DropKind.SuperItem"/>. 0 stands for any of its kind.</param>
/// <param name="IsLucky">Whether the probability is higher than usual today.</param>
public readonly record struct DropChance(DropKind Kind, int Id, double Chance, bool IsLucky = false);
