namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Opens the talk of all. The answer tells what was said in the last two hours.</summary>
public sealed class NormalConnect : WebSocketMessage<NormalConnect>
{
    /// <summary>All lines, those of people, and news.</summary>
    public RecentData[] t_h { get; set; } = [];

    public RecentData[] n_h { get; set; } = [];

    public RecentData[] s_h { get; set; } = [];

    public static void REQ() => Nets.GAME_CHATTING.Send(nameof(NormalConnect), new { nickname = UserData.Instance.Nickname });

    public sealed class RecentData
    {
        public string nickname { get; set; } = "";
        public int kind { get; set; }
        public string msg { get; set; } = "";
        public string data { get; set; } = "";
        public int time { get; set; }
    }
}
