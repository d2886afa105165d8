using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What a contest has to give, and with which lineup it is fought.</summary>
/// <param name="Kind">As the game numbers what its tables are about.</param>
sealed record WeeklyRewardRow(int Kind, int Gold, int Chip)
{
    /// <summary>By kind; tales for what is about everything.</summary>
    public int Lineup => Kind is >= 3 and <= 5 ? Kind - 1 : LineupKind.World;
}
