namespace Fablemarch.Game.Net.WebSocket;

/// <summary>One deed of a battle that others watch.</summary>
public sealed class BattleLog : WebSocketMessage<BattleLog>
{
    public string battle_log { get; set; } = "";

    public static void REQ(string battle_log) => Nets.GAME_CHATTING.Send(nameof(BattleLog), new { battle_log });

    /// <summary>A battle goes on without those who watch it.</summary>
    public override void Failed(string error) { }
}
