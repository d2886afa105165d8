namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Tells whether the server still knows the player.</summary>
public sealed class CheckConnect : WebSocketMessage
{
    public bool connect { get; set; }

    public override void Succeeded()
    {
        if (!connect) Nets.GAME_CHATTING.SocketLoginAction();
    }
}
