namespace Fablemarch.Balance;

/// <summary>How many battles of each mode somebody plays on each day, from content/world/economy.json.</summary>
/// <param name="world">Battles in stages.</param>
/// <param name="time_box">Free time boxes.</param>
sealed record PlayerHabits(string name, int world, int league, int defence, int summon, int time_box);
