using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Notification about news in the chat, which are automatic messages about other players. It slides out from below the
/// top bar and back again. The next one replaces it. A touch opens the chat.
/// </summary>
public sealed class ChattingAlarm : Screen
{
    const float TextMargin = 30; // Width of the background beside its text, left and right together.

    TweenPlayer player = null!;

    public required Label AlramText { get; set; }

    public required Rect BackImage { get; set; }

    public void Show(ChatData line)
    {
        Object.Active = true; // Runs OnCreate, which the lines below need.
        SetText(line.kind is Kind.Info or Kind.TreasureShipListRefresh or Kind.TreasureShipSpecialList
            ? Lang.Format("CHATTING_SYSTEM_NICKNAME", Lang.Escape(line.nickname), line.contents)
            : Lang.Format("CHATTING_NEWS_NICKNAME", Lang.Escape(line.nickname), line.contents));
        player.Play("on");
    }

    public void OpenChat() => ChattingPopupManager.Instance.OnChattingPanel();

    public void SetText(string text)
    {
        AlramText.Text = text;
        BackImage.Size =
            BackImage.Size with { X =
                MathF.Min(AlramText.Measure().X + TextMargin, Object.Get<Rect>()!.Size.X - TextMargin) };
    }

    protected override void OnCreate() => player = Object.Get<TweenPlayer>()!;

    protected override void OnFrame()
    {
        if (player.Ended) Object.Active = false;
    }
}
