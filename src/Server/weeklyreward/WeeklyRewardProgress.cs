using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>A player in the contests. His points lie with those of his other tables.</summary>
sealed class WeeklyRewardProgress
{
    /// <summary>0 before his first.</summary>
    public int Week { get; set; }

    public int Month { get; set; }

    /// <summary>What waits for him. It lapses with the next.</summary>
    public Prize? Weekly { get; set; }

    /// <inheritdoc cref="Weekly"/>
    public Prize? Monthly { get; set; }

    /// <summary>Gold and buttons that he has had for a week or month, by its tables.</summary>
    public Dictionary<int, int[]> Paid { get; set; } = [];

    public (int Gold, int Chip) PaidFor(int period) => Paid.TryGetValue(period, out int[]? paid) ? (paid[0], paid[1]) : default;

    /// <summary>Of which day the rest tells.</summary>
    public DateOnly Day { get; set; }

    /// <summary>Who has won that day.</summary>
    public HashSet<int> Heroes { get; set; } = [];

    /// <summary>The best of that day, where only the best counts.</summary>
    public Dictionary<WeeklyRewardKind, int> Best { get; set; } = [];

    /// <param name="Places">By contest.</param>
    public sealed record Prize(RewardData[] Places, int Gold, int Chip);
}
