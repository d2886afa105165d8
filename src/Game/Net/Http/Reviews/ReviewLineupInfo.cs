/*
 * Carries a lineup's heroes, formation and chain attack, and hands the first two to code that
 * knows only Review.
 */
using Fablemarch.Rules;

namespace Fablemarch.Game.Net.Http;

/// <summary>A review of a lineup.</summary>
public sealed class ReviewLineupInfo : Review
{
    public int formation { get; set; }

    public string chain_attack { get; set; } = "";

    public HeroInfo[] hero_info { get; set; } = [];

    public override HeroInfo[] Heroes => hero_info;

    public override int Formation => formation;
}
