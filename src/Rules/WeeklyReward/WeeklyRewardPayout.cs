namespace Fablemarch.Rules;

/// <summary>Rewards for the places of a ranking, as shares of the first place's reward.</summary>
public static class WeeklyRewardPayout
{
    const int MonthFactor = 3; // Monthly rewards are so many times as high as weekly ones.

    /// <summary>
    /// Groups of places with equal rewards: the last place of each group, and its share of the first place's reward.
    /// The last group contains all other participants.
    /// </summary>
    static readonly (int To, double Share)[] steps = [(1, 1), (2, 0.7), (3, 0.5), (10, 0.3), (50, 0.15),
        (int.MaxValue, 0.05)];

    /// <summary>
    /// First and last place of each group with equal rewards. The last group ends with <see cref="int.MaxValue"/>.
    /// </summary>
    public static IEnumerable<(int From, int To)> Places =>
        steps.Select((step, i) => (i == 0 ? 1 : steps[i - 1].To + 1, step.To));

    /// <summary>Returns the reward for a place in the ranking.</summary>
    /// <param name="whole">Gold or chips for the first place of a week.</param>
    /// <param name="rank">Place, from 1.</param>
    public static int Of(int whole, int rank, bool isMonth) =>
        (int)Math.Round(whole * Array.Find(steps, step => rank <= step.To).Share * (isMonth ? MonthFactor : 1));
}
