using System.Text;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>News for one's company.</summary>
public sealed class ClanEventChat : ClanMessage<ClanEventChat>
{
    /// <summary>What it is about, as text in Base64.</summary>
    public string data { get; set; } = "";

    public static void REQ(string text) => Nets.CLAN_CHATTING.Send(nameof(ClanEventChat), new { data = Convert.ToBase64String(Encoding.UTF8.GetBytes(text)) });
}
