namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message from the server that the player's application to a clan was accepted or rejected.</summary>
public sealed class ClanAnswer : WebSocketMessage<ClanAnswer>
{
    public string clan_name { get; set; } = "";
    public string clan_master_nickname { get; set; } = "";

    /// <summary>Whether the player now belongs to the clan.</summary>
    public bool joined { get; set; }
}
