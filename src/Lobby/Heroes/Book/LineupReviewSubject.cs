using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>Review subject that is a lineup. The order of its heroes doesn't matter.</summary>
/// <param name="shown">The player's lineup whose formation a review stores. Null for the first one that consists of
/// these heroes.</param>
public sealed class LineupReviewSubject(int[] lineup, LineupManager.KIND? shown = null) : ReviewSubject
{
    public override int[] Heroes { get; } = lineup;

    public override string Wish => "REGISTER_LINE_UP_COMMMENT";

    /// <summary>
    /// The player can write only if one of his own lineups consists of these heroes, and the rank and tech of each hero
    /// are high enough.
    /// </summary>
    public override bool CanWrite => Lineup != null && CanCopy;

    public override bool CanCopy => Heroes.All(static id => HeroData.GET(id) is { IsOwn: true } hero && IsGrown(hero));

    public override RecordManager.ScanData? Copy => RecordManager.Instance.GetScanInfo(Heroes);

    /// <summary>The player's lineup that consists of these heroes; null if there is none.</summary>
    LineupManager.KIND? Lineup
    {
        get
        {
            if (shown is { } wanted && Consists(wanted)) return wanted;
            for (var kind = LineupManager.KIND.FRIENDLY; kind < LineupManager.KIND.PLUG; kind++)
                if (Consists(kind)) return kind;
            return null;
        }
    }

    /// <summary>Whether one of the player's lineups has these heroes.</summary>
    bool Consists(LineupManager.KIND kind) =>
        LineupManager.Instance.GetLineup(kind, completed: true)?.Select(hero => hero!.ID).Order()
            .SequenceEqual(Heroes.Order()) == true;

    public override string Thanks(bool asks) =>
        Lang.Format(asks ? "REGISTER_LINE_UP_COMMMENT_OK" : "REGISTER_LINE_UP_COMMMENT_OK2",
            [.. Heroes.Select(id => StageUnitScript.GET(id)!.name)]);

    public override void RequestReviews(int page, int sort, Action<IReadOnlyList<Review>?, Review?> told) =>
        AnalyticsHeroLineUpReviewList.Request(page, sort, string.Join(',', Heroes.Order()),
            reply => told(reply.IsSucceed() ? reply.list : null, reply.mine));

    public override void RequestBest(Action<TopReview> told) =>
        AnalyticsHeroLineUpTopRecommend.Request(string.Join(',', Heroes), told);

    public override void RequestReview(int seq, Action<ReviewReply> told) =>
        AnalyticsHeroLineUpReviewInfo.Request(seq, told);

    public override void Vote(int seq, int vote, Action<HttpHandler> told) =>
        AnalyticsHeroLineUpReviewRecommend.Request(seq, vote, told);

    public override void Delete(int seq, Action<HttpHandler> told) =>
        AnalyticsHeroLineUpReviewDelete.Request(seq, told);

    public override void Forget() => RecordManager.Instance.RemoveScanInfo(Heroes);

    protected override void Write(string text, Action<ReviewWrite> told)
    {
        if (Lineup is { } kind) AnalyticsHeroLineUpReview.Request(text, (int)kind, told);
    }

    protected override void Announce() =>
        ChattingPopupManager.Instance.AddReview(Heroes[0], Heroes[1], Heroes[2], Heroes[3], Heroes[4]);
}
