namespace Fablemarch.Server;

/// <param name="Kind">Says who can carry it.</param>
sealed record ItemRow(int Kind, int Rank, int Grade);
