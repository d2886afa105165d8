namespace Fablemarch.Server;

/// <summary>Table row: an item.</summary>
/// <param name="Kind">Determines which heroes can use the item.</param>
sealed record ItemRow(int Kind, int Rank, int Grade);
