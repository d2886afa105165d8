namespace Fablemarch.Server;

/// <summary>What content/world/economy.json says things cost and pay, by the names it has there. Whoever needs another entry adds it.</summary>
sealed record Economy(Economy.Purse start, Economy.WorldPay world, Economy.TodayHero today_hero, Economy.Prices prices, Economy.Exploration exploration, int[][] advisor)
{
    public sealed record Purse(int gold, int chip, int ball, int ball_super);

    /// <param name="gold_win">By stage, as the balls.</param>
    /// <param name="challenge_gold">By level, from 0: how much more gold there is; beside it how many more balls.</param>
    /// <param name="item_grade_by_level">Which grades of legendary weapons are found.</param>
    public sealed record WorldPay(int[] gold_win, double gold_loss_share, int[] balls_win, int exp, double[] challenge_gold, int[] challenge_balls, Drop drop, int[][] item_grade_by_level, FirstClear first_clear, GuidesPresent event_stage);

    /// <summary>The chance of each after a won battle.</summary>
    public sealed record Drop(double mod, double item, double spray, double item_rare_share);

    public sealed record FirstClear(Yarn last_sub_stage, Yarn challenge);

    public sealed record Yarn(int ball_super);

    public sealed record TodayHero(int price, int[] order);

    /// <param name="lineup_slot_ball_super">By slot; 0 for those open from the beginning.</param>
    public sealed record Prices(int[] lineup_slot_ball_super);

    public sealed record Exploration(int[] hours, PerHour reward_per_hour, int price_per_hour);

    /// <summary>A range of buttons, and the chance of each find.</summary>
    public sealed record PerHour(int[] chip, double mod, double item, double spray, int treasure_point);

    /// <summary>What waits beside a tale for whoever has told it.</summary>
    /// <param name="stages">In the order of the guides.</param>
    public sealed record GuidesPresent(int[] stages, int[] heroes, Choice choose);

    /// <summary>Each card is of another kind: money between two amounts, or a thing of that rank.</summary>
    public sealed record Choice(int[] r_gold, int[] r_chip, int r_mod_id, int r_item_id, int r_spray_id);
}
