/*
 * Checks the chat connection of a player: who may open it, what closes it, and how messages are
 * answered, repeated and limited. Again logs the same player in and returns the reply that
 * TestConnection.Open needs, so a second call produces the competing login. Receive with a name
 * passes over other messages and returns the content, while Receive without one returns the next
 * text as it came, which lets a test prove that nothing else arrived before it. Some tests move
 * Time, restart the server on its old port or rename a table to reach states that messages alone
 * can't.
 */
using System.Net;
using System.Net.WebSockets;
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

public sealed class ConnectionTests : ServerBed
{
    [Test]
    public async Task Chat_message_reaches_every_connection_with_the_name_of_its_sender()
    {
        using var other = new Player(Server, "there");
        using var there = await TestConnection.Open(other.Register("Momo"));
        using var here = await TestConnection.Open(Again());
        // Waits until the other connection has signed in. Otherwise the line could be sent before
        // that connection can hear it.
        await there.Receive("NormalConnect");
        // The message claims to come from Momo, but the server has to take the name from the
        // login. Quotes, markup and characters outside ASCII must come back unchanged.
        await here.SendMessage("NormalChat", new { msg = "\"Hé\" <b> 灯", nickname = "Momo" });
        foreach (var line in new[] { here, there })
        {
            var said = await line.Receive("NormalChat");
            Assert.That(((string?)said["msg"], (string?)said["nickname"]), Is.EqualTo(("\"Hé\" <b> 灯", "Aladdin")));
        }
    }

    [Test]
    public async Task Only_the_connection_of_the_last_login_stays_open_also_after_a_server_restart()
    {
        var first = Again();
        using var old = await TestConnection.Open(first);
        await old.Receive("NormalConnect");
        var second = Again();
        // The second login has closed the connection of the first, and the next line shows that
        // the first login can't open a new one either.
        Assert.That(async () => await old.Receive(), Is.EqualTo(TestConnection.Closed));
        Assert.That(() => TestConnection.Open(first), Throws.InstanceOf<WebSocketException>());
        Player.Dispose();
        // Open gets nothing but the login reply, so the new server must listen on the old port for
        // a login from before the restart to reach it.
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        await StartServer(port);
        using var _ = await TestConnection.Open(second);
    }

    [Test]
    public async Task Repeated_message_counts_once_also_after_a_server_restart()
    {
        // N numbers the messages of a player. The server confirms number 5 with a bare N and
        // answers number 6 with a reply that carries the number, and whose content is JSON inside
        // a string.
        const string Line = """{"H":"NormalChat","C":{"msg":"Hello?"},"N":5}""",
            Mute = """{"H":"NormalChatReport","C":{"nickname":"ElZurdo","time":5},"N":6}""",
            Reply = """{"H":"NormalChatReport","C":"{\"nickname\":\"ElZurdo\"}","N":6}""";
        var login = Again();
        using (var first = await TestConnection.Open(login))
        {
            await first.SendText(Line);
            await first.Receive("NormalChat");
            await first.SendText(Mute);
            Assert.That((await first.Receive(), await first.Receive()), Is.EqualTo(("""{"N":5}""", Reply)));
        }
        // No automatic first message, because this test has to send its own NormalConnect with N =
        // 5. That tells the server which number the game has seen last, so reply 6 is sent again
        // and 5 is not.
        using (var second = await TestConnection.Open(login, firstMessage: null))
        {
            await second.SendText("""{"H":"NormalConnect","C":{},"N":5}""");
            Assert.That(await second.Receive(), Is.EqualTo(Reply), "the game has received only the confirmation of 5");
            Assert.That(await second.Receive(),
                Does.Contain("Hello?").And.Contain("record_info").And.EndsWith(",\"N\":6}"),
                "the repeated replies may contain old values of the account, so this one contains all");
            // Number 6 was handled on the first connection, so the same reply comes back.
            await second.SendText(Mute);
            Assert.That(await second.Receive(), Is.EqualTo(Reply));
        }
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        await StartServer(port);
        using var third = await TestConnection.Open(login);
        await third.Receive("NormalConnect");
        // Number 5 is not newer than the last one handled. It is confirmed but not spoken again,
        // which requires that the number outlives the server.
        await third.SendText(Line);
        Assert.That(await third.Receive(), Is.EqualTo("""{"N":5}"""), "nobody gets the line again");
    }

    [Test]
    public async Task Connection_must_sign_in_first_and_ignores_invalid_messages()
    {
        using var line = await TestConnection.Open(Again(), firstMessage: null);
        // None of these gets a reply. The test sees that because the first text it receives
        // belongs to the NormalChat sent after them.
        foreach (string nonsense in new[] { "", "[]", "{}", "{\"H\":7}", "{\"H\":\"Nobody\"}",
            "{\"H\":\"NormalChat\",\"C\":[1]}", "null" })
            await line.SendText(nonsense);
        await line.SendMessage("NormalChat", new { msg = "Hello?" });
        Assert.That(await line.Receive(), Is.EqualTo("""{"H":"NormalChat","E":"168"}"""));
        await line.SendMessage("NormalConnect", new { });
        Assert.That(await line.Receive(), Does.StartWith("""{"H":"NormalConnect","C":"{"""));
        // 1 << 20 is 1,048,576 characters of one byte each. The text is ignored as nonsense, but
        // the connection stays open; one character more closes it.
        await line.SendText(new string('x', 1 << 20));
        await line.SendMessage("NormalConnect", new { });
        Assert.That(await line.Receive(), Does.StartWith("""{"H":"NormalConnect","C":"{"""),
            "a message may have a megabyte");
        await line.SendText(new string('x', (1 << 20) + 1));
        Assert.That(await line.Receive(), Is.EqualTo(TestConnection.Closed));
    }

