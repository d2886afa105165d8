using System.Net;
using System.Net.Sockets;
using System.Text;
using Fablemarch.Game.Net;
using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Game.Tests;

public sealed class TransportTests : OnlineBed
{
    FakeServer server = null!;

    [SetUp]
    public void Listen()
    {
        server = new FakeServer();
        TestRequest.Heard.Clear();
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    [Test]
    public void Request_fields_keep_their_order()
    {
        HttpAgent.NEW.Request<TestRequest>(null);
        Expect("/Game/TestRequest t=1");
        HeroLineUpBuy.Request(0, LineupManager.KIND.LEAGUE, null);
        Expect("/Game/HeroLineUpBuy pos=1&kind=2");
        HttpAgent.NEW.RequestAuth<TestRequest>(new() { ["z"] = "ä b", ["a"] = "1" }, null);
        Expect($"/Auth/TestRequest z=%C3%A4+b&a=1&machine_id={ServerIdentity.DeviceNumber}&country=jp");
        Assert.That(HttpAgent.SESSION, Is.Empty, "only the key exchange and the login open a session");
    }

    [TestCase("", false, "succeeded 1 False,asked")]
    [TestCase("", true, "sent again")]
    [TestCase("""{"E":"0","size":7,"unknown":[]}""", false, "succeeded 7 True,asked")]
    [TestCase("""{"E":"12"}""", false, "failed 12,asked")]
    public void Reply_is_handled_by_its_error_code(string reply, bool needData, string outcome)
    {
        server.Reply = reply;
        var sent = HttpAgent.NEW.Request<TestRequest>("a", "1", _ => TestRequest.Heard.Add("asked"), true, needData);
        Until(() => sent.IsDone, "the answer");
        Seconds(0.1f);
        Assert.That(string.Join(',', TestRequest.Heard), Is.EqualTo(outcome));
        Assert.That(Loop.Scenes.Get<HttpAgent>() == null, "the request object was destroyed");
    }

    [Test]
    public void Slow_reply_shows_a_waiting_symbol_and_still_counts()
    {
        server.ReplyGate = new();
        var sent = HttpAgent.NEW.Request<TestRequest>(null);
        Seconds(1.9f);
        Assert.That(Loop.Scenes.Get<HttpWating>() == null);
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Get<HttpWating>() != null);
        server.ReplyGate.SetResult();
        Until(() => sent.IsDone, "the answer");
        Seconds(0.1f);
        Assert.That((Loop.Scenes.Get<HttpWating>() == null, TestRequest.Heard.Single()),
            Is.EqualTo((true, "succeeded 1 False")));
    }

    [Test]
    public void Expected_replies_are_all_available_in_the_next_frame()
    {
        server.ReplyGate = new();
        Transfer[] sent = [HttpAgent.NEW.Request<TestRequest>(null), HttpAgent.NEW.Request<TestRequest>(null)];
        var expected = Loop.TakeExpected();
        Assert.That((expected.IsCompleted, Loop.TakeExpected().IsCompleted), Is.EqualTo((false, true)),
            "a second call doesn't wait for the same replies");
        server.ReplyGate.SetResult();
        Assert.That(expected.Wait(TimeSpan.FromMinutes(1)));
        Loop.Advance(0);
        Assert.That(sent.All(one => one.IsDone));
    }

