namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message from the server that the player's application to a clan was accepted or rejected.</summary>
public sealed class ClanAnswer : WebSocketMessage<ClanAnswer>
{
    /// <summary>Name of the clan that the player now belongs to; empty if he was rejected.</summary>
    public string clan_name { get; set; } = "";

    public string clan_master_nickname { get; set; } = "";
}
