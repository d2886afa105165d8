using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// Levels that the player plans for a hero. Up to <see cref="UpgradeCosts.LastCertainLevel"/> rank and tech can rise
/// together; above it each level needs an overclock, which can fail.
/// </summary>
public sealed class UpgradePlan(HeroData hero)
{
    // Highest number of successes, after the first one, for which a series of overclocks can be planned.
    const int MostSuccesses = 10;

    public HeroData Hero => hero;

    public int Rank { get; private set; } = hero.Rank;

    public int Tech { get; private set; } = hero.Tech;

    /// <summary>Number of successes after which a series of overclocks ends; 0 for a single attempt.</summary>
    public int Repeats { get; private set; }

    /// <summary>
    /// Whether the next level needs an overclock. The upgrade that leads to this point is none itself.
    /// </summary>
    public bool IsOverclock { get; } = hero.Rank >= UpgradeCosts.LastCertainLevel
        && hero.Tech >= UpgradeCosts.LastCertainLevel;

    public bool IsChange => ChangesRank || ChangesTech;

    public bool ChangesRank => Rank != hero.Rank;

    public bool ChangesTech => Tech != hero.Tech;

    public int Gold => HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, Rank);

    public int Chip => HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, Tech);

    /// <summary>Price if the planned rank were one level higher.</summary>
    public int NextGold => HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, Rank + 1);

    /// <summary>Price if the planned tech were one level higher.</summary>
    public int NextChip => HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, Tech + 1);

    /// <summary>Returns the chance of an overclock to a level, as a text. The server uses the same chances.</summary>
    public static string ChanceOf(int level) =>
        level > UpgradeCosts.HighestLevel
            ? ""
            : string.Create(Lang.Notation, $"{UpgradeCosts.Chance(level) * 100:0.##}{Lang.PERCENT}");

    public void RaiseRank(int by) => Rank = Within(Rank + by, hero.Rank);

    public void RaiseTech(int by) => Tech = Within(Tech + by, hero.Tech);

    /// <summary>
    /// Plans one overclock. Each further call for the same value adds one success to the series; a call for the other
    /// value begins a new plan.
    /// </summary>
    public void Overclock(bool ofRank)
    {
        bool isChosen = ofRank ? ChangesRank : ChangesTech;
        Repeats = isChosen ? Math.Min(Repeats + 1, MostSuccesses) : 0;
        Aim(ofRank);
    }

    /// <summary>Plans an upgrade of rank or tech by one level, up to the highest one.</summary>
    public void Aim(bool ofRank) =>
        (Rank, Tech) = ofRank
            ? (Math.Min(hero.Rank + 1, UpgradeCosts.HighestLevel), hero.Tech)
            : (hero.Rank, Math.Min(hero.Tech + 1, UpgradeCosts.HighestLevel));

    public void Succeeded() => Repeats = Math.Max(0, Repeats - 1);

    /// <summary>Limits a planned level to what is possible.</summary>
    static int Within(int level, int own) => Math.Max(own, Math.Min(level, UpgradeCosts.LastCertainLevel));
}
