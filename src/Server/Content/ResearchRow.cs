using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The kinds of rewards of a research. The table "research" contains their numbers.</summary>
enum ResearchKind { Mod, Item, Hero, Skin, Banner, BallSuper }

/// <summary>Table row: a research.</summary>
/// <param name="Reward">ID of what it brings, or the amount.</param>
sealed record ResearchRow(ResearchKind Kind, int Reward, int RewardGold, int RewardChip, Requirements Requirements,
    ResearchPrice Price)
{
    public static ResearchRow Read(TableReader row) => new((ResearchKind)row.Int("kind"), row.Int("reward"),
        row.Int("reward_gold"), row.Int("reward_chip"), Requirements.OfResearch(row), ResearchPrice.Of(row));
}
