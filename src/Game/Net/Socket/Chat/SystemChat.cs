using System.Globalization;
using System.Text;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>Message with news for the public chat, such as a rare reward or equipment that a player shows.</summary>
public sealed class SystemChat : WebSocketMessage<SystemChat>
{
    public int kind { get; set; }
    public string nickname { get; set; } = "";

    /// <summary>Details of the news, as Base64 text.</summary>
    public string data { get; set; } = "";

    public int time { get; set; }

    public static void REQ(int kind, string text) => Nets.GAME_CHATTING.Send(nameof(SystemChat),
        new ChatNews(kind.ToString(CultureInfo.InvariantCulture), UserData.Instance.Nickname,
            Convert.ToBase64String(Encoding.UTF8.GetBytes(text))));
}
