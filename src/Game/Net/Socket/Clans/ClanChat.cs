namespace Fablemarch.Game.Net.WebSocket;

public sealed class ClanChat : ClanMessage<ClanChat>
{
    /// <summary>
    /// Raised when the server has refused a message in the clan chat. The player may have left the clan.
    /// </summary>
    public static event Action Doubted = delegate { };

    public string msg { get; set; } = "";

    public static void REQ(string msg) => Nets.CLAN_CHATTING.Send(nameof(ClanChat), new TypedLine(msg));

    /// <summary>
    /// Raised when the server has refused a line that the player has typed. The text is null if an older server doesn't
    /// tell which line.
    /// </summary>
    public static event Action<string?> Refused = delegate { };

    public override void Failed(ErrorCode error)
    {
        Refused((Sent as TypedLine)?.msg);
        base.Failed(error);
    }

    internal static void ReportDoubt() => Doubted();

    internal static void ResetStatics() => (Doubted, Refused) = (delegate { }, delegate { });
}
