namespace Fablemarch.Server;

/// <summary>What content/world/economy.json says things cost and pay, by the names it has there. Whoever needs another entry adds it.</summary>
sealed record Economy(Economy.Purse start, Economy.TodayHero today_hero, Economy.Prices prices, Economy.Exploration exploration)
{
    public sealed record Purse(int gold, int chip, int ball, int ball_super);

    public sealed record TodayHero(int price, int[] order);

    /// <param name="lineup_slot_ball_super">By slot; 0 for those open from the beginning.</param>
    public sealed record Prices(ByRank mod_equip, Purse super_mod_last_copy, int[] lineup_slot_ball_super);

    public sealed record ByRank(int[] gold, int[] chip);

    public sealed record Exploration(int[] hours, PerHour reward_per_hour, int price_per_hour);

    /// <summary>A range of buttons, and the chance of each find.</summary>
    public sealed record PerHour(int[] chip, double mod, double item, double spray, int treasure_point);
}
