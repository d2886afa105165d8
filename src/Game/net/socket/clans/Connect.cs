namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Opens the talk of one's company; later it tells who else has come.</summary>
public sealed class Connect : WebSocketMessage<Connect>
{
    /// <summary>How many wait to join.</summary>
    public int c_w { get; set; }

    public OldChatData[] c_h { get; set; } = [];

    /// <summary>Who is there.</summary>
    public string[] c_m_l { get; set; } = [];

    /// <summary>Set when it is about a member who has just come, and about nothing else.</summary>
    public string nickname { get; set; } = "";

    public static void REQ() => Nets.CLAN_CHATTING.Send(nameof(Connect), new { nickname = UserData.Instance.Nickname });

    public sealed class OldChatData
    {
        public int kind { get; set; }
        public string nickname { get; set; } = "";
        public string msg { get; set; } = "";
        public string data { get; set; } = "";
        public long time { get; set; }
    }
}
