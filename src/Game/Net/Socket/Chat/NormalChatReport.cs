using System.Globalization;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// Message that reports a line of the public chat or the clan's to the operators. The player doesn't see its writer's
/// lines for the rest of the day.
/// </summary>
public sealed class NormalChatReport : WebSocketMessage<NormalChatReport>
{
    /// <summary>The writer who has been reported.</summary>
    public string nickname { get; set; } = "";

    public static void REQ(string nickname, int time) =>
        Nets.GAME_CHATTING.Send(nameof(NormalChatReport),
            new { nickname, time = time.ToString(CultureInfo.InvariantCulture) });

    public override void Succeeded()
    {
        base.Succeeded();
        PopupMessage.MSG_TOP_PARENT("", Lang.MSG("CHATTING_DECLARE_OK"), true, null);
    }
}
