/*
 * Takes the requests for notes about five heroes and hands them to NotePages, which does the work
 * shared with notes about one hero. Lists are looked up by the key that Five makes of the named
 * heroes; a new note is instead built from the account's own lineup.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The same about five who march together, in whatever order they are named.</summary>
[Answers("Game")]
static class FiveNotes
{
    public static object AnalyticsHeroLineUpReviewList(Call call) => NotePages.List(call, Five(call));

    public static object AnalyticsHeroLineUpTopRecommend(Call call) => NotePages.Top(call, Five(call));

    /// <summary>About one's own five, as they stand in the lineup of that kind now.</summary>
    public static object AnalyticsHeroLineUpReview(Call call)
    {
        var (account, kind) = (call.Account, call.Int("kind"));
        // The kind comes from the client and is used as an index below.
        if (kind < 0 || kind >= account.Lineups.Length) throw new Refusal(ErrorCode.Unclear);
        HeroInfo[] five = [.. account.Lineup(kind)];
        // A lineup with an empty slot can't be written about.
        if (five.Length < Account.Slots) throw new Refusal(ErrorCode.Missing);
        var ((_, formation, chain), last) = (account.Lineups[kind].InUse(), account.WroteOfFive);
        // Number and text are still blank here: NotePages.Write fills in the text, and the store
        // gives the number.
        var note = new Note(0, account.Id, call.Now, "", five, FormationNumber.Of(Call.Numbers(formation, Account.Slots)), chain);
        var answer = NotePages.Write(call, note, ref last);
        // Write changes the time through a ref to this local. If it refuses, it throws, and this
        // line is not reached, so the account keeps its old time.
        account.WroteOfFive = last;
        return answer;
    }

    public static object AnalyticsHeroLineUpReviewDelete(Call call) => NotePages.Delete(call);

    public static object AnalyticsHeroLineUpReviewRecommend(Call call) => NotePages.Recommend(call);

    public static object AnalyticsHeroLineUpReviewInfo(Call call) => NotePages.Info(call, isFive: true);

    public static object AnalyticsHeroLineUpReviewMyList(Call call) => NotePages.Mine(call, isFive: true);

    static string Five(Call call) => Note.KeyOf(call.Ints("lineup", Account.Slots));
}
