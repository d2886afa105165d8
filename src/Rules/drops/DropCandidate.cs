namespace Fablemarch.Rules;

/// <summary>A row of a table that may be found somewhere.</summary>
public sealed record DropCandidate(int Id, int Rank, int Grade, DropSources Drop);
