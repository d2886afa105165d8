namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message with a prepared phrase in the public chat. All players see the phrase in their own language.
/// </summary>
public sealed class NormalMacroChat : WebSocketMessage<NormalMacroChat>
{
    public string nickname { get; set; } = "";

    /// <summary>Number of the prepared phrase.</summary>
    public string msg { get; set; } = "";

    /// <inheritdoc cref="ClanMessage{T}.time"/>
    public int time { get; set; }

    public static void REQ(int macro) => Nets.GAME_CHATTING.Send(nameof(NormalMacroChat), new ChosenPhrase(macro));
}
