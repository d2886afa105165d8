namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message that tells whether the server still knows the player in the public chat. If not, the game signs in again.
/// </summary>
public sealed class CheckConnect : WebSocketMessage
{
    public bool connect { get; set; }

    public override void Succeeded()
    {
        if (!connect) Nets.GAME_CHATTING.SocketLoginAction();
    }
}
