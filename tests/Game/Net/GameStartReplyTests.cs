/*
 * Walks from the start of the game to the lobby with a fake server in between, which forwards to
 * the real test server and changes its replies. Walk deals with whatever panel is open and is
 * called again and again until IsInLobby holds, so a failed reply only costs another round. The
 * set spoilt remembers the paths that have had their failure.
 */
namespace Fablemarch.Game.Tests;

/// <summary>The way from the start of the game to the lobby, on which each reply fails once.</summary>
public sealed class GameStartReplyTests : OnlineBed
{
    readonly HashSet<string> spoilt = [];
    FakeServer server = null!;

    [SetUp]
    public void StandBetween()
    {
        server = new FakeServer { ForwardTo = Server.Address };
        spoilt.Clear();
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    [TestCase("refused")]
    [TestCase("cut in half")]
    [TestCase("late")]
    public void Player_reaches_the_lobby_although_each_reply_fails_once(string mishap)
    {
        string here = ContentManager.GAME_SERVER_URL;
        server.ChangeReply = (path, answer) =>
        {
            // Replies can name the address of the server behind. It is replaced with the one the
            // game uses now, so that later requests still pass through here.
            answer = answer.Replace(Server.Address.AbsoluteUri, here);
            bool isFirst;
            // Add returns true only for a path that is not in the set yet, which makes each path
            // fail once. Replies may be made on several threads, hence the lock.
            lock (spoilt) isFirst = spoilt.Add(path);
            if (!isFirst || path is "/New" || answer.Length < 2) return answer;
            if (mishap == "late") Late();
            // A refusal takes two forms: unreadable text for paths under /game and an error code
            // for the others. A late reply is delayed above and then passed on whole.
            return mishap switch
            {
                "refused" => path.StartsWith("/game") ? "<html>busy</html>" : """{"E":"1"}""",
                "cut in half" => answer[..(answer.Length / 2)],
                _ => answer
            };
        };
        Gallery.Open("gamestart");
        if (mishap == "late") // The method Until would wait for each reply.
            for (int i = 0; i < 5000 && !IsInLobby; i++)
            {
                Walk();
                Seconds(0.1f);
                // Gives the server's threads real time to work while the loop moves the game
                // clock, up to 500 seconds.
                Thread.Sleep(1);
            }
        Until(() => Walk() && IsInLobby, "the lobby", step: 0.2f);
        // At least five paths must have failed, or the walk would prove little. The message lists
        // them.
        Assert.That((UserData.Instance.Nickname, spoilt.Count >= 5), Is.EqualTo(("Mio", true)), string.Join(' ', spoilt));
        Faults.Clear();
    }

    [Test]
    public void Outdated_version_gets_no_further()
    {
        server.ChangeReply = (_, answer) => answer.Replace("""apk_version":"0""", """apk_version":"9.1""");
        Gallery.Open("gamestart");
        Until(() => Walk() && Shown("popupExitUI"), "the popup that closes the game", step: 0.2f);
        // Gives the game time to go on behind the popup; it must not ask for the keys.
        Seconds(20);
        Assert.That((Shown("popupExitUI"), server.Requests.Exists(asked => asked.Contains("ReqKey"))),
            Is.EqualTo((true, false)));
    }

    static bool IsInLobby =>
        GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW && GameMaster.Instance.isLoadingComplete;

    /// <summary>Delays a reply by 12 seconds of game time.</summary>
    void Late()
    {
        // Waits on the game clock, which moves only while the test goes on calling Seconds. The
        // limit of 20 real seconds keeps the reply from hanging when the test has stopped.
        double end = Loop.Clock.RealNow + 12;
        SpinWait.SpinUntil(() => Loop.Clock.RealNow > end, TimeSpan.FromSeconds(20));
    }

    /// <summary>Confirms whatever panel is open. Always returns true.</summary>
    bool Walk()
    {
        // The message box comes first, since it can lie over the other panels and block their
        // buttons. Just one panel is handled per call.
        if (Loop.Scenes.Get<PopupMessage>() != null) Press("Answers/Ok");
        else if (Shown("popupError")) Press("popupError/Sheet/Answers/Yes");
        else if (Shown("popupLang")) Press("Ok");
        else if (Shown("FirstUserCheck"))
        {
            foreach (string promise in new[] { "ToggleUse", "ToggleInfo" })
                if (!Loop.Scenes.Find($"{promise}/Toggle")!.Get<Toggle>()!.On) Press($"{promise}/Toggle");
            Press("Sheet/Agree");
        }
        else if (Shown("CreateIdSet"))
        {
            Loop.Scenes.Get<TextInput>()!.Text = "Mio";
            // While the button is not usable nothing is pressed, and a later call tries again.
            if (Loop.Scenes.Find("CreateIdBtn")!.Get<Button>()!.Usable) Press("CreateIdBtn");
        }
        else if (Shown("JoinSelect")) Press("ClickGuest");
        else if (Shown("SelectServerUI")) Press("SelectServerUI");
        return true;
    }

    bool Shown(string panel) => Loop.Scenes.Find(panel)?.ActiveInScene == true;

    void Press(string path)
    {
        Seconds(0.6f); // The panel needs a moment to appear.
        try
        {
            Ui.Click(path);
        }
        catch (InvalidOperationException)
        {
            // Another panel covers the button. It is closed by the next call.
        }
    }
}
