namespace Fablemarch.Lobby;

/// <summary>Shows the whole text of a review that is too long for its row.</summary>
public sealed class BookCommentDetailPopup : Screen
{
    const float BubbleMargin = 60; // Height of the speech bubble above and below its text together.

    public required Rect Bubble { get; set; }
    public required Label TalkMsg { get; set; }

    public static void SHOW(string text)
    {
        if (UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.BOOK_COMMENT_DETAIL) is not { } popup) return;
        popup.Active = true;
        popup.Get<BookCommentDetailPopup>()!.Write(text);
    }

    public new void Close() => Object.Active = false;

    void Write(string text)
    {
        TalkMsg.Text = text;
        Bubble.Size = new(Bubble.Size.X, TalkMsg.Measure(TalkMsg.Rect.Size.X).Y + BubbleMargin);
    }
}
