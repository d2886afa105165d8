namespace Fablemarch.Lobby;

/// <summary>The button to the league, with the player's grade and points.</summary>
public sealed class LeagueCard : Component
{
    public required Image LeagueGrade { get; set; }
    public required Label Points { get; set; }

    protected override void OnShow()
    {
        int points = UserRecord.Instance.LeagueWP;
        LeagueGrade.Sprite = UserRecord.LEAGUE_GRADE_XS(points);
        Points.Text = Lang.FORMAT("SQUARE_LEAGUE", points);
    }
}
