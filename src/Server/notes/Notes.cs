/*
 * Takes the requests for notes about a single hero and hands them to NotePages, telling it with a
 * key of one hero or isFive: false which sort is meant.
 */
namespace Fablemarch.Server;

/// <summary>What everybody writes about heroes, and how others receive it.</summary>
[Answers("Game")]
static class Notes
{
    public static object AnalyticsHeroReviewList(Call call) => NotePages.List(call, Hero(call));

    public static object AnalyticsHeroTopRecommend(Call call) => NotePages.Top(call, Hero(call));

    public static object AnalyticsHeroReview(Call call)
    {
        var (account, id) = (call.Account, call.Int("hero_id"));
        // One time serves for all heroes, so a note about one also holds back the next about
        // another, but not one about a five. It is written back only if Write doesn't refuse.
        var last = account.WroteOfHero;
        var answer = NotePages.Write(call, new(0, account.Id, call.Now, "", [account.Hero(id)]), ref last);
        account.WroteOfHero = last;
        return answer;
    }

    public static object AnalyticsHeroReviewDelete(Call call) => NotePages.Delete(call);

    public static object AnalyticsHeroReviewRecommend(Call call) => NotePages.Recommend(call);

    public static object AnalyticsHeroReviewInfo(Call call) => NotePages.Info(call, isFive: false);

    public static object AnalyticsHeroReviewMyList(Call call) => NotePages.Mine(call, isFive: false);

    static string Hero(Call call) => Note.KeyOf([call.Int("hero_id")]);
}
