/*
 * Lets a fake server fail, refuse, stay silent or send nonsense, and checks which message the
 * player sees and what closing it does. Mishaps lists the connection faults, and one test runs
 * them all: it spoils the server, sends a request, waits in Told for the message and closes it.
 * The tests on slow replies hold the answers back with ReplyGate and follow the message box
 * through Shown. TestRequest.Heard is shared by all tests and collects the answers, so it is
 * cleared before each one.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

/// <summary>Every connection fault is shown to the player and can be closed, and nothing blocks the game.</summary>
public sealed class FailureTests : OnlineBed
{
    FakeServer server = null!;

    [SetUp]
    public void Listen()
    {
        server = new FakeServer();
        Lang.Instance.init();
        TestRequest.Heard.Clear();
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    static IEnumerable<TestCaseData> Mishaps()
    {
        // The cases are made before Listen creates the server, so each mishap is a delegate that
        // gets the server only when its test runs.
        Action<FakeServer> dies = server => server.AbortsRequests = true;
        Action<FakeServer> Says(string reply) => server => server.Reply = reply;
        // The three kinds of request differ in the outcome: an ordinary one can lead back to the
        // start of the game, while a failed key exchange or login ends it.
        Action ask = () => HttpAgent.NEW.Request<TestRequest>(null),
            exchangeKeys = () => ReqKey.Request(ReqKey.DeveloperVersion, null), signIn = () => TestLogin.Request("Ada");
        // Points the game to a local port on which no server is expected to listen.
        yield return Mishap("no server is there", _ => MoveTo("http://127.0.0.1:1/"), ask, "NetworkError",
            restarts: true);
        yield return Mishap("server dies", dies, ask, "NetworkError", restarts: true);
        yield return Mishap("server dies at the key exchange", dies, exchangeKeys, "NetworkError", restarts: false);
        yield return Mishap("server dies at the login", dies, signIn, "NetworkError", restarts: false);
        yield return Mishap("nobody can read the reply", Says("<html>busy</html>"), ask, "NetworkError",
            restarts: true);
        // The only case that is also recorded as a fault, besides the message to the player.
        yield return Mishap("nobody can read the keys", Says("""{"bin":"00"}"""), exchangeKeys, "NetworkError",
            restarts: false, isFault: true);
        yield return Mishap("nobody can read the login", Says("""{"zip":"?"}"""), signIn, "NetworkError",
            restarts: false);
        // A number in E picks the message: 6 shows ERROR_6 and 999 shows ERROR_999.
        yield return Mishap("the session is lost", Says("""{"E":"6"}"""), ask, "ERROR_6", restarts: true);
        yield return Mishap("another device has signed in", Says("""{"E":"999"}"""), ask, "ERROR_999", restarts: false);

        static void MoveTo(string address)
        {
            ContentManager.SET_GAME_SERVER_URL(address);
            ContentManager.SET_SERVER_URL("GAME1");
        }

        // Delegates have no readable name, so the description is shown in the list of tests
        // instead of the arguments.
        static TestCaseData Mishap(string what, Action<FakeServer> happen, Action ask, string text, bool restarts,
            bool isFault = false) =>
            new TestCaseData(happen, ask, text, restarts, isFault).SetArgDisplayNames(what);
    }

    [TestCaseSource(nameof(Mishaps))]
    public void Connection_fault_is_shown_and_can_be_closed(Action<FakeServer> happen, Action ask, string text,
        bool restarts, bool isFault)
    {
        happen(server);
        ask();
        Assert.That(Told(), Is.EqualTo(Lang.MSG(text)));
        // Heard must be empty, because a failed request may not report an answer to its caller.
        Assert.That((Faults.Count, TestRequest.Heard.Count), Is.EqualTo((isFault ? 1 : 0, 0)));
        Faults.Clear();
        // A network error from which the game can restart is a question, and No gives up waiting.
        // The other messages have just one button.
        Ui.Click(text == "NetworkError" && restarts ? "Answers/No" : "Answers/Ok");
        Seconds(0.3f);
        // Closing the message either ends the game or loads StartFlow. In both cases the agent of
        // the failed request must be gone.
        Assert.That((Loop.Ended, Loop.Scenes.Current.Name == "StartFlow", Loop.Scenes.Get<HttpAgent>() == null),
            Is.EqualTo((!restarts, restarts, true)));
    }

    /// <summary>
    /// A known code has its own text; for one without a text the message contains the number.
    /// </summary>
    [TestCase(ErrorCode.TooLittleGold, "gold")]
    [TestCase((ErrorCode)4711, "4711")]
    public void Refused_request_is_shown_and_the_game_continues(ErrorCode code, string word)
    {
        // The format D writes the code as a number, as the server sends it.
        server.Reply = $$"""{"E":"{{code:D}}"}""";
        AppReview.Request(null);
        Assert.That(Told(), Is.EqualTo(Lang.ERROR_MSG(code)).And.Contains(word));
        Ui.Click("Answers/Ok");
        Seconds(0.3f);
        Assert.That((Loop.Ended, Loop.Scenes.Get<PopupMessage>() == null), Is.EqualTo((false, true)));
    }

    [Test]
    public void Maintenance_notice_is_shown_in_the_player_language_and_the_game_ends()
    {
        SettingManager.Instance.settingData.local = (int)Lang.Language.jpn;
        // The lists hold one text per language. Japanese is at position 7 in both, so the filled
        // position 1, "Rest", must not be shown.
        server.Reply = """{"E":"12","S":["","Rest","","","","","","休み"],"CON":["","","","","","","","すぐ戻ります"]}""";
        AppReview.Request(null);
        Until(() => Loop.Scenes.Get<PopupMessageGM>() != null, "the notice");
        Seconds(0.3f);
        Assert.That((Loop.Scenes.Get<PopupMessageGM>()!.Sender!.Text, Loop.Scenes.Get<PopupMessage>() == null),
            Is.EqualTo(("休み", true)), "only the notice is shown, not the error");
        Ui.Click("Ok");
        Seconds(0.3f);
        Assert.That(Loop.Ended);
    }

    [Test]
    public void Player_is_told_of_a_slow_reply_and_asked_after_a_long_silence_until_the_reply_comes()
    {
        // Replies wait until the gate gets its result, so the silence lasts as long as the test
        // wants.
        server.ReplyGate = new();
        HttpAgent.NEW.Request<TestRequest>(_ => TestRequest.Heard.Add("asked"));
        // The notice comes after 10 seconds and the question after 25, so the checks are at 9.9,
        // 10.4 and 25.4 seconds.
        Seconds(9.9f);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null);
        Seconds(0.5f);
        Assert.That(Shown, Is.EqualTo(Lang.MSG("NetworkSlow")));
        Seconds(15);
        Assert.That(Shown, Is.EqualTo(Lang.MSG("NetworkError")));
        // Yes means to go on waiting. The question must stay away for the next 24 seconds and be
        // back after 26.
        Ui.Click("Answers/Yes");
        Seconds(24);
        Assert.That(Shown, Is.Null);
        Seconds(2);
        Assert.That(Shown, Is.EqualTo(Lang.MSG("NetworkError")));
        PopupManager.Instance.ClosePopup(); // As the back key does. The game goes on waiting.
        Seconds(0.3f);
        server.ReplyGate.SetResult();
        // One entry comes from the request itself and one from the callback, in this order.
        Until(() => TestRequest.Heard.Count == 2, "the answer");
        Seconds(0.3f);
        Assert.That((TestRequest.Heard[0], Loop.Scenes.Get<HttpWating>() == null, Shown),
            Is.EqualTo(("succeeded 1 False", true, (string?)null)));
    }

    /// <summary>The game gives the first request up after 25 seconds, which doesn't end the silence.</summary>
    [Test]
    public void Player_is_told_once_of_a_silence_however_many_requests_wait()
    {
        var told = new List<(int At, string? Text)>();
        server.ReplyGate = new();
        NoticeList.Request(null);
        // Requests start at 0, 4, 6 and 8 seconds. The notice comes at 10, the question at 4 + 25
        // = 29 and the next one at 29 + 25 = 54, counted from the last question and not from the
        // click, which closes the box at 41.
        for (int second = 0; second < 55; second++)
        {
            if (second is 4 or 6 or 8) HttpAgent.NEW.Request<TestRequest>(null);
            Seconds(1);
            // Records only changes. The default of an empty list has no text, so the time before
            // the first message adds nothing.
            if (Shown != told.LastOrDefault().Text) told.Add((second, Shown));
            if (second == 40) Ui.Click("Answers/Yes");
        }
        string slow = Lang.MSG("NetworkSlow"), question = Lang.MSG("NetworkError");
        Assert.That(told, Is.EqualTo(new[] { (10, slow), (29, question), (41, null), (54, question) }));
        server.ReplyGate.SetResult();
        // Three answers, because NoticeList doesn't write to Heard.
        Until(() => TestRequest.Heard.Count == 3, "the answers", step: 0.1f);
        Seconds(0.3f);
        Assert.That(Shown, Is.Null);
    }

    [Test]
    public void Slow_login_is_reported()
    {
        server.ReplyGate = new();
        TestLogin.Request("Ada");
        Seconds(12);
        Assert.That(Shown, Is.EqualTo(Lang.MSG("NetworkSlow")));
        // The gate is never opened here, so the waiting agent is removed by hand.
        Loop.Scenes.Get<HttpAgent>()!.Object.DestroyNow();
    }

    /// <summary>Text of the open message box; null if there is none.</summary>
    string? Shown => Loop.Scenes.Get<PopupMessage>().OrNull()?.Desc!.Text;

    /// <summary>
    /// Skips the notice of a slow reply, which may come before the message that the test waits for.
    /// The extra 0.3 seconds let the box finish opening before a button is clicked.
    /// </summary>
    string Told()
    {
        Until(() => Shown is { } text && text != Lang.MSG("NetworkSlow"), "the player is told");
        Seconds(0.3f);
        return Shown!;
    }
}
