namespace Fablemarch.Rules;

/// <summary>
/// Prices of upgrading a hero's rank and tech (his two levels), for each level. Above <see cref="LastCertainLevel"/> an
/// upgrade can fail.
/// </summary>
public sealed class UpgradeCosts
{
    /// <summary>Highest level to which an upgrade always succeeds.</summary>
    public const int LastCertainLevel = 50;

    public const int HighestLevel = 99; // Highest rank and tech level of a hero.

    readonly List<(int Gold, int Chip)> steps = [];

    /// <param name="row">A reader of the table "hero_upgrade".</param>
    public UpgradeCosts(TableReader row)
    {
        while (row.Read()) steps.Add((row.Int("gold"), row.Int("chip")));
    }

    public int GoldForRank(int from, int to) => Sum(from, to, step => step.Gold);

    public int ChipForTech(int from, int to) => Sum(from, to, step => step.Chip);

    /// <summary>Probability that an upgrade to this level succeeds, from 0 to 1.</summary>
    public static double Chance(int level) => level switch
    {
        <= LastCertainLevel => 1,
        <= 55 => 0.5,
        <= 60 => 0.2,
        <= 65 => 0.04,
        <= 70 => 0.025,
        <= 75 => 0.01,
        <= 80 => 0.005,
        <= 85 => 0.002,
        <= 90 => 0.001,
        <= 95 => 0.0005,
        <= HighestLevel => 0.0001,
        _ => 0,
    };

    int Sum(int from, int to, Func<(int Gold, int Chip), int> price) => from < to ? steps[from..to].Sum(price) : 0;
}
