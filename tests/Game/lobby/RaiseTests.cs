/*
 * Plays a rank upgrade through the real buttons: starting from the present rank, More plans one
 * step and Apply sends it, and the gold must fall by exactly the price from 1 to 2.
 */
namespace Fablemarch.Game.Tests;

public sealed class RaiseTests : OnlineBed
{
    [Test]
    public void A_planned_rank_is_paid_and_kept()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        var (hero, gold) = (HeroData.GET(1)!, UserData.Instance.Gold);
        Resources.Load<SceneObject>("screens/raise")!.Copy().Get<RaiseScreen>()!.Plan = (hero, hero.Rank);
        foreach (string button in (string[])["More", "Apply"]) { Ui.Click(button); Seconds(0.1f); }
        Until(() => hero.Rank == 2, "the rank");
        Assert.That(UserData.Instance.Gold, Is.EqualTo(gold - HeroUpgradeScript.GOODS_FOR_RANK(1, 2)));
    }
}
