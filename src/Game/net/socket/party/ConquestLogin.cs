namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Opens the talk of a party.</summary>
public sealed class ConquestLogin : WebSocketMessage<ConquestLogin>
{
    public static void REQ() => Nets.CONQUEST.Send(nameof(ConquestLogin), new { nickname = UserData.Instance.Nickname });
}
