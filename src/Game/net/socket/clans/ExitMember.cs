namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A member is no longer there. Only the server says so.</summary>
public sealed class ExitMember : WebSocketMessage<ExitMember>
{
    public string nickname { get; set; } = "";
}
