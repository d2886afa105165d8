/*
 * Signs in, enters the message view, clicks its notice tab and checks that the notices are active.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class PostTests : OnlineBed
{
    [Test]
    public void Notice_tab_opens_the_notices()
    {
        SignInAs("ElZurdo");
        EnterView(View.message);
        Ui.Click("Tabs/Row/Notice");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<NoticeView>()!.Object.ActiveInScene);
    }
}
