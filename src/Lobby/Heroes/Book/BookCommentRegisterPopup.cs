/*
 * Shows a form in which the player writes a review of a hero or a lineup, with the most popular
 * review as an example. SHOW activates the popup and hands over to Open, which resets the texts
 * and requests that example; ShowBest fills it in when the reply arrives. Two phrase pickers, good
 * and bad, can replace the typed text with a ready-made phrase. OnClickYes checks and sends the
 * text, and the popup closes only in the callback of Send. The click handlers rely on fields that
 * Open sets, so SHOW has to come first.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Popup for writing a review. It shows the most popular review as an example.</summary>
public sealed class BookCommentRegisterPopup : Screen
{
    ReviewPhrases? good, bad;
    Action written = delegate { };
    ReviewSubject? subject;
    string bestCommentString = "";
    /// <summary>
    /// Number of the latest opening, raised by Open, by which a late reply about an earlier subject
    /// is recognised.
    /// </summary>
    int load;

    public required Label UnitName { get; set; }
    public required Label BestCommentWriter { get; set; }
    public required Label BestComment { get; set; }
    public required SceneObject BestCommentDetailButton { get; set; }
    public required Label CommentTextDesc { get; set; }
    public required TextInput CommentText { get; set; }
    public required SceneObject Good { get; set; }
    public required SceneObject Bad { get; set; }
    public required Portrait Hero { get; set; }

    /// <summary>Opens the popup for writing a review.</summary>
    /// <param name="written">Called when the review is saved. Until then the popup stays open and keeps the
    /// text.</param>
    public static void SHOW(ReviewSubject subject, Action written)
    {
        if (UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.BOOK_COMMENT_REGIST) is not { } popup) return;
        popup.Active = true;
        popup.Get<BookCommentRegisterPopup>()!.Open(subject, written);
    }

    public void OnClickGoodPrev() => good!.Turn(-1);

    public void OnClickGoodNext() => good!.Turn(1);

    public void OnClickGoodDesc() => CommentText.Text = good!.Now;

    public void OnClickBadPrev() => bad!.Turn(-1);

    public void OnClickBadNext() => bad!.Turn(1);

    public void OnClickBadDesc() => CommentText.Text = bad!.Now;

    public void OnclickCommentDetail() => BookCommentDetailPopup.SHOW(bestCommentString);

    public void OnClickYes()
    {
        string text = CommentText.Text.Trim();
        // Text that fails the check isn't sent, and the popup stays open with it.
        if (!WritableText.Check(text)) return;
        subject!.Send(text, WhileAlive(() =>
        {
            // Closes before the callback runs, because the callback may show a message of its own.
            Close();
            written();
        }));
    }

    public new void Close() => Object.Get<Popup>()!.Leave();

    protected override void OnCreate() => Object.Get<Popup>()!.CloseAction = Close;

    void Open(ReviewSubject about, Action told)
    {
        (subject, written) = (about, told);
        StageUnitScript[] units = [.. about.Heroes.Select(id => StageUnitScript.GET(id)!)];
        UnitName.Text = $"[{string.Join(Lang.GET_COMMA_WITH_SPACE(), units.Select(unit => unit.name))}]";
        // The middle hero stands for the lineup: index 2 of five, or index 0 for a single hero.
        Hero.Figure = units[units.Length / 2].template;
        BestCommentWriter.Text = Lang.MSG("LOADING_COMMENT2");
        BestComment.Text = Lang.MSG("LOADING_COMMENT1");
        CommentTextDesc.Text = Lang.MSG(about.Wish);
        CommentText.Text = "";
        bestCommentString = "";
        BestCommentDetailButton.Active = false;
        var kind = about.IsLineup ? ReviewMacroScript.Kind.Lineup : ReviewMacroScript.Kind.Hero;
        good = new(Good.Part<Label>("Text/Words"), kind, ReviewMacroScript.MacroKind.Good);
        bad = new(Bad.Part<Label>("Text/Words"), kind, ReviewMacroScript.MacroKind.Bad);
        good.Turn(0);
        bad.Turn(0);
        int asked = ++load;
        about.RequestBest(WhileAlive((TopReview reply) =>
        {
            // If the popup was opened for one hero (1) and then for another (2), the first reply
            // still holds 1 and is dropped. A failed reply leaves the loading texts in place.
            if (asked == load && reply.IsSucceed()) ShowBest(reply.nickname, reply.msg);
        }));
        CommentText.Offer();
    }

    void ShowBest(string nickname, string msg)
    {
        bool isThere = nickname != "";
        bestCommentString = isThere ? msg : "";
        BestCommentWriter.Text = isThere
            ? Lang.Format("BEST_COMMENT_WRITER", nickname)
            : Lang.MSG("NO_REVIEW_MESSAGE1");
        // Fit also writes the text, so it must stay on the left of &&: otherwise the message for a
        // missing review would never appear. The button is shown only for a real review that
        // doesn't fit.
        BestCommentDetailButton.Active = !BestComment.Fit(isThere ? msg : Lang.MSG("NO_REVIEW_MESSAGE2")) && isThere;
    }
}
