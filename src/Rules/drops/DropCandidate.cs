namespace Fablemarch.Rules;

/// <summary>A mod, item or spray that can be won in some way.</summary>
public sealed record DropCandidate(int Id, int Rank, int Grade, DropSources Drop);
