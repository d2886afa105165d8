/*
 * Carries a prepared phrase through the clan chat as its number, sent as an integer but received
 * as text.
 */
namespace Fablemarch.Game.Net.WebSocket;

public sealed class ClanMacroChat : ClanMessage<ClanMacroChat>
{
    /// <summary>Number of the prepared phrase.</summary>
    public string msg { get; set; } = "";

    public static void REQ(int macro) => Nets.CLAN_CHATTING.Send(nameof(ClanMacroChat), new ChosenPhrase(macro));
}
