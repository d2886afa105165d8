using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>Request for the review from which the player copied the equipment of a lineup.</summary>
public sealed class AnalyticsHeroLineUpReviewInfo : ReviewReply
{
    public int formation { get; set; }

    public string chain_attack { get; set; } = "";

    public HeroInfo[] hero_info { get; set; } = [];

    public override Review Note =>
        Fill(new ReviewLineupInfo { hero_info = hero_info, formation = formation, chain_attack = chain_attack });

    public static void Request(int seq, Action<ReviewReply> callback) =>
        Ask<AnalyticsHeroLineUpReviewInfo>(new { seq }, callback);
}
