using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Gold and chips for the first place of a weekly ranking. Lower places get a share of them.</summary>
/// <param name="Kind">Category of the ranking, with the numbers that the game knows.</param>
sealed record WeeklyRewardRow(int Kind, int Gold, int Chip)
{
    /// <summary>
    /// Kind of lineup that the ranking shows. Categories without one of their own show the lineup for stages.
    /// </summary>
    public int Lineup => Kind is >= 3 and <= 5 ? Kind - 1 : LineupKind.World;
}
