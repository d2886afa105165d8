namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message with a part of a battle's log, for players who watch another player's battle.</summary>
public sealed class BattleLog : WebSocketMessage<BattleLog>
{
    /// <summary>Nickname of the player who fights the battle.</summary>
    public string nickname { get; set; } = "";

    /// <summary>Number of characters of the log that come before this part.</summary>
    public int from { get; set; }

    /// <summary>Text of this part of the log. It contains only complete records.</summary>
    public string battle_log { get; set; } = "";

    /// <summary>Sends new entries of the battle log to the server, for spectators.</summary>
    /// <param name="begins">Whether a new battle starts. The server forgets the last one then.</param>
    public static void REQ(string battle_log, bool begins = false) =>
        Nets.GAME_CHATTING.Send(nameof(BattleLog), new { battle_log, begins });

    /// <summary>Requests the log of another player's battle, from the first character that is not yet known.</summary>
    public static void Follow(string host, int known) =>
        Nets.GAME_CHATTING.Send(nameof(BattleLog), new { host, known });

    /// <summary>Ignores a failure, because the battle itself doesn't depend on its viewers.</summary>
    public override void Failed(ErrorCode error) { }
}
