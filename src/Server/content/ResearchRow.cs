using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <param name="Kind">What it brings: 0 a bookmark, 1 a weapon, 2 a hero, 3 a costume, 4 a banner, 5 golden yarn.</param>
/// <param name="Reward">Its number, or how much.</param>
sealed record ResearchRow(int Kind, int Reward, int RewardGold, int RewardChip, Requirements Requirements, ResearchPrice Price);
