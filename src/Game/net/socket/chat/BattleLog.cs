namespace Fablemarch.Game.Net.WebSocket;

/// <summary>A part of a battle log for players who watch the battle.</summary>
public sealed class BattleLog : WebSocketMessage<BattleLog>
{
    /// <summary>The player whose battle it is.</summary>
    public string nickname { get; set; } = "";

    /// <summary>Number of characters of the log before this part.</summary>
    public int from { get; set; }

    /// <summary>Complete records of the log.</summary>
    public string battle_log { get; set; } = "";

    /// <param name="begins">Whether a new battle starts. The server forgets the last one then.</param>
    public static void REQ(string battle_log, bool begins = false) => Nets.GAME_CHATTING.Send(nameof(BattleLog), new { battle_log, begins });

    /// <summary>Requests a player's battle, without the characters that are known already.</summary>
    public static void Follow(string host, int known) => Nets.GAME_CHATTING.Send(nameof(BattleLog), new { host, known });

    /// <summary>A failure is ignored: the battle doesn't depend on its viewers.</summary>
    public override void Failed(ErrorCode error) { }
}
