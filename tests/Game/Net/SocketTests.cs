using Fablemarch.Game.Net.WebSocket;

namespace Fablemarch.Game.Tests;

public sealed class SocketTests : OnlineBed
{
    [TestCase("""{"H":"NormalChat","C":"{\"nickname\":\"Momo\",\"msg\":\"灯\",\"time\":5}"}""", "Momo 灯 5")]
    [TestCase("""{"H":"NormalChat","C":{"nickname":"Momo","msg":"<b>","time":"6"},"E":"51"}""", "Momo <b> 6", Description = "a payload is a success")]
    [TestCase("""{"H":"NormalChat"}""", "  0")]
    [TestCase("""{"H":"NormalChat","E":"168"}""", "login")]
    [TestCase("""{"H":"NormalChat","E":"51"}""", "box")]
    [TestCase("""{"H":"NormalChat","E":"0"}""", "box", Description = "a fault of the server")]
    [TestCase("""{"H":"NormalChat","C":"{\"time\":{}}"}""", "")]
    [TestCase("""{"H":"CheckConnect"}""", "login here")]
    [TestCase("""{"H":"System.Console","C":"{}"}""", "")]
    [TestCase("""{"C":"{}"}""", "")]
    [TestCase("[]", "")]
    public void Message_reaches_its_handler(string text, string happens)
    {
        var all = new List<string>();
        NormalChat.Received += chat => all.Add($"{chat.nickname} {chat.msg} {chat.time}");
        Nets.GAME_CHATTING.SocketLoginAction = () => all.Add("login here");
        MessageJson.Read<WebSocketHandler>(text)?.handle(() => all.Add("login"));
        Seconds(0.1f);
        if (Loop.Scenes.Get<PopupMessage>() != null) all.Add("box");
        Assert.That(string.Join(", ", all), Is.EqualTo(happens));
    }

    [Test]
    public void Changing_the_account_closes_the_old_connections()
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        Until(() => Nets.IsOpenGameChatting, "the connection of the chat");
        var (talk, party) = (Nets.GAME_CHATTING, Nets.CONQUEST);
        party.Open();
        Until(() => party.IsOpen, "the connection of the conquest party");
        Nets.Reset();
        Seconds(60);
        Assert.That((talk.IsOpen, party.IsOpen), Is.EqualTo((false, true)), "only the chat connection is closed");
        GameEnd.DestorySingletonAndGameStart(false);
        Assert.That((party.IsOpen, Nets.CONQUEST == party), Is.EqualTo((false, false)));
    }
}
