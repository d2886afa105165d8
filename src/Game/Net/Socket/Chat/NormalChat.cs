namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message with a line that a player has typed in the public chat. The sender receives it, too.</summary>
public sealed class NormalChat : WebSocketMessage<NormalChat>
{
    public string nickname { get; set; } = "";
    public string msg { get; set; } = "";
    public int time { get; set; }

    /// <inheritdoc cref="ClanChat.Refused"/>
    public static event Action<string?> Refused = delegate { };

    public static void REQ(string msg) => Nets.GAME_CHATTING.Send(nameof(NormalChat), new TypedLine(msg));

    public override void Failed(ErrorCode error)
    {
        Refused((Sent as TypedLine)?.msg);
        base.Failed(error);
    }

    internal static void ResetStatics() => Refused = delegate { };
}
