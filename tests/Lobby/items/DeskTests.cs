/*
 * Has one hero researched at the desk and checks that the spray and the gold are taken once, both
 * right away and after a new sign-in.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Madam Colophon's desk before a true server.</summary>
public sealed class DeskTests : KeptBed
{
    const int RedHood = 501;

    static UIViewManager Lobby => UIViewManager.Instance;

    [Test]
    public async Task Whoever_is_looked_up_comes_along_and_is_paid_for_once()
    {
        await Begin();
        var study = ResearchScript.GET(RedHood)!;
        Give($"'$.Sprays', json('{{\"{study.SprayID}\":2}}'), '$.Gold', 5000, '$.Exp', 10000, '$.Stages[0].stage_now', 99");
        // Checks the preparation first, so that a missing condition is not mistaken for a failing
        // button.
        Assert.That(study.isMeetCondition(), "what the walk needs");
        GameMaster.Instance.SceneToUIFlow("research", "HERO");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && Lobby.NowView() == View.research && !Lobby.IsChangingView(), "the desk", step: 0.1f);
        CloseGreetings();
        Tap("Study/ResearchButton");
        Until(() => HeroData.GET(study.Reward)!.IsOwn, "she has come");
        Seconds(2.5f);
        Assert.That((study.IsComplete(), UserData.Instance.Gold), Is.EqualTo((true, 5000 - study.Gold)));
        // Kept as a pair to show that the hero comes back from the server with the same rank and
        // item.
        var first = (HeroData.GET(study.Reward)!.Rank, HeroData.GET(study.Reward)!.Item!.ID);
        SignInAnew();
        UserData.Instance.GetSprayCount(study.SprayID, out int left);
        // One of the two sprays is used up, and the gold is still down by one price.
        Assert.That((left, UserData.Instance.Gold, HeroData.GET(study.Reward)!.IsOwn, (HeroData.GET(study.Reward)!.Rank, HeroData.GET(study.Reward)!.Item!.ID)), Is.EqualTo((1, 5000 - study.Gold, true, first)));
    }
}
