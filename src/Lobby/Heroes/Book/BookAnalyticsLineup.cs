/*
 * Shows one lineup's line in the ranking: the view passes in the parsed hero IDs and the rank,
 * while SetData itself reads the chain attack from the row's text.
 */
using System.Globalization;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Row with the statistics of a lineup, and the heroes of its chain attack.</summary>
public sealed class BookAnalyticsLineup : Component
{
    public required Label Rank { get; set; }
    public required SceneObject Lineup { get; set; }
    public required Label Comment { get; set; }
    public required Label Use { get; set; }
    public required Label Win { get; set; }
    public required SceneObject Chain { get; set; }
    public required SceneObject LinkA { get; set; }
    public required SceneObject LinkB { get; set; }

    public void SetData(AnalyticsHeroLineUpRankList.Row row, int[] lineup, int rank, int sort, Action open)
    {
        BookAnalyticsHero.ShowRank(Rank, rank);
        for (int i = 0; i < lineup.Length; i++) BookAnalyticsPanel.ShowFace(Lineup.Children[i], lineup[i]);
        Comment.Show(row.vote);
        Use.Show(row.use_rate, Lang.Notation.PercentFormat);
        Win.Show(row.win_rate, Lang.Notation.PercentFormat);
        // Same order as the sort index in ShowFives; lineups open with sort 1, so Use is red at
        // first.
        BookAnalyticsPanel.HighlightSorted(sort, Comment, Use, Win);
        // Entries that aren't numbers become 0 but keep their place: "12,x,7" gives 12, 0, 7.
        int[] tellers = [.. row.chain_attack.Split(',')
            .Select(id => int.TryParse(id, CultureInfo.InvariantCulture, out int hero) ? hero : 0)];
        // Lineups of new players may have no chain attack yet.
        Chain.Active = LinkA.Active = LinkB.Active = tellers.Any(hero => hero > 0);
        // Runs over the places, not the tellers: with two tellers, the third place gets 0, so that
        // ShowFace hides a face left there by earlier data.
        for (int i = 0; i < Chain.Children.Count; i++)
            BookAnalyticsPanel.ShowFace(Chain.Children[i], tellers.ElementAtOrDefault(i));
        Object.Get<Button>()!.Tapped = open;
    }
}
