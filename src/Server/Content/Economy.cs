namespace Fablemarch.Server;

/// <summary>
/// Prices and rewards of content/world/economy.json, by the names in the file. To read another entry, add it here and
/// to Unread in tools/Content.
/// </summary>
sealed record Economy(Economy.StartingFunds start, Economy.WorldEconomy world, Economy.TodayHeroEconomy today_hero,
    Economy.Prices prices, Economy.Exploration exploration,
    int[][] advisor, Economy.DefenceEconomy defence, Economy.SummonEconomy summon, Economy.BallEconomy ball,
    Economy.BallSuperEconomy ball_super, Economy.ClanEconomy company, Economy.TimeBoxEconomy time_box,
    Economy.LeagueEconomy league, Economy.TombstoneEconomy tombstone, Economy.ConquestEconomy conquest)
{
    public sealed record StartingFunds(int gold, int chip, int ball, int ball_super);

    /// <summary>Rewards of battles in stages.</summary>
    /// <param name="gold_win">By stage, like <paramref name="balls_win"/>.</param>
    /// <param name="challenge_gold">Factor for the gold by challenge level, from 0. <paramref name="challenge_balls"/>
    /// has the additional Balls.</param>
    public sealed record WorldEconomy(int[] gold_win, double gold_loss_share, int[] balls_win, int exp,
        double[] challenge_gold, int[] challenge_balls, Drop drop, FirstClearRewards first_clear,
        EventStageEconomy event_stage);

    /// <summary>
    /// Chances, after a victory, of finds that the drop list doesn't name: ordinary mods and items, and a legendary mod
    /// of the stage.
    /// </summary>
    public sealed record Drop(double mod, double item, double legendary_mod);

    /// <summary>Additional rewards for completing a stage the first time.</summary>
    /// <param name="challenge">For the first victory at a challenge level, multiplied by that level.</param>
    public sealed record FirstClearRewards(LastSubStageReward last_sub_stage, ChallengeClearReward challenge);

    /// <summary>Reward for completing the last sub-stage of a stage the first time.</summary>
    /// <param name="weapon">By stage: grade of the legendary weapon; 0 for none.</param>
    public sealed record LastSubStageReward(int ball_super, int[] weapon);

    public sealed record ChallengeClearReward(int ball_super);

    /// <summary>Rewards of defences.</summary>
    /// <param name="drop_mod">Chance of an ordinary mod after each round.</param>
    public sealed record DefenceEconomy(double drop_mod);

    /// <summary>Rewards of battles against super monsters.</summary>
    /// <param name="gold">By rank, for the whole health of a monster.</param>
    /// <param name="loot_gold">For each part that is destroyed, multiplied by the rank.</param>
    public sealed record SummonEconomy(int[] gold, int loot_gold, int balls, double drop_mod);

    /// <summary>Rewards for the members of a clan.</summary>
    /// <param name="roll_call">Gold for each member of the clan when the attendance page is full.</param>
    /// <param name="errand">
    /// BallSuper for each member of the clan when a mission is complete. Later missions are longer and pay
    /// <paramref name="long_errand"/>.
    /// </param>
    public sealed record ClanEconomy(int roll_call, int errand, int long_errand);

    /// <summary>A possible content of a ball.</summary>
    /// <param name="rank">Rank of the things in it; null for all ranks.</param>
    /// <param name="amount">The lowest and the highest amount of gold or chips.</param>
    public sealed record Card(string kind, double rate = 0, int? rank = null, int[]? amount = null);

    public sealed record BallEconomy(Card[] odds);

    /// <summary>Contents of a BallSuper.</summary>
    /// <param name="item_legendary_grade">Share of each grade, from grade 1.</param>
    public sealed record BallSuperEconomy(double[] item_legendary_grade, Card second_card, Card third_card,
        DuplicateHeroGain hero_again);

    /// <summary>Number of levels that a hero gains when drawn again: minimum and maximum.</summary>
    public sealed record DuplicateHeroGain(int[] rank, int[] tech);

    public sealed record TimeBoxEconomy(int hours, TimeBoxReward normal, TimeBoxReward super_pass);

    /// <summary>Contents of the free time box.</summary>
    /// <param name="rare_mod">Chance that the mod in the box is rare.</param>
    public sealed record TimeBoxReward(int gold, int chip, double rare_mod);

    /// <summary>Rewards of league matches.</summary>
    /// <param name="grade_gold">Factor for the gold by the player's grade.</param>
    public sealed record LeagueEconomy(LeagueMatchPayout win, LeagueMatchPayout loss,
        Dictionary<string, double> grade_gold, Box box);

    public sealed record TombstoneEconomy(int gold, int balls, int chip);

    /// <summary>Rewards of conquests.</summary>
    /// <param name="gold_by_rank">By class, from E.</param>
    public sealed record ConquestEconomy(int[] gold_by_rank);

    public sealed record LeagueMatchPayout(int gold, int balls, int boxes);

    /// <summary>Contents of a league box.</summary>
    /// <param name="gold">The lowest and the highest amount, like <paramref name="chip"/>.</param>
    public sealed record Box(int[] gold, int[] chip);

    public sealed record TodayHeroEconomy(int price, int[] order);

    /// <summary>Prices in BallSuper.</summary>
    public sealed record Prices(int extra_play_ball_super);

    /// <summary>Rewards of explorations, with their chances.</summary>
    /// <param name="chip_short">Chips of a short exploration that has found nothing: the lowest and the highest
    /// amount.</param>
    /// <param name="chip_long">Chips of a long exploration, beside its two finds: the lowest and the highest
    /// amount.</param>
    /// <param name="mod">Chance of this kind of find, like the next two.</param>
    /// <param name="legendary">Share of the finds of a long exploration that are legendary.</param>
    public sealed record Exploration(int[] hours, int[] chip_short, int[] chip_long, double mod, double item,
        double spray, double legendary, int treasure_point, int price_per_hour, int price_in_hunt);

    /// <summary>Rewards at a stage for players who have cleared it.</summary>
    /// <param name="stages">In the order of the guides.</param>
    public sealed record EventStageEconomy(int[] stages, int[] heroes, Choice choose);

    /// <summary>
    /// Cards with different rewards from which the player chooses: an amount in a range, or an item of a rank.
    /// </summary>
    public sealed record Choice(int[] r_gold, int[] r_chip, int r_mod_id, int r_item_id, int r_spray_id);
}
