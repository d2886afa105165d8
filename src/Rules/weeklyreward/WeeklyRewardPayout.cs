namespace Fablemarch.Rules;

/// <summary>Rewards for the places of a ranking, as shares of the reward in its table.</summary>
public static class WeeklyRewardPayout
{
    const int AMonth = 3;

    /// <summary>Last place of each group, and its share. The last group contains everybody else who took part.</summary>
    static readonly (int To, double Share)[] steps = [(1, 1), (2, 0.7), (3, 0.5), (10, 0.3), (50, 0.15), (int.MaxValue, 0.05)];

    /// <summary>First and last place of each group with equal rewards. The last group ends with <see cref="int.MaxValue"/>.</summary>
    public static IEnumerable<(int From, int To)> Places => steps.Select((step, i) => (i == 0 ? 1 : steps[i - 1].To + 1, step.To));

    /// <param name="whole">Gold or chips for the first place of a week.</param>
    /// <param name="rank">Place, from 1.</param>
    public static int Of(int whole, int rank, bool isMonth) =>
        (int)Math.Round(whole * Array.Find(steps, step => rank <= step.To).Share * (isMonth ? AMonth : 1));
}
