namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that signs in to the clan chat. The game also receives it when another member signs in.</summary>
public sealed class Connect : WebSocketMessage<Connect>
{
    /// <summary>Number of players who have applied for membership.</summary>
    public int c_w { get; set; }

    public OldChatData[] c_h { get; set; } = [];

    /// <summary>Nicknames of the members who are online.</summary>
    public string[] c_m_l { get; set; } = [];

    /// <summary>Nickname of another member who has just signed in. The other values are empty then.</summary>
    public string nickname { get; set; } = "";

    public static void REQ() => Nets.CLAN_CHATTING.Send(nameof(Connect), new { nickname = UserData.Instance.Nickname });

    /// <summary>
    /// Without a clan, the player was sent off while the connection was broken. <see cref="Http.ClanInfo"/> tells him.
    /// </summary>
    public override void Failed(ErrorCode error)
    {
        if (error == ErrorCode.NoClan) ClanChat.ReportDoubt();
        else base.Failed(error);
    }

    public sealed class OldChatData
    {
        public int kind { get; set; }
        public string nickname { get; set; } = "";
        public string msg { get; set; } = "";
        public string data { get; set; } = "";
        public long time { get; set; }
    }
}
