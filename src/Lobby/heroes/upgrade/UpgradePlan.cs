using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>What the player has in mind for a hero. Both levels rise together as far as everybody gets; beyond that it is one try after another.</summary>
public sealed class UpgradePlan(HeroData hero)
{
    const int MostRepeats = 10;

    public HeroData Hero => hero;

    public int Rank { get; private set; } = hero.Rank;

    public int Tech { get; private set; } = hero.Tech;

    /// <summary>So many tries shall succeed before it ends by itself; 0 for one try alone.</summary>
    public int Repeats { get; private set; }

    public bool IsOverclock => hero.Rank >= UpgradeCosts.Sure && hero.Tech >= UpgradeCosts.Sure;

    public bool IsChange => ChangesRank || ChangesTech;

    public bool ChangesRank => Rank != hero.Rank;

    public bool ChangesTech => Tech != hero.Tech;

    public int Gold => HeroUpgradeScript.GOODS_FOR_RANK(hero.Rank, Rank);

    public int Chip => HeroUpgradeScript.GOODS_FOR_TECH(hero.Tech, Tech);

    /// <summary>How likely a step to that level succeeds; the server rolls by the same numbers.</summary>
    public static string ChanceOf(int level) => level > UpgradeCosts.Highest ? "" : string.Create(Lang.Notation, $"{UpgradeCosts.Chance(level) * 100:0.##}%");

    public void RaiseRank(int by) => Rank = Within(Rank + by, hero.Rank);

    public void RaiseTech(int by) => Tech = Within(Tech + by, hero.Tech);

    /// <summary>The first call plans one try, each further one a success more; the other level begins anew.</summary>
    public void Overclock(bool ofRank)
    {
        Repeats = (ofRank ? ChangesRank : ChangesTech) ? Math.Min(Repeats + 1, MostRepeats) : 0;
        Aim(ofRank);
    }

    /// <summary>The next step from where he stands now. There is none beyond the top.</summary>
    public void Aim(bool ofRank) =>
        (Rank, Tech) = ofRank ? (Math.Min(hero.Rank + 1, UpgradeCosts.Highest), hero.Tech) : (hero.Rank, Math.Min(hero.Tech + 1, UpgradeCosts.Highest));

    public void Succeeded() => Repeats = Math.Max(0, Repeats - 1);

    static int Within(int level, int own) => Math.Max(own, Math.Min(level, UpgradeCosts.Sure));
}
