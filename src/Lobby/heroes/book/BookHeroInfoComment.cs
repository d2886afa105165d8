/*
 * Fills one row of the review list and passes its taps on to the BookHeroCommentPanel above it.
 * SetData must run before any tap, since the handlers use the note it stores. A row with
 * isScanInfo set ignores selecting, voting and deleting, and so never looks for a panel.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>A review with its author, date and votes.</summary>
public sealed class BookHeroInfoComment : Screen
{
    const float Tilt = 0.3f;

    Review? commentData;
    bool isScanInfo;

    public required Image CommentBox { get; set; }
    public required Label Nickname { get; set; }
    public required Label Date { get; set; }
    public required Label Comment { get; set; }
    public required Label UpCount { get; set; }
    public required Label DownCount { get; set; }
    public required SceneObject RecommendUp { get; set; }
    public required SceneObject RecommendDown { get; set; }
    public required SceneObject DeleteButton { get; set; }
    public required SceneObject DetailButton { get; set; }

    BookHeroCommentPanel Panel => Object.GetAbove<BookHeroCommentPanel>()!;

    /// <param name="isScanInfo">Whether the review is only shown as the source of copied equipment, and can't be touched.</param>
    public void SetData(Review note, bool isSelected, bool isScanInfo)
    {
        // Compared before the new note is stored. A redraw of the same note skips fitting the text
        // and only updates votes and selection.
        if (note != commentData) DetailButton.Active = !Comment.Fit(note.msg);
        (commentData, this.isScanInfo) = (note, isScanInfo);
        bool isOwn = BookHeroCommentPanel.IsOwn(note);
        (Nickname.Text, Nickname.Color) = (note.nickname, Interface.Palette[isOwn ? "redD" : "ink"]);
        // A time without a zone is read as UTC and shown as local time: 20:00 falls on the next
        // day at UTC+9. An unreadable one leaves the label empty.
        Date.Text = DateTime.TryParse(note.wrtime, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var written)
            ? written.ToString("M", Lang.Notation)
            : "";
        UpCount.Show(note.like);
        DownCount.Show(note.unlike);
        (RecommendUp.Active, RecommendDown.Active, DeleteButton.Active) = (note.recommend == 1, note.recommend == 2, isOwn && !isScanInfo);
        CommentBox.Sprite = Resources.Load<Sprite>(isSelected ? "book/note_on" : "book/note");
        // Derived from the number of the note, so that its tilt survives redrawing: seq 13 gives
        // 13 % 5 - 2 = 1, hence 0.3.
        CommentBox.Object.Transform.Euler = new(0, 0, Tilt * (note.seq % 5 - 2));
    }

    public void OnClickComment()
    {
        if (!isScanInfo) Panel.OnClickComment(commentData!);
    }

    public void OnClickUp()
    {
        if (!isScanInfo) Panel.OnClickUp(commentData!);
    }

    public void OnClickDown()
    {
        if (!isScanInfo) Panel.OnClickDown(commentData!);
    }

    public void OnClickDelete()
    {
        if (!isScanInfo) Panel.OnClickDeleteComment(commentData!);
    }

    public void OnClickDetailButton()
    {
        // Selects the note first; with isScanInfo this does nothing, but the full text still
        // opens.
        OnClickComment();
        BookCommentDetailPopup.SHOW(commentData!.msg);
    }
}
