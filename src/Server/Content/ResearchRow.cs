using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Table row: a research.</summary>
/// <param name="Kind">Kind of the reward: 0 a mod, 1 an item, 2 a hero, 3 a skin, 4 a banner, 5 BallSuper.</param>
/// <param name="Reward">ID of what it brings, or the amount.</param>
sealed record ResearchRow(int Kind, int Reward, int RewardGold, int RewardChip, Requirements Requirements,
    ResearchPrice Price)
{
    public static ResearchRow Read(TableReader row) => new(row.Int("kind"), row.Int("reward"), row.Int("reward_gold"),
        row.Int("reward_chip"), Requirements.OfResearch(row), ResearchPrice.Of(row));
}
