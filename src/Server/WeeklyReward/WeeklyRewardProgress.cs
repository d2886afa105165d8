using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// A player's state in the weekly and monthly rankings. The points are in <see cref="Account.Points"/>.
/// </summary>
sealed class WeeklyRewardProgress
{
    /// <summary>
    /// Number of the week in which the rankings were last updated for this player; 0 before the first time.
    /// </summary>
    public int Week { get; set; }

    public int Month { get; set; }

    /// <summary>
    /// Reward for the previous week or month that the player hasn't collected yet; null if there is none. It expires
    /// when the current week or month ends.
    /// </summary>
    public Prize? Weekly { get; set; }

    /// <inheritdoc cref="Weekly"/>
    public Prize? Monthly { get; set; }

    /// <summary>
    /// Gold and chips already paid for each week or month. The keys are those of <see cref="RankingPeriod.TableOf"/>
    /// for kind 0.
    /// </summary>
    public Dictionary<int, int[]> Paid { get; set; } = [];

    public (int Gold, int Chip) PaidFor(int period) =>
        Paid.TryGetValue(period, out int[]? paid) ? (paid[0], paid[1]) : default;

    /// <summary>The day for which the winning heroes and the best results below are stored.</summary>
    public DateOnly Day { get; set; }

    /// <summary>IDs of the heroes who have won a battle on the stored day.</summary>
    public HashSet<int> Heroes { get; set; } = [];

    /// <summary>
    /// The player's best result on the stored day in thousands, for each ranking that counts only the best result of a
    /// day.
    /// </summary>
    public Dictionary<WeeklyRewardKind, int> Best { get; set; } = [];

    /// <summary>The player's reward for a week or a month.</summary>
    /// <param name="Places">The player's place in each ranking.</param>
    public sealed record Prize(RewardData[] Places, int Gold, int Chip);
}
