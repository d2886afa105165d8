namespace Fablemarch.Lobby.Tests;

public sealed class PostTests : OnlineBed
{
    [Test]
    public void The_wall_has_news()
    {
        SignInAs("ElZurdo");
        EnterView(View.message);
        Ui.Click("Tabs/Row/Notice");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<NoticeView>()!.Object.ActiveInScene);
    }
}
