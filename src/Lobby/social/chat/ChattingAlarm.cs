using static Fablemarch.Lobby.ChattingPopupManager;

namespace Fablemarch.Lobby;

/// <summary>News of others, on a slip that comes out from under the button and goes back. The next one takes its place.</summary>
public sealed class ChattingAlarm : Component
{
    const float Margin = 30;

    TweenPlayer player = null!;

    public required Label AlramText { get; set; }

    public required Rect BackImage { get; set; }

    public void Show(ChatData line)
    {
        Object.Active = true; // It is created with this.
        SetText(line.kind is Kind.Info or Kind.TreasureShipListRefresh or Kind.TreasureShipSpecialList
            ? Lang.FORMAT("CHATTING_SYSTEM_NICKNAME", Lang.ESCAPED(line.nickname), line.contents)
            : Lang.FORMAT("CHATTING_NEWS_NICKNAME", Lang.ESCAPED(line.nickname), line.contents));
        player.Play("on");
    }

    public void SetText(string text)
    {
        AlramText.Text = text;
        BackImage.Size = BackImage.Size with { X = MathF.Min(AlramText.Measure().X + Margin, Object.Get<Rect>()!.Size.X - Margin) };
    }

    protected override void OnCreate() => player = Object.Get<TweenPlayer>()!;

    protected override void OnFrame()
    {
        if (player.Ended) Object.Active = false;
    }
}
