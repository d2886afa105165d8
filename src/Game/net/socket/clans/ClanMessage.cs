/*
 * Adds a nickname to clan messages; T is the message's own class, so each kind has its own
 * Received event.
 */
namespace Fablemarch.Game.Net.WebSocket;

/// <summary>What members say to each other.</summary>
public abstract class ClanMessage<T> : WebSocketMessage<T> where T : ClanMessage<T>
{
    const string TooFast = "51";

    public string nickname { get; set; } = "";

    public override void Failed(string error)
    {
        base.Failed(error);
        if (error != TooFast) ClanChat.Doubt();
    }
}
