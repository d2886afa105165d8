/*
 * Binds the review operations of the base class to one hero ID. Send in the base class checks the
 * text and CanWrite, then calls Write, and calls Announce only after a successful reply. Copied
 * equipment is found and removed under the same ID.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Review subject that is a single hero.</summary>
public sealed class HeroReviewSubject(int hero) : ReviewSubject
{
    /// <summary>
    /// With one element, IsLineup is false, so Keep stores a single hero without a formation.
    /// </summary>
    public override int[] Heroes { get; } = [hero];

    public override string Wish => "REGISTER_HERO_COMMMENT";

    /// <summary>
    /// The player can write about his own hero once his levels are high enough, and at any level during the strategy
    /// event.
    /// </summary>
    public override bool CanWrite =>
        HeroData.GET(hero) is { IsOwn: true } own
        && (IsGrown(own) || EventRecord.Instance.CheckEventTime(EVENT_KIND.STRATEGY));

    /// <summary>
    /// The strategy event therefore lifts the level requirement for copying too, which it doesn't
    /// do for a lineup.
    /// </summary>
    public override bool CanCopy => CanWrite;

    public override RecordManager.ScanData? Copy => RecordManager.Instance.GetScanInfo(hero);

    public override string Thanks(bool asks) =>
        Lang.Format(asks ? "REGISTER_HERO_COMMMENT_OK" : "REGISTER_HERO_COMMMENT_OK2", StageUnitScript.GET(hero)!.name);

    /// <summary>
    /// A failed reply passes null as the list, but reply.mine is handed on in both cases.
    /// </summary>
    public override void RequestReviews(int page, int sort, Action<IReadOnlyList<Review>?, Review?> told) =>
        AnalyticsHeroReviewList.Request(page, sort, hero,
            reply => told(reply.IsSucceed() ? reply.list : null, reply.mine));

    public override void RequestBest(Action<TopReview> told) => AnalyticsHeroTopRecommend.Request(hero, told);

    /// <summary>
    /// The review is identified by seq alone here, as in Vote and Delete.
    /// </summary>
    public override void RequestReview(int seq, Action<ReviewReply> told) => AnalyticsHeroReviewInfo.Request(seq, told);

    public override void Vote(int seq, int vote, Action<HttpHandler> told) =>
        AnalyticsHeroReviewRecommend.Request(seq, vote, told);

    public override void Delete(int seq, Action<HttpHandler> told) => AnalyticsHeroReviewDelete.Request(seq, told);

    public override void Forget() => RecordManager.Instance.RemoveScanInfo(hero);

    protected override void Write(string text, Action<ReviewWrite> told) =>
        AnalyticsHeroReview.Request(text, hero, told);

    protected override void Announce() => ChattingPopupManager.Instance.AddReview(hero);
}
