/*
 * Checks that chat over a proxy, which can lose messages or replies, fall silent or be cut, still
 * delivers each line once, and that a dead line is noticed. The setup signs in and takes the first
 * history before a test runs. The tests then disturb the proxy, talk through it and read the
 * outcome from the history that comes with the next connection. The old connection must therefore
 * be lost before AwaitHistory is called again.
 */
using System.Diagnostics;
using Fablemarch.Game.Net.WebSocket;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Messages over a connection that breaks. Each must count exactly once.</summary>
public sealed class BrokenConnectionTests : OnlineBed
{
    ConnectionProxy proxy = null!;

    [SetUp]
    public void SignInOverProxy()
    {
        proxy = new ConnectionProxy(Server.Address);
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        // Uses up the first history, so that a later call can only be answered by a new
        // connection.
        AwaitHistory();
    }

    [TearDown]
    public ValueTask EndProxy() => proxy.DisposeAsync();

    [TestCase(true, false)]
    [TestCase(false, true)]
    public void Message_arrives_once_although_it_or_its_reply_was_lost(bool losesMessage, bool losesReply)
    {
        (proxy.LosesRequests, proxy.LosesReplies) = (losesMessage, losesReply);
        int muted = 0;
        NormalChatReport.Received += _ => muted++;
        NormalChat.REQ("One");
        NormalChatReport.REQ("ElZurdo", 5);
        NormalChat.REQ("Two");
        Thread.Sleep(300); // Time for the server to answer.
        Seconds(1);
        // In both cases no reply has come through: either the server never got the report, or its
        // answer was dropped.
        Assert.That(muted, Is.Zero);
        (proxy.LosesRequests, proxy.LosesReplies) = (false, false);
        proxy.Cut();
        AwaitHistory();
        SayLast("Three");
        Assert.That(AwaitHistory(), Is.EqualTo(new[] { "One", "Two", "Three" }));
        // The report was answered once, after the reconnect, even where the server had already
        // received it before the cut.
        Assert.That(muted, Is.EqualTo(1));
    }

    [Test]
    public void Silent_connection_is_noticed_within_15_seconds()
    {
        proxy.IsSilent = true;
        NormalChat.REQ("One");
        long start = Stopwatch.GetTimestamp();
        // Runs until both sides have given up the connection. Sleeping and Seconds advance by the
        // same 0.1 seconds, so real time and game time stay close.
        while ((Nets.IsOpenGameChatting || IsOpenOnServer()) && Stopwatch.GetElapsedTime(start).TotalSeconds < 15)
        {
            Thread.Sleep(100);
            Seconds(0.1f);
        }
        Assert.That((Nets.IsOpenGameChatting, IsOpenOnServer()), Is.EqualTo((false, false)));
        proxy.IsSilent = false;
        // "One" was said into the silence, so the server doesn't know it when it sends this
        // history. The last assertion shows that it arrives afterwards, before "Two".
        Assert.That(AwaitHistory(), Is.Empty);
        SayLast("Two");
        Assert.That(AwaitHistory(), Is.EqualTo(new[] { "One", "Two" }));

        bool IsOpenOnServer() =>
            Server.Dispatcher.WebSocketEndpoint.FindSocket(ChannelKind.Talk, "Aladdin") != null;
    }

    /// <summary>The second pause takes two seconds, but the attempt before it has taken longer.</summary>
    [Test]
    public void Game_connects_at_once_after_a_long_attempt_over_a_silent_line()
    {
        proxy.IsSilent = true;
        proxy.Cut();
        Until(() => !Nets.IsOpenGameChatting, "the connection is lost");
        Seconds(10);
        for (int tries = 0; tries < 6; tries++) // The attempt ends when several connections were cut.
        {
            Thread.Sleep(50);
            proxy.Cut();
        }
        proxy.IsSilent = false;
        // Measured from the end of the silence. A limit of one second fails if the game still
        // waits out a pause of two.
        double start = Loop.Clock.RealNow;
        Until(() => Nets.IsOpenGameChatting, "a new connection");
        Assert.That(Loop.Clock.RealNow - start, Is.LessThan(1));
    }

    /// <summary>Says something, and cuts the connection when the server has sent it back.</summary>
    void SayLast(string text)
    {
        bool isHeard = false;
        NormalChat.Received += said => isHeard |= said.msg == text;
        NormalChat.REQ(text);
        Until(() => isHeard, text, step: 0.1f);
        proxy.Cut();
    }

    /// <summary>Waits until the game has connected again.</summary>
    /// <returns>What the player has said until then.</returns>
    string[] AwaitHistory()
    {
        // Null means that no history has come yet; an empty array is a valid answer.
        string[]? lines = null;
        Action<NormalConnect> read = history =>
            lines = [.. history.n_h.Where(one => one.nickname == "Aladdin").Select(one => one.msg)];
        NormalConnect.Received += read;
        Until(() => lines != null, "the history", step: 0.1f);
        // The handler is kept in a variable because the event is static and needs the same
        // delegate to remove it.
        NormalConnect.Received -= read;
        return lines!;
    }
}
