/*
 * Fills one row of the chat list and passes its clicks on: to the panel, which remembers the line
 * chosen for reporting, or to the manager, which opens what the line is about.
 */
using System.Globalization;
using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby;

/// <summary>A line in the chat panel. A touch on the name offers to report the player.</summary>
public sealed class GameChat : Screen
{
    ChatData chatData = null!;

    public required Label Name { get; set; }

    /// <summary>
    /// Tags work except in lines of kind Normal; ClanChatting escapes typed clan text beforehand.
    /// </summary>
    public required Label Contents { get; set; }

    public required Label Time { get; set; }

    public required SceneObject Declare { get; set; }

    ChattingPopupPanel Board => Object.GetAbove<ChattingPopupPanel>()!;

    public void SetData(ChatData line, bool mayReport)
    {
        chatData = line;
        Name.Text = line.nickname;
        Name.Color = line.IsOwn ? UIColor.GetColor(UIColor.Color.YELLOW) : Interface.Palette["tan"];
        (Contents.Tags, Contents.Text) = (line.kind != Kind.Normal, line.contents);
        Contents.Color = Interface.Palette[line.IsUnsent ? "ink3" : "cream"];
        // Unsent lines have time 0, which would appear as a time in 1970.
        Time.Text = line.IsUnsent ? Lang.MSG("CHAT_UNSENT") : DateTimeOffset.FromUnixTimeSeconds(line.time).ToLocalTime()
            .ToString("HH:mm", CultureInfo.InvariantCulture);
        (Declare.Active, Time.Object.Active) = (mayReport, !mayReport);
    }

    public void OnClickNickname()
    {
        // A second click on the same name withdraws the offer, because OfferReport toggles.
        if (!chatData.IsOwn && chatData.IsSpoken) Board.OfferReport(chatData);
    }

    public void OnClickDeclare()
    {
        // Null clears the choice, so the time replaces the button on the next redraw.
        Board.OfferReport(null);
        ChattingPopupManager.Instance.OnClickDeclare(chatData);
    }

    public void OnClickChat() => ChattingPopupManager.Open(chatData);
}
