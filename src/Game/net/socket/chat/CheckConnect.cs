namespace Fablemarch.Game.Net.WebSocket;

/// <summary>The server tells whether it still knows who this is.</summary>
public sealed class CheckConnect : WebSocketMessage
{
    public bool connect { get; set; }

    public override void Succeeded()
    {
        if (!connect) Nets.GAME_CHATTING.SocketLoginAction();
    }
}
