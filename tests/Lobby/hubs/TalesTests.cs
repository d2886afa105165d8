using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The loop that is played every day: a tale on the map, the camp, the march and back.</summary>
public sealed class TalesTests : OnlineBed
{
    static LineupManager Lineups => LineupManager.Instance;

    static WorldView Map => UIViewManager.Instance.GetUIView(View.world)!.Object.Get<WorldView>()!;

    void EnterMap()
    {
        SignIn(() => new GuestLoginHandler().register("Scribe"));
        GameMaster.Instance.SceneToUIFlow("world");
        Until(() => UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.world && !UIViewManager.Instance.IsChangingView() && GameMaster.Instance.isLoadingComplete, "the map", step: 0.2f);
        CloseGreetings();
    }

    [Test]
    public void The_map_opens()
    {
        EnterMap();
        Ui.Click("WorldStages/1");
        Seconds(1);
        Assert.That(Map.WorldStageInfo.Object.Active);
    }
}