    [Test]
    public async Task Connection_closes_when_the_account_is_reset()
    {
        using var line = await TestConnection.Open(Again());
        await line.Receive("NormalConnect");
        Player.Ask("Game/InitAccount");
        Assert.That(async () => await line.Receive(), Is.EqualTo(TestConnection.Closed));
        // Timers of the closed connection still fire. They must do nothing.
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1));
        Assert.That(Player.Error("Auth/CheckAccount"), Is.EqualTo("7"));
    }

    [Test]
    public async Task Reconnecting_gives_nobody_more_to_say()
    {
        // Shares the clock of the test, so that both players live in the same time.
        using var other = new Player(Server, "there") { Time = Time };
        other.Register("Momo");
        JsonNode login = Again(), otherLogin = other.SignIn((string)other.Ask("Auth/CheckAccount")["id"]!);
        var errors = new List<string?>();
        // Both players connect anew in each round. The count of lines must survive that: five are
        // accepted, the sixth and seventh are refused with 51.
        for (int i = 0; i < 7; i++)
        {
            using var line = await TestConnection.Open(login);
            using var stranger = await TestConnection.Open(otherLogin);
            await line.SendMessage("NormalChat", new { msg = $"{i}" });
            // An error arrives as a plain value and an accepted line as an object, so null stands
            // for success in the list.
            errors.Add(await line.Receive("NormalChat") is JsonValue error ? (string?)error : null);
        }
        Assert.That(errors, Is.EqualTo(new[] { null, null, null, null, null, "51", "51" }));
    }

    [Test]
    public async Task Whoever_logs_in_often_on_one_connection_hears_each_line_once()
    {
        using var line = await TestConnection.Open(Again());
        for (int i = 0; i < 20; i++) await line.SendMessage("NormalConnect", new { });
        // Twenty sign-ins and the one that Open has sent make 21 replies.
        for (int i = 0; i < 21; i++) await line.Receive("NormalConnect");
        var from = Time.GetUtcNow().UtcDateTime;
        Time.Reach(from.AddHours(1));
        // Computes the expected lines from the same source for the same hour, without the news.
        string[] all = [.. Content.BotChat.Between(from, from.AddHours(1), "eng", TimeProvider.System.LocalTimeZone)
            .Where(one => !one.IsNews)
            .Select(one => one.Body)];
        var heard = new List<string>();
        while (heard.Count < all.Length) heard.Add((string)(await line.Receive("NormalChat"))["msg"]!);
        // A line heard twice would push later ones out of the list, since reading stops at the
        // expected number.
        Assert.That(heard, Is.EqualTo(all));
    }

    [Test]
    public async Task Only_players_can_be_muted()
    {
        using var line = await TestConnection.Open(Again());
        await line.SendMessage("NormalChatReport", new { nickname = "Nobody of that name", time = "5" });
        Assert.That((string?)await line.Receive("NormalChatReport"), Is.EqualTo("5"));
        // Sends one more than the limit. As many as MostUnheard are accepted, and the last one
        // gets 51.
        foreach (var one in Content.Bots.All.Take(ChatMessages.MostUnheard + 1))
            await line.SendMessage("NormalChatReport", new { one.nickname, time = "5" });
        for (int i = 0; i < ChatMessages.MostUnheard; i++)
            Assert.That(await line.Receive("NormalChatReport"), Is.TypeOf<JsonObject>());
        Assert.That((string?)await line.Receive("NormalChatReport"), Is.EqualTo("51"));
    }

    [Test]
    public async Task Server_fault_is_logged_and_returned_as_an_error()
    {
        using var line = await TestConnection.Open(Again());
        await line.Receive("NormalConnect");
        // Without its table the next chat line fails inside the server. On a connection such a
        // fault becomes error 0, on a web request status 500.
        Sql("ALTER TABLE saying RENAME TO gone");
        await line.SendMessage("NormalChat", new { msg = "Hello?" });
        Assert.That((string?)await line.Receive("NormalChat"), Is.EqualTo("0"));
        Sql("ALTER TABLE account RENAME TO away");
        Assert.That(() => Player.Ask("Game/SessionCheck"),
            Throws.TypeOf<HttpRequestException>().With.Property("StatusCode")
                .EqualTo(HttpStatusCode.InternalServerError));
        Assert.That(ServerLog.Select(one => one.Split(':')[0]),
            Is.EqualTo(new[] { "NormalChat", "/Game/SessionCheck" }));
        Sql("ALTER TABLE away RENAME TO account");
        ServerLog.Clear();
    }

    [Test]
    public void Timers_and_messages_do_nothing_after_the_shutdown_has_begun()
    {
        using var store = new AccountStore(Path);
        // Uses a runner of its own on the same database, so it can be ended without stopping the
        // server of the test.
        var (runner, runs) = (new TransactionRunner(store, new(ServerLog.Enqueue, Time)), 0);
        runner.Run("timer", () => runs++);
        runner.Run("timer", () =>
        {
            // Ends the runner from inside a running action. The exception after it isn't logged
            // and the third action isn't run, so runs stays at 1.
            runner.End();
            throw new ObjectDisposedException("socket"); // Objects that the shutdown has disposed are no fault.
        });
        runner.Run("timer", () => runs++);
        Assert.That((runs, ServerLog.Count), Is.EqualTo((1, 0)));
    }

    /// <summary>Logs the same player in again.</summary>
    JsonNode Again() => Player.SignIn(ReadAccount().Guest);
}
