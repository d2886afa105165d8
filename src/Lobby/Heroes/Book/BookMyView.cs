/*
 * Requests the player's own reviews and shows them in one of two lists. The inherited nowCategory
 * picks the hero or the lineup request; both ask for page 1 in the order of nowSort, and both
 * replies end in ShowReviews.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>All reviews that the player has written, and their votes.</summary>
public sealed class BookMyView : BookAnalyticsPanel
{
    protected override (int Heroes, int Fives) Orders => (3, 3);

    public void SetData() => Open(Category.Hero);

    protected override void RequestRanking(Func<bool> isWanted)
    {
        if (nowCategory == Category.Hero)
            AnalyticsHeroReviewMyList.Request(nowSort, 1,
                WhileAlive((AnalyticsHeroReviewMyList reply) => ShowReviews(reply, HeroScrollRect, isWanted)));
        else
            AnalyticsHeroLineUpReviewMyList.Request(nowSort, 1,
                WhileAlive((AnalyticsHeroLineUpReviewMyList reply) => ShowReviews(reply, LineupScrollRect, isWanted)));
    }

    void ShowReviews<T>(ReviewList<T> reply, ScrollList list, Func<bool> isWanted) where T : Review
    {
        // A failed reply, or one that is no longer wanted, leaves the headers and rows as they
        // are.
        if (!reply.IsSucceed() || !isWanted()) return;
        // One unknown hero is enough to drop a whole lineup review.
        T[] reviews = [.. reply.list.Where(review => review.Heroes.All(hero => StageUnitScript.GET(hero.id) != null))];
        Headers.Active = reviews.Length > 0; // The empty page shows a bookworm in place of the table.
        Show(list, reviews,
            (row, review) =>
                row.Get<BookMyComment>()!.SetData(review, () => Chosen([.. review.Heroes.Select(hero => hero.id)])));
    }
}
