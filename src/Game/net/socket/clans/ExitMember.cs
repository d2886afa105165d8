namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A member went offline. Only the server sends it.</summary>
public sealed class ExitMember : WebSocketMessage<ExitMember>
{
    public string nickname { get; set; } = "";
}
