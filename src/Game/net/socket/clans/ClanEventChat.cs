using System.Text;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>News in the clan chat.</summary>
public sealed class ClanEventChat : ClanMessage<ClanEventChat>
{
    /// <summary>Details as text in Base64.</summary>
    public string data { get; set; } = "";

    public static void REQ(string text) => Nets.CLAN_CHATTING.Send(nameof(ClanEventChat), new { data = Convert.ToBase64String(Encoding.UTF8.GetBytes(text)) });
}
