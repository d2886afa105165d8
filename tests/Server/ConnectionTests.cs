using System.Net;
using System.Net.WebSockets;
using System.Text.Json.Nodes;

namespace Fablemarch.Server.Tests;

public sealed class ConnectionTests : KeptBed
{
    [Test]
    public async Task What_one_says_all_hear_and_the_way_in_tells_who_he_is()
    {
        using var other = new Player(Server, "there");
        using var there = await Ear.Open(other.Begin("Momo"));
        using var here = await Ear.Open(Again());
        await there.Hear("NormalConnect");
        await here.Say("NormalChat", new { msg = "\"Hé\" <b> 灯", nickname = "Momo" });
        foreach (var line in new[] { here, there })
        {
            var said = await line.Hear("NormalChat");
            Assert.That(((string?)said["msg"], (string?)said["nickname"]), Is.EqualTo(("\"Hé\" <b> 灯", "Aladdin")));
        }
    }

    [Test]
    public async Task Only_the_last_login_listens_also_after_the_server_was_away()
    {
        var first = Again();
        using var old = await Ear.Open(first);
        await old.Hear("NormalConnect");
        var second = Again();
        Assert.That(async () => await old.Hear(), Is.EqualTo(Ear.End));
        Assert.That(() => Ear.Open(first), Throws.InstanceOf<WebSocketException>());
        Player.Dispose();
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        await Serve(port);
        using var _ = await Ear.Open(second);
    }

    [Test]
    public async Task Who_has_not_logged_in_is_asked_to_and_nonsense_ends_nothing()
    {
        using var line = await Ear.Open(Again(), first: null);
        foreach (string nonsense in new[] { "", "[]", "{}", "{\"H\":7}", "{\"H\":\"Nobody\"}", "{\"H\":\"NormalChat\",\"C\":[1]}", "null" })
            await line.Send(nonsense);
        await line.Say("NormalChat", new { msg = "Hello?" });
        Assert.That(await line.Hear(), Is.EqualTo("""{"H":"NormalChat","E":"168"}"""));
        await line.Say("NormalConnect", new { });
        Assert.That(await line.Hear(), Does.StartWith("""{"H":"NormalConnect","C":"{"""));
        await line.Send(new string('x', ClientConnection.LongestText + 1));
        Assert.That(await line.Hear(), Is.EqualTo(Ear.End));
    }

    [Test]
    public async Task Whoever_begins_anew_is_told_nothing_more()
    {
        using var line = await Ear.Open(Again());
        await line.Hear("NormalConnect");
        Player.Ask("Game/InitAccount");
        Assert.That(async () => await line.Hear(), Is.EqualTo(Ear.End));
        Time.Reach(Time.GetUtcNow().UtcDateTime.AddDays(1)); // What he would have heard rings on: nothing may come of it.
        Assert.That(Player.Error("Auth/CheckAccount"), Is.EqualTo("7"));
    }

    [Test]
    public async Task A_fault_of_the_server_is_logged_and_is_an_error_for_the_game()
    {
        using var line = await Ear.Open(Again());
        await line.Hear("NormalConnect");
        Sql("ALTER TABLE saying RENAME TO gone");
        await line.Say("NormalChat", new { msg = "Hello?" });
        Assert.That((string?)await line.Hear("NormalChat"), Is.EqualTo("0"));
        Sql("ALTER TABLE account RENAME TO away");
        Assert.That(() => Player.Ask("Game/SessionCheck"),
            Throws.TypeOf<HttpRequestException>().With.Property("StatusCode").EqualTo(HttpStatusCode.InternalServerError));
        Assert.That(ServerLog.Select(one => one.Split(':')[0]), Is.EqualTo(new[] { "NormalChat", "/Game/SessionCheck" }));
        Sql("ALTER TABLE away RENAME TO account");
        ServerLog.Clear();
    }

    /// <summary>The same player logs in once more.</summary>
    JsonNode Again() => Player.Return(Known().Guest);
}
