namespace Fablemarch.Lobby;

/// <summary>The button to the league, with the player's grade and points.</summary>
public sealed class LeagueCard : Component
{
    public required Image LeagueGrade { get; set; }
    public required Label Points { get; set; }

    int? shown; // The points on the label.

    protected override void OnShow() => shown = null;

    /// <summary>Updates the points, which also change when a new season begins.</summary>
    protected override void OnFrame()
    {
        int points = UserRecord.Instance.LeagueWP;
        if (shown == points) return;
        shown = points;
        LeagueGrade.Sprite = UserRecord.LEAGUE_GRADE_XS(points);
        Points.Text = Lang.Format("SQUARE_LEAGUE", points);
    }
}
