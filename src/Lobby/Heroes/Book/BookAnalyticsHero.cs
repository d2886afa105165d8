/*
 * Shows one hero's line in the ranking: BookAnalyticsView works out the rank and passes it to
 * SetData with the reply's row, and the lineup rows share ShowRank.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Row with the statistics of a hero.</summary>
public sealed class BookAnalyticsHero : Component
{
    public required Label Rank { get; set; }
    public required SceneObject HeroFace { get; set; }
    public required Label HeroName { get; set; }
    public required Label Comment { get; set; }
    public required Label Use { get; set; }
    public required Label Win { get; set; }
    public required Label GiveDamage { get; set; }
    public required Label GetDamage { get; set; }

    public void SetData(AnalyticsHeroRankList.Row row, int rank, int sort, Action open)
    {
        ShowRank(Rank, rank);
        BookAnalyticsPanel.ShowFace(HeroFace, row.hero_id);
        // The lookup can't be null here, because ShowHeroes drops rows with unknown heroes first.
        HeroName.Text = StageUnitScript.GET(row.hero_id)!.name;
        Comment.Show(row.vote);
        Use.Show(row.use_rate, Lang.Notation.PercentFormat);
        Win.Show(row.win_rate, Lang.Notation.PercentFormat);
        GiveDamage.Show(row.give_damage, "#,##0");
        GetDamage.Show(row.get_damage, "#,##0");
        // The labels must stay in the order of the sort index, as in ShowHeroes: sort 2 ranks by
        // win_rate and colours Win, the third label.
        BookAnalyticsPanel.HighlightSorted(sort, Comment, Use, Win, GiveDamage, GetDamage);
        Object.Get<Button>()!.Tapped = open;
    }

    /// <summary>
    /// Rank 0 comes from Ranks for a measure of 0 and must be matched before "&lt;= 3", or it would
    /// read "TOP.0".
    /// </summary>
    internal static void ShowRank(Label label, int rank)
    {
        label.Text = rank switch
        {
            0 => "-",
            <= 3 => $"TOP.{rank}",
            _ => Lang.Format("LEAGUE_RANK", rank),
        };
        label.Color =
            Interface.Get(Loop.Current).Palette[rank switch { 1 => "red", 2 => "ink", 3 => "amberD", _ => "ink2" }];
    }
}
