namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message that signs in to the public chat. The reply contains the lines of the last two hours.</summary>
public sealed class NormalConnect : WebSocketMessage<NormalConnect>
{
    /// <summary>Recent chat lines of all kinds.</summary>
    public RecentData[] t_h { get; set; } = [];

    /// <summary>Recent chat lines that players have written.</summary>
    public RecentData[] n_h { get; set; } = [];

    /// <summary>Recent news, which the server has written.</summary>
    public RecentData[] s_h { get; set; } = [];

    public static void REQ() =>
        Nets.GAME_CHATTING.Send(nameof(NormalConnect), new { nickname = UserData.Instance.Nickname });

    public sealed class RecentData
    {
        public string nickname { get; set; } = "";
        public int kind { get; set; }
        public string msg { get; set; } = "";
        public string data { get; set; } = "";
        public int time { get; set; }
    }
}
