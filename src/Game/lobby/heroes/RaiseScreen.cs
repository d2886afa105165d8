/*
 * Plans a higher rank for a hero: Raise changes only the plan, each frame shows its cost, and Pay
 * sends the request.
 */
namespace Fablemarch.Game;

public sealed class RaiseScreen : Screen
{
    public required Label Rank { get; set; }
    public required Label Price { get; set; }
    public required Button Apply { get; set; }
    [NotCopied] public (HeroData Hero, int Rank) Plan { get; set; }
    int Cost => HeroUpgradeScript.GOODS_FOR_RANK(Plan.Hero.Rank, Plan.Rank);

    public void Raise() => Plan = Plan with { Rank = Math.Min(Plan.Rank + 1, UpgradeCosts.Sure) };
    public void Pay() => Plan.Hero.RequestUpgrade(Plan.Rank, Plan.Hero.Tech, _ => { });

    protected override void OnFrame()
    {
        Rank.Show(Plan.Rank);
        Price.Show(Cost, "#,##0");
        // A plan no higher than the hero's present rank can't be applied, however much gold there
        // is.
        Apply.Usable = Plan.Rank > Plan.Hero.Rank && Cost <= UserData.Instance.Gold;
    }
}
