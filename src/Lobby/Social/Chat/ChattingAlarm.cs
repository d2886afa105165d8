using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby;

/// <summary>
/// Notification about news in the chat, which are automatic messages about other players. It slides out from below the
/// top bar and back again. The next one replaces it. A touch opens the chat. Where it would cover small buttons or a
/// list, it isn't shown.
/// </summary>
public sealed class ChattingAlarm : Screen
{
    const float TextMargin = 30; // Width of the background beside its text, left and right together.

    const float SmallHeight = 100; // Buttons that are higher than this stay usable below a notification.
    const float ProbeDistance = 40; // Distance between the points where the notification looks for controls.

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
        if (CoversControls()) Object.Active = false;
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

    bool CoversControls()
    {
        var (strip, text) = (Object.Get<Rect>()!.ScreenBox(), BackImage.ScreenBox());
        Interface.LayOutNow();
        for (float x = text.Left; x < text.Right; x += ProbeDistance)
            if (Interface.LaidOutAt(new(x, strip.Center.Y)) is { } control && IsInUse(control)) return true;
        return false;
    }

    static bool IsInUse(SceneObject control)
    {
        if (control.GetAbove<ScrollArea>() != null || control.GetAbove<Toggle>() != null) return true;
        return control.GetAbove<Button>() is { } button
            && button.Object.Get<Rect>()!.ScreenBox().Height < SmallHeight;
    }
}
