namespace Fablemarch.Rules;

/// <summary>What a place in a contest pays: a share of all that its table has.</summary>
public static class WeeklyRewardPayout
{
    const int AMonth = 3;

    /// <summary>Up to which place, and how much. The last is for everybody else who took part.</summary>
    static readonly (int To, double Share)[] steps = [(1, 1), (2, 0.7), (3, 0.5), (10, 0.3), (50, 0.15), (int.MaxValue, 0.05)];

    /// <summary>From and to which place the same is paid; the last has no end.</summary>
    public static IEnumerable<(int From, int To)> Places => steps.Select((step, i) => (i == 0 ? 1 : steps[i - 1].To + 1, step.To));

    /// <param name="whole">The gold or the buttons of the table.</param>
    /// <param name="rank">From 1.</param>
    public static int Of(int whole, int rank, bool isMonth) =>
        (int)Math.Round(whole * Array.Find(steps, step => rank <= step.To).Share * (isMonth ? AMonth : 1));
}
