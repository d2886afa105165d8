namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Deeds of a battle that others watch.</summary>
public sealed class BattleLog : WebSocketMessage<BattleLog>
{
    /// <summary>Whose battle it is.</summary>
    public string nickname { get; set; } = "";

    /// <summary>So many letters of the battle came before these.</summary>
    public int from { get; set; }

    /// <summary>Records, each with its end.</summary>
    public string battle_log { get; set; } = "";

    /// <param name="begins">Nobody need know of the battle before.</param>
    public static void REQ(string battle_log, bool begins = false) => Nets.GAME_CHATTING.Send(nameof(BattleLog), new { battle_log, begins });

    /// <summary>Asks for somebody's battle, without the letters that one has already.</summary>
    public static void Follow(string host, int known) => Nets.GAME_CHATTING.Send(nameof(BattleLog), new { host, known });

    /// <summary>A battle goes on without those who watch it.</summary>
    public override void Failed(ErrorCode error) { }
}
