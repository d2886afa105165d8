/*
 * Signs a player in and checks that the Notice tab of the message screen brings up the notice
 * view.
 */
namespace Fablemarch.Lobby.Tests;

public sealed class PostTests : OnlineBed
{
    [Test]
    public void Notices_are_shown_on_their_tab()
    {
        SignInAs("ElZurdo");
        EnterView(View.message);
        Ui.Click("Tabs/Row/Notice");
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Get<NoticeView>()!.Object.ActiveInScene);
    }
}
