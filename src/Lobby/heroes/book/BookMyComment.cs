/*
 * Fills a row with the date, heroes, text and votes of a review, and leaves the reaction to a tap
 * to the caller.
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

    /// <summary>Only rows for a single hero have room for his name.</summary>
    public Label? HeroName { get; set; }

    public void SetData(Review note, Action open)
    {
        RegisterDate.Text = DateTime.TryParse(note.wrtime, CultureInfo.InvariantCulture, DateTimeStyles.AssumeUniversal, out var written)
            ? written.ToString("d", Lang.Notation)
            : "";
        // The row's layout sets the number of faces, so the note must name at least as many
        // heroes.
        for (int i = 0; i < Faces.Children.Count; i++) BookAnalyticsPanel.ShowFace(Faces.Children[i], note.Heroes[i].id);
        HeroName.OrNull()?.Text = StageUnitScript.GET(note.Heroes[0].id)!.name;
        Comment.Fit(note.msg);
        RecommendCount.Show(note.like);
        NotRecommendCount.Show(note.unlike);
        // Assigned, not added, so a row filled again opens only its latest note.
        Object.Get<Button>()!.Tapped = open;
    }
}
