namespace Fablemarch.Server;

/// <param name="Kind">Determines which heroes can use the item.</param>
sealed record ItemRow(int Kind, int Rank, int Grade);
