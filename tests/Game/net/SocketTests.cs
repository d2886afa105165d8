/*
 * Checks the chat socket, first by reading envelopes without a network, then against a real server
 * that goes away and returns. In an envelope H names the message, C holds its payload as an object
 * or as JSON in a string, and E is a code.
 */
using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game.Tests;

public sealed class SocketTests : OnlineBed
{
    [TestCase("""{"H":"NormalChat","C":"{\"nickname\":\"Momo\",\"msg\":\"灯\",\"time\":5}"}""", "Momo 灯 5")]
    [TestCase("""{"H":"NormalChat","C":{"nickname":"Momo","msg":"<b>","time":"6"},"E":"51"}""", "Momo <b> 6", Description = "a payload is a success")]
    [TestCase("""{"H":"NormalChat"}""", "  0")]
    [TestCase("""{"H":"NormalChat","E":"168"}""", "login")]
    [TestCase("""{"H":"NormalChat","E":"51"}""", "box")]
    [TestCase("""{"H":"NormalChat","C":"{\"time\":{}}"}""", "")]
    [TestCase("""{"H":"CheckConnect"}""", "login here")]
    [TestCase("""{"H":"System.Console","C":"{}"}""", "")]
    [TestCase("""{"C":"{}"}""", "")]
    [TestCase("[]", "")]
    public void An_envelope_reaches_its_message(string text, string happens)
    {
        var all = new List<string>();
        NormalChat.Came += chat => all.Add($"{chat.nickname} {chat.msg} {chat.time}");
        Nets.GAME_CHATTING.SocketLoginAction = () => all.Add("login here");
        // Read gives null for text that is no envelope, such as "[]".
        Wire.Read<WebSocketHandler>(text)?.handle(() => all.Add("login"));
        Seconds(0.1f);
        if (Loop.Scenes.Get<PopupMessage>() != null) all.Add("box");
        Assert.That(string.Join(", ", all), Is.EqualTo(happens));
    }

    [Test]
    public async Task A_lost_connection_comes_back_by_itself()
    {
        // Both servers use the same accounts file, so the second one still knows the player.
        string accounts = Path.Combine(FileInOutput.Folder, "accounts.db");
        await ServeFrom(accounts);
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        var heard = new List<string>();
        int logins = 0;
        NormalConnect.Came += _ => logins++;
        NormalChat.Came += chat => heard.Add($"{chat.nickname}: {chat.msg}");
        Loop.Scenes.Root.Add<Keeper>();
        Until(() => logins == 1, "the first login");
        NormalChat.REQ("Is \"anybody\" here? 灯");
        Until(() => heard.Count == 1, "one's own line");

        // The port must be noted before the server is gone, since the game will look for the next
        // one there.
        int port = Server.Address.Port;
        await Server.DisposeAsync();
        Until(() => !Nets.IsOpenGameChatting, "the loss");
        Seconds(20);
        await ServeFrom(accounts, port);
        Until(() => logins == 2, "the second login");
        NormalChat.REQ("Still here.");
        Until(() => heard.Count == 2, "the next line");
        Assert.That(heard, Is.EqualTo(new[] { "Aladdin: Is \"anybody\" here? 灯", "Aladdin: Still here." }));

        Nets.ResetGameChatting();
        // A minute is far longer than the time the game needed to come back, so staying closed
        // shows that StayOpen gives up after a reset.
        Seconds(60);
        Assert.That(Nets.IsOpenGameChatting, Is.False, "closed on purpose");
    }

    sealed class Keeper : Component
    {
        protected override void OnShow() => Start(Nets.GAME_CHATTING.StayOpen());
    }
}
