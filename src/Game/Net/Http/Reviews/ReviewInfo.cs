using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>A review of a hero.</summary>
public sealed class ReviewInfo : Review
{
    public HeroInfo hero_info { get; set; } = new();

    public override HeroInfo[] Heroes => [hero_info];
}
