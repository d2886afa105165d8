namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message from the server that another member of the clan went offline.</summary>
public sealed class ExitMember : WebSocketMessage<ExitMember>
{
    public string nickname { get; set; } = "";
}
