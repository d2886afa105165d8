namespace Fablemarch.Rules;

/// <summary>A mod, item or spray that can be a reward, with the sources that give it.</summary>
public sealed record DropCandidate(int Id, int Rank, int Grade, DropSources Drop);
