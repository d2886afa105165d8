/*
 * Checks the way of a request from HttpAgent to the server and back: its fields, order, outcome,
 * waiting and repetition. A PuppetServer notes what arrives and can hold its answers, which lets a
 * test act while a request is under way. Knock writes down how it ended in the static list Heard,
 * before the caller's own callback runs. Once no HttpAgent is left in the scenes, all requests are
 * over.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class TransportTests : OnlineBed
{
    PuppetServer server = null!;

    [SetUp]
    public void Listen()
    {
        server = new PuppetServer();
        // The list is static and would otherwise still hold the entries of the test before.
        Knock.Heard.Clear();
    }

    [TearDown]
    public async Task Close() => await server.DisposeAsync();

    [Test]
    public void Fields_travel_in_their_order()
    {
        Loop.Device.Id = "this";
        HttpAgent.NEW.Request<Knock>(null);
        // A request without fields still carries t=1.
        Expect("/Game/Knock t=1");
        HeroLineUpBuy.Request(0, LineupManager.KIND.LEAGUE, null);
        // The place 0 goes out as pos=1.
        Expect("/Game/HeroLineUpBuy pos=1&kind=2");
        HttpAgent.NEW.RequestAuth<Knock>(new() { ["z"] = "ä b", ["a"] = "1" }, null);
        Expect("/Auth/Knock z=%C3%A4+b&a=1&machine_id=this&country=jp");
        // The server sends a cookie with each answer, so an empty session shows that those of
        // ordinary requests are ignored.
        Assert.That(HttpAgent.SESSION, Is.Empty, "only the key exchange and the login open a session");
    }

    [TestCase("", false, "succeeded 1 False,asked")]
    [TestCase("", true, "sent again")]
    [TestCase("""{"E":"0","size":7,"unknown":[]}""", false, "succeeded 7 True,asked")]
    [TestCase("""{"E":"12"}""", false, "failed 12,asked")]
    public void A_reply_ends_as_its_code_says(string reply, bool needData, string outcome)
    {
        server.Reply = reply;
        var sent = HttpAgent.NEW.Request<Knock>("a", "1", _ => Knock.Heard.Add("asked"), true, needData);
        Until(() => sent.IsDone, "the answer");
        Seconds(0.1f);
        Assert.That(string.Join(',', Knock.Heard), Is.EqualTo(outcome));
        Assert.That(Loop.Scenes.Get<HttpAgent>() == null, "nothing is left of it");
    }

    [Test]
    public void A_slow_reply_turns_a_circle_and_counts_all_the_same()
    {
        server.Held = new();
        var sent = HttpAgent.NEW.Request<Knock>(null);
        // The circle comes after two seconds: not yet at 1.9, but there at 2.1.
        Seconds(1.9f);
        Assert.That(Loop.Scenes.Get<HttpWating>() == null);
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Get<HttpWating>() != null);
        server.Held.SetResult();
        Until(() => sent.IsDone, "the answer");
        Seconds(0.1f);
        Assert.That((Loop.Scenes.Get<HttpWating>() == null, Knock.Heard.Single()), Is.EqualTo((true, "succeeded 1 False")));
    }

    [Test]
    public void Who_waits_for_what_is_expected_has_all_answers_in_the_next_frame()
    {
        server.Held = new();
        Transfer[] sent = [HttpAgent.NEW.Request<Knock>(null), HttpAgent.NEW.Request<Knock>(null)];
        var expected = Loop.TakeExpected();
        Assert.That((expected.IsCompleted, Loop.TakeExpected().IsCompleted), Is.EqualTo((false, true)), "nobody waits twice for a server that hangs");
        server.Held.SetResult();
        // This waits in real time without advancing the loop, so the answers arrive but take
        // effect only in the frame that follows.
        Assert.That(expected.Wait(TimeSpan.FromMinutes(1)));
        Loop.Advance(0);
        Assert.That(sent.All(one => one.IsDone));
    }

    [Test]
    public void An_order_goes_out_when_the_one_before_is_answered()
    {
        server.Held = new();
        for (int i = 0; i < 3; i++) HttpAgent.NEW.Request<Knock>("i", $"{i}", null, true, false);
        Until(() => server.Asked.Count > 0, "the first");
        Seconds(1);
        Assert.That(server.Asked, Has.Count.EqualTo(1));
        // Held stays set and completed, so the two later requests are answered without a stop.
        server.Held.SetResult();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all answers");
        Assert.That(server.Asked, Is.EqualTo(new[] { "/Game/Knock i=0", "/Game/Knock i=1", "/Game/Knock i=2" }));
    }

    [Test]
    public void Reply_changes_the_account_in_any_scene_but_is_not_passed_to_a_destroyed_one()
    {
        server.Held = new();
        var sent = HttpAgent.NEW.Request(Loop.Scenes.Current.WhileAlive((Knock _) => Knock.Heard.Add("asked")));
        Loop.Scenes.Current.DestroyNow();
        server.Held.SetResult();
        Until(() => sent.IsDone, "the answer");
        Seconds(0.1f);
        // Knock's own handling still ran, and only the callback tied to the destroyed scene was
        // left out.
        Assert.That(Knock.Heard, Is.EqualTo(new[] { "succeeded 1 False" }));
    }

    [Test]
    public void Callback_is_dropped_with_its_owner_and_no_other()
    {
        server.Held = new();
        Guest gone = new SceneObject("Gone").Add<Guest>(), here = new SceneObject("Here").Add<Guest>();
        foreach (var guest in (Guest[])[gone, here])
        {
            guest.Knock("lambda");
            guest.KnockThrough(tell => HttpAgent.NEW.Request<Knock>(reply => tell(reply.size)));
        }
        gone.Object.DestroyNow();
        server.Held.SetResult();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "all answers");
        // Size 1 is what an empty reply gives and 2 is the captured local. The entries are sorted,
        // so the order of the answers does not matter.
        Assert.That((string.Join(',', gone.Heard), string.Join(',', here.Heard.Order())), Is.EqualTo(("", "lambda 1 in 2,through 1 in 2")));
    }

    [Test]
    public void A_new_sign_in_hears_nothing_of_the_one_before()
    {
        server.Held = new();
        // This one goes out before there is a session, so forgetting the session leaves it alone;
        // the next one carries the old cookie and is dropped.
        HttpAgent.NEW.Request<Knock>(null);
        HttpAgent.SESSION["Cookie"] = "session=old";
        var old = HttpAgent.NEW.Request<Knock>(_ => Knock.Heard.Add("asked"));
        Seconds(2.1f);
        HttpTransport.Instance.ForgetSession();
        Assert.That(old.IsDone, "nobody waits for it");
        server.Held.SetResult();
        Until(() => Loop.Scenes.Get<HttpAgent>() == null, "the other answer");
        Assert.That((Knock.Heard.Single(), Loop.Scenes.Get<HttpWating>() == null), Is.EqualTo(("succeeded 1 False", true)));
    }

    [Test]
    public void Some_requests_wait_their_time()
    {
        int sent = 0;
        float early = 0;
        // The counter rises within the call itself, not with the answer, so it can be checked
        // right after Try.
        void Try() => HttpAgent.NEW_WITH_TIME_CHECK<Knock>(5, _ => sent++, passed => early = passed);
        Try();
        Seconds(4.9f);
        Try();
        // Time passes in whole frames, so 4.9 is met only roughly.
        Assert.That((sent, early), Is.EqualTo((1, 4.9f)).Using<(int, float)>((a, b) => a.Item1 == b.Item1 && MathF.Abs(a.Item2 - b.Item2) < 0.05f));
        HttpAgent.TIME_CHECK_CLEAR<Knock>();
        Try();
        Seconds(5.1f);
        Try();
        Assert.That(sent, Is.EqualTo(3));
        Loop.Clock.Utc -= TimeSpan.FromHours(1);
        Try();
        Assert.That(sent, Is.EqualTo(4), "a clock that was set back holds nobody up");

        HttpAgent.TIME_CHECK_CLEAR<Knock>();
        sent = 0;
        // The first press goes out at once and the other two follow a second apart, unlike above,
        // where an early try is refused.
        for (int press = 0; press < 3; press++) HttpAgent.NEW_THROTTLED<Knock>(1, _ => sent++);
        Assert.That(sent, Is.EqualTo(1));
        Seconds(1.1f);
        Assert.That(sent, Is.EqualTo(2));
        Seconds(1.1f);
        Assert.That(sent, Is.EqualTo(3), "what was pressed too soon is not lost");
    }

    [Test]
    public void Every_twenty_minutes_the_server_hears_that_a_player_is_still_there()
    {
        _ = GameMaster.Instance;
        void Minutes(int minutes)
        {
            for (int i = 0; i < minutes * 6; i++)
            {
                Loop.Advance(10);
                TakeAnswers(); // Else each would seem slow.
            }
        }
        // The twenty minutes run from the start, not from the sign-in. The turn at 20 finds no
        // session; after 25 + 14 = 39 minutes nothing is due, and at 41 the turn at 40 has gone
        // out.
        Minutes(25);
        Assert.That(server.Asked, Is.Empty, "nobody has signed in");
        HttpAgent.SESSION["Cookie"] = "session=1";
        Minutes(14);
        Assert.That(server.Asked, Is.Empty);
        Minutes(2);
        Expect("/Game/SessionCheck t=1");
        server.Dies = true;
        // This reaches minute 62 and so takes in the turn at 60, whose connection breaks off.
        Minutes(21);
        Assert.That(server.Asked, Has.Count.EqualTo(1), "the next one gets lost");
        Assert.That(Loop.Scenes.Get<PopupMessage>(), Is.Null, "whatever he is at goes on ");
    }

    /// <summary>Asks as screens do: with what his own loops and locals hold.</summary>
    sealed class Guest : Component
    {
        public List<string> Heard { get; } = [];

        public void Knock(string how)
        {
            for (int i = 2; i < 3; i++)
            {
                int place = i;
                // The callback also uses locals, so its delegate does not point at the component
                // itself; WhileAlive is what ties it to this owner.
                HttpAgent.NEW.Request(WhileAlive((Knock reply) => Heard.Add($"{how} {reply.size} in {place}")));
            }
        }

        public void KnockThrough(Action<Action<int>> ask)
        {
            int place = 2;
            // Only the inner callback is tied to the owner. The request made by the caller is not,
            // so its reply still arrives but then has no effect.
            ask(WhileAlive((int size) => Heard.Add($"through {size} in {place}")));
        }
    }

    void Expect(string asked)
    {
        Until(() => server.Asked.Count > 0, asked);
        Assert.That(server.Asked.Single(), Is.EqualTo(asked));
        // The list is emptied so that the next call sees its own request alone; the short wait
        // lets the answer come in.
        server.Asked.Clear();
        Seconds(0.1f);
    }
}
