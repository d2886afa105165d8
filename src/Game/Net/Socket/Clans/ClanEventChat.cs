using System.Text;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message with news for the clan chat.</summary>
public sealed class ClanEventChat : ClanMessage<ClanEventChat>
{
    /// <summary>Details of the news, as Base64 text.</summary>
    public string data { get; set; } = "";

    public static void REQ(string text) =>
        Nets.CLAN_CHATTING.Send(nameof(ClanEventChat),
            new { data = Convert.ToBase64String(Encoding.UTF8.GetBytes(text)) });
}
