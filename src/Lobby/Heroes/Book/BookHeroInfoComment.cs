/*
 * Fills the note for one review and passes taps on it to the BookHeroCommentPanel above it, which
 * does the selecting, voting and deleting. The same component serves as a row of the list and as
 * the note for the source of copied equipment, where isScanInfo blocks those actions. SetData must
 * run before a tap is handled, since the handlers use the review it stores.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>A review with its author, date and votes.</summary>
public sealed class BookHeroInfoComment : Screen
{
    const float TiltDegrees = 0.3f; // Reviews are tilted by up to twice this angle to the left or right.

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

    /// <summary>Shows a review.</summary>
    /// <param name="isScanInfo">Whether the review is only shown as the source of copied equipment, and can't be
    /// touched.</param>
    public void SetData(Review review, bool isSelected, bool isScanInfo)
    {
        // Must precede the assignment below, which would make the comparison always false. Votes
        // change the counts in the same Review object, so the text needn't be fitted again then.
        if (review != commentData) DetailButton.Active = !Comment.Fit(review.msg);
        (commentData, this.isScanInfo) = (review, isScanInfo);
        bool isOwn = BookHeroCommentPanel.IsOwn(review);
        Nickname.Text = isOwn ? Lang.Format("REVIEW_OWN", review.nickname) : review.nickname;
        Nickname.Color = Interface.Palette[isOwn ? "redD" : "ink"];
        // A time without a zone is read as UTC and converted to local time, so 23:30 appears as
        // the next day at UTC+2. An unreadable time leaves the label empty.
        Date.Text = DateTime.TryParse(review.wrtime, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal,
            out var written)
            ? written.ToString("M", Lang.Notation)
            : "";
        UpCount.Show(review.like);
        DownCount.Show(review.unlike);
        // 1 and 2 match VoteUp and VoteDown in the panel; 0, no vote, hides both marks.
        RecommendUp.Active = review.recommend == 1;
        RecommendDown.Active = review.recommend == 2;
        DeleteButton.Active = isOwn && !isScanInfo;
        CommentBox.Sprite = Resources.Load<Sprite>(isSelected ? "book/note_on" : "book/note");
        // Derived from seq, so a review keeps its tilt whenever its row is refilled: seq 9 gives 4
        // - 2 = 2, thus 0.6 degrees.
        CommentBox.Object.Transform.Euler = new(0, 0, TiltDegrees * (review.seq % 5 - 2));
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
        // Selects the review too, except on the note for copied equipment, where just the popup
        // opens.
        OnClickComment();
        BookCommentDetailPopup.SHOW(commentData!.msg);
    }
}
