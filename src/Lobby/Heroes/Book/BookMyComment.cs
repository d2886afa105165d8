/*
 * Fills a row with one of the player's own reviews: its date, heroes, text and votes, and the
 * action to run on a tap.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Row for one of the player's own reviews.</summary>
public sealed class BookMyComment : Component
{
    public required Label RegisterDate { get; set; }
    public required SceneObject Faces { get; set; }
    public required Label Comment { get; set; }
    public required Label RecommendCount { get; set; }
    public required Label NotRecommendCount { get; set; }

    /// <summary>Label with the hero's name. Null in rows about a lineup.</summary>
    public Label? HeroName { get; set; }

    public void SetData(Review review, Action open)
    {
        RegisterDate.Text = DateTime.TryParse(review.wrtime, CultureInfo.InvariantCulture,
            DateTimeStyles.AssumeUniversal, out var written)
            ? written.ToString("d", Lang.Notation)
            : "";
        // The row's layout sets the number of faces, so the review needs at least as many heroes,
        // or the index fails.
        for (int i = 0; i < Faces.Children.Count; i++)
            BookAnalyticsPanel.ShowFace(Faces.Children[i], review.Heroes[i].id);
        // Without a label the right side isn't evaluated, so lineup rows skip this lookup.
        HeroName.OrNull()?.Text = StageUnitScript.GET(review.Heroes[0].id)!.name;
        Comment.Fit(review.msg);
        RecommendCount.Show(review.like);
        NotRecommendCount.Show(review.unlike);
        // Assigned rather than added, so a refilled row runs only the latest action.
        Object.Get<Button>()!.Tapped = open;
    }
}