    [Test]
    public void Reply_is_expected_also_after_an_earlier_request_was_given_up()
    {
        server.AbortsRequests = true;
        HttpAgent.NEW.Request<SessionCheck>(null);
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "the game gives up", step: 0.2f);
        server.AbortsRequests = false;
        server.ReplyGate = new();
        HttpAgent.NEW.Request<TestRequest>(null);
        Loop.Advance(0);
        Assert.That(Loop.TakeExpected().IsCompleted, Is.False);
        server.ReplyGate.SetResult();
    }

    [Test]
    public void Request_is_sent_after_the_reply_to_the_previous_one()
    {
        server.ReplyGate = new();
        for (int i = 0; i < 3; i++) HttpAgent.NEW.Request<TestRequest>("i", $"{i}", null, true, false);
        Until(() => server.Requests.Count > 0, "the first request");
        Seconds(1);
        Assert.That(server.Requests, Has.Count.EqualTo(1));
        server.ReplyGate.SetResult();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all answers");
        Assert.That(server.Requests,
            Is.EqualTo(new[] { "/Game/TestRequest i=0", "/Game/TestRequest i=1", "/Game/TestRequest i=2" }));
    }

    [TestCase("cut")]
    [TestCase("silent")]
    [TestCase("overloaded")]
    public async Task Request_without_an_answer_is_repeated_with_its_number_before_later_ones(string fault)
    {
        var orders = new List<string>();
        int left = 2;
        using var listener = new HttpListener();
        string address = $"http://127.0.0.1:{FindFreePort()}/";
        listener.Prefixes.Add(address);
        listener.Start();
        var serving = Serve();
        ContentManager.SET_GAME_SERVER_URL(address);
        ContentManager.SET_SERVER_URL("GAME1");
        for (int i = 0; i < 2; i++)
            HttpAgent.NEW.Request<TestRequest>("i", $"{i}", _ => TestRequest.Heard.Add("asked"), true, false);
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "both answers", step: 0.2f);
        Seconds(0.3f); // A message about the slow reply closes itself.
        listener.Stop();
        await serving;
        Assert.That((string.Join(',', orders), TestRequest.Heard.Count(static line => line == "asked")),
            Is.EqualTo(("1 i=0,1 i=0,1 i=0,2 i=1", 2)));
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "the player isn't bothered any more");

        async Task Serve()
        {
            var open = new List<HttpListenerContext>(); // Keeps silent connections open.
            while (listener.IsListening)
            {
                HttpListenerContext context;
                try
                {
                    context = await listener.GetContextAsync();
                }
                catch (Exception end) when (end is HttpListenerException or ObjectDisposedException)
                {
                    return;
                }
                string body = await new StreamReader(context.Request.InputStream).ReadToEndAsync();
                orders.Add($"{context.Request.Headers["Order"]} {body}");
                open.Add(context);
                if (left-- <= 0) context.Response.Close("{}"u8.ToArray(), willBlock: false);
                else if (fault == "cut")
                {
                    context.Response.ContentLength64 = 9;
                    await context.Response.OutputStream.WriteAsync("{"u8.ToArray());
                    context.Response.Abort();
                }
                else if (fault == "overloaded")
                {
                    context.Response.StatusCode = (int)HttpStatusCode.ServiceUnavailable;
                    context.Response.Close();
                }
            }
        }
    }

    [Test]
    public async Task Long_request_over_a_slow_line_is_sent_once()
    {
        const int Size = 100_000, BytesASecond = 1_000;
        byte[] second = new byte[BytesASecond];
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Server.ReceiveBufferSize = BytesASecond;
        listener.Start();
        ContentManager.SET_GAME_SERVER_URL($"http://{listener.LocalEndpoint}/");
        ContentManager.SET_SERVER_URL("GAME1");
        var sent = HttpAgent.NEW.Request<TestRequest>("log", new string('x', Size), null, true, false);
        using var client = await listener.AcceptTcpClientAsync();
        await using var line = client.GetStream();
        for (int passed = 0; passed < Size / BytesASecond; passed++)
        {
            await line.ReadExactlyAsync(second);
            Seconds(1);
        }
        Assert.That((listener.Pending(), sent.IsDone), Is.EqualTo((false, false)), "no other attempt shares the line");
        await line.WriteAsync("HTTP/1.1 200 OK\r\nContent-Length: 2\r\n\r\n{}"u8.ToArray());
        Until(() => sent.IsDone, "the reply");
        Assert.That(sent.Error, Is.Null);
    }

    [Test]
    public void Reply_changes_the_account_in_any_scene_but_is_not_passed_to_a_destroyed_one()
    {
        server.ReplyGate = new();
        var sent =
            HttpAgent.NEW.Request(Loop.Scenes.Current.WhileAlive((TestRequest _) => TestRequest.Heard.Add("asked")));
        Loop.Scenes.Current.DestroyNow();
        server.ReplyGate.SetResult();
        Until(() => sent.IsDone, "the answer");
        Seconds(0.1f);
        Assert.That(TestRequest.Heard, Is.EqualTo(new[] { "succeeded 1 False" }));
    }

    [Test]
    public void Callback_is_dropped_with_its_owner_and_no_other()
    {
        server.ReplyGate = new();
        Guest gone = new SceneObject("Gone").Add<Guest>(), here = new SceneObject("Here").Add<Guest>();
        foreach (var guest in (Guest[])[gone, here])
        {
            guest.Send("lambda");
            guest.SendThrough(tell => HttpAgent.NEW.Request<TestRequest>(reply => tell(reply.size)));
        }
        gone.Object.DestroyNow();
        server.ReplyGate.SetResult();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all answers");
        Assert.That((string.Join(',', gone.Heard), string.Join(',', here.Heard.Order())),
            Is.EqualTo(("", "lambda 1 in 2,through 1 in 2")));
    }

    [Test]
    public void New_login_receives_no_replies_of_the_old_one()
    {
        server.ReplyGate = new();
        HttpAgent.NEW.Request<TestRequest>(null);
        HttpAgent.SESSION["Cookie"] = "session=old";
        var old = HttpAgent.NEW.Request<TestRequest>(_ => TestRequest.Heard.Add("asked"));
        Seconds(2.1f);
        HttpTransport.Instance.ForgetSession();
        Assert.That(old.IsDone, "the old request counts as finished");
        server.ReplyGate.SetResult();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "the other answer");
        Assert.That((TestRequest.Heard.Single(), Loop.Scenes.Get<HttpWating>() == null),
            Is.EqualTo(("succeeded 1 False", true)));
    }

    [Test]
    public void Some_requests_have_a_minimum_interval()
    {
        int sent = 0;
        float early = 0;
        void Try() => HttpAgent.NEW_WITH_TIME_CHECK<TestRequest>(5, _ => sent++, passed => early = passed);
        Try();
        Seconds(4.9f);
        Try();
        Assert.That((sent, early),
            Is.EqualTo((1, 4.9f))
                .Using<(int, float)>((a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < 0.05f));
        HttpAgent.TIME_CHECK_CLEAR<TestRequest>();
        Try();
        Seconds(5.1f);
        Try();
        Assert.That(sent, Is.EqualTo(3));
        Loop.Clock.Utc -= TimeSpan.FromHours(1);
        Try();
        Assert.That(sent, Is.EqualTo(4), "a clock that was set back doesn't block requests");

        HttpAgent.TIME_CHECK_CLEAR<TestRequest>();
        sent = 0;
        for (int press = 0; press < 3; press++) HttpAgent.NEW_THROTTLED<TestRequest>(1, _ => sent++);
        Assert.That(sent, Is.EqualTo(1));
        Seconds(1.1f);
        Assert.That(sent, Is.EqualTo(2));
        Seconds(1.1f);
        Assert.That(sent, Is.EqualTo(3), "a request that comes too early is sent later");
    }

    [Test]
    public void Game_contacts_the_server_every_twenty_minutes()
    {
        _ = GameMaster.Instance;
        void Minutes(int minutes)
        {
            for (int i = 0; i < minutes * 6; i++)
            {
                Loop.Advance(10);
                WaitForReplies(); // Otherwise the game would report slow replies.
            }
        }
        Minutes(25);
        Assert.That(server.Requests, Is.Empty, "no player is signed in");
        HttpAgent.SESSION["Cookie"] = "session=1";
        Minutes(14);
        Assert.That(server.Requests, Is.Empty);
        Minutes(2);
        Expect("/Game/SessionCheck t=1");
        server.AbortsRequests = true; // The next one gets lost.
        Minutes(21);
        Assert.That(server.Requests, Is.Not.Empty);
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "the game continues without a message");
    }

    [Test]
    public async Task Download_may_take_any_time_while_data_arrives_and_fails_after_silence()
    {
        const int Length = 5, Patience = 60;
        var time = new ManualTimeProvider(Loop.Clock.Utc);
        HttpTransport.Instance.Time = time;
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        Directory.CreateDirectory(FileInOutput.Folder);
        var download = HttpTransport.Instance.Fetch($"http://{listener.LocalEndpoint}/",
            FileInOutput.pathForDocumentsFile("pack"), Patience);
        using var client = await listener.AcceptTcpClientAsync();
        await using var line = client.GetStream();
        await line.ReadAtLeastAsync(new byte[1 << 12], 1);
        await line.WriteAsync(Encoding.ASCII.GetBytes($"HTTP/1.1 200 OK\r\nContent-Length: {Length}\r\n\r\n"));
        for (int sent = 1; sent < Length; sent++)
        {
            await line.WriteAsync(new byte[1]);
            Assert.That(() => download.Progress, Is.EqualTo((float)sent / Length).After(30_000, 1));
            time.Reach(time.GetUtcNow().UtcDateTime.AddSeconds(0.9 * Patience));
        }
        time.Reach(time.GetUtcNow().UtcDateTime.AddSeconds(0.2 * Patience));
        Until(() => download.IsDone, "the end of the download");
        Assert.That((download.Progress, download.Error != null), Is.EqualTo((0.8f, true)), "nothing came for too long");
    }

    /// <summary>Sends requests as views do: the callbacks use variables of the method.</summary>
    sealed class Guest : Component
    {
        public List<string> Heard { get; } = [];

        public void Send(string how)
        {
            for (int i = 2; i < 3; i++)
            {
                int place = i;
                HttpAgent.NEW.Request(WhileAlive((TestRequest reply) => Heard.Add($"{how} {reply.size} in {place}")));
            }
        }

        public void SendThrough(Action<Action<int>> ask)
        {
            int place = 2;
            ask(WhileAlive((int size) => Heard.Add($"through {size} in {place}")));
        }
    }

    static int FindFreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    void Expect(string asked)
    {
        Until(() => server.Requests.Count > 0, asked);
        Assert.That(server.Requests.Single(), Is.EqualTo(asked));
        server.Requests.Clear();
        Seconds(0.1f);
    }
}
