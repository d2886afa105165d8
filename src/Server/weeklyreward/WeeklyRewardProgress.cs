using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A player's state in the weekly and monthly rankings. The points are in <see cref="Account.Points"/>.</summary>
sealed class WeeklyRewardProgress
{
    /// <summary>Number of the week in which the rankings were last updated for this player; 0 before the first time.</summary>
    public int Week { get; set; }

    public int Month { get; set; }

    /// <summary>Reward that the player can fetch. It expires when the next week or month ends.</summary>
    public Prize? Weekly { get; set; }

    /// <inheritdoc cref="Weekly"/>
    public Prize? Monthly { get; set; }

    /// <summary>Gold and chips already paid for a week or month, by <see cref="RankingPeriod.TableOf"/> of kind 0.</summary>
    public Dictionary<int, int[]> Paid { get; set; } = [];

    public (int Gold, int Chip) PaidFor(int period) => Paid.TryGetValue(period, out int[]? paid) ? (paid[0], paid[1]) : default;

    /// <summary>The day to which the following members refer.</summary>
    public DateOnly Day { get; set; }

    /// <summary>IDs of the heroes who have won a battle that day.</summary>
    public HashSet<int> Heroes { get; set; } = [];

    /// <summary>Best result of that day in thousands, for the rankings that only count the best.</summary>
    public Dictionary<WeeklyRewardKind, int> Best { get; set; } = [];

    /// <param name="Places">The player's place in each ranking.</param>
    public sealed record Prize(RewardData[] Places, int Gold, int Chip);
}
