using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the review from which the player copied a hero's equipment.</summary>
public sealed class AnalyticsHeroReviewInfo : ReviewReply
{
    public HeroInfo hero_info { get; set; } = new();

    public override Review Note => Fill(new ReviewInfo { hero_info = hero_info });

    public static void Request(int seq, Action<ReviewReply> callback) =>
        Ask<AnalyticsHeroReviewInfo>(new { seq }, callback);
}
