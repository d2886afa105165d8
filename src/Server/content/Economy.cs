namespace Fablemarch.Server;

/// <summary>What content/world/economy.json says things cost and pay, by the names it has there. Whoever needs
/// another entry adds it here, and its name to Unread in tools/Content.</summary>
sealed record Economy(Economy.StartingFunds start, Economy.WorldEconomy world, Economy.TodayHeroEconomy today_hero, Economy.Prices prices,
    Economy.Exploration exploration,
    int[][] advisor, Economy.DefenceEconomy defence, Economy.SummonEconomy summon, Economy.BallEconomy ball, Economy.BallSuperEconomy ball_super,
    Economy.ClanEconomy company, Economy.TimeBoxEconomy time_box, Economy.LeagueEconomy league, Economy.TombstoneEconomy tombstone,
    Economy.ConquestEconomy conquest)
{
    public sealed record StartingFunds(int gold, int chip, int ball, int ball_super);

    /// <param name="gold_win">By stage, as the balls.</param>
    /// <param name="challenge_gold">By level, from 0: how much more gold there is; beside it how many more balls.</param>
    public sealed record WorldEconomy(int[] gold_win, double gold_loss_share, int[] balls_win, int exp, double[] challenge_gold, int[] challenge_balls,
        Drop drop, FirstClearRewards first_clear, EventStageEconomy event_stage);

    /// <summary>The chance, after a won battle, of what no list of finds shows: plain bookmarks and weapons, and a legendary bookmark of the tale.</summary>
    public sealed record Drop(double mod, double item, double legendary_mod);

    /// <param name="challenge">For each level that it is higher than the first telling.</param>
    public sealed record FirstClearRewards(LastSubStageReward last_sub_stage, ChallengeClearReward challenge);

    /// <param name="weapon">By tale: the grade of a legendary one, or 0 for none.</param>
    public sealed record LastSubStageReward(int ball_super, int[] weapon);

    public sealed record ChallengeClearReward(int ball_super);

    /// <param name="drop_mod">The chance of an ordinary bookmark after each round.</param>
    public sealed record DefenceEconomy(double drop_mod);

    /// <param name="gold">By rank, for a whole colossal.</param>
    /// <param name="loot_gold">For each part taken off, times the rank.</param>
    public sealed record SummonEconomy(int[] gold, int loot_gold, int balls, double drop_mod);

    /// <param name="roll_call">Gold for each member when the page is full.</param>
    /// <param name="errand">Golden yarn, also for each.</param>
    public sealed record ClanEconomy(int roll_call, int errand, int long_errand);

    /// <param name="rank">Of the things in it; none where all are meant.</param>
    /// <param name="amount">Of money: from, to.</param>
    public sealed record Card(string kind, double rate = 0, int? rank = null, int[]? amount = null);

    public sealed record BallEconomy(Card[] odds);

    /// <param name="item_legendary_grade">The share of each grade, from 1.</param>
    public sealed record BallSuperEconomy(double[] item_legendary_grade, Card second_card, Card third_card, DuplicateHeroGain hero_again);

    /// <summary>How much a hero grows who is drawn again: from, to.</summary>
    public sealed record DuplicateHeroGain(int[] rank, int[] tech);

    public sealed record TimeBoxEconomy(int hours, TimeBoxReward normal, TimeBoxReward super_pass);

    /// <param name="rare_mod">The chance that its bookmark is a rare one.</param>
    public sealed record TimeBoxReward(int gold, int chip, double rare_mod);

    /// <param name="grade_gold">By the player's grade: how much more gold there is.</param>
    public sealed record LeagueEconomy(LeagueMatchPayout win, LeagueMatchPayout loss, Dictionary<string, double> grade_gold, Box box);

    public sealed record TombstoneEconomy(int gold, int balls, int chip);

    /// <param name="gold_by_rank">By class, from E.</param>
    public sealed record ConquestEconomy(int[] gold_by_rank);

    public sealed record LeagueMatchPayout(int gold, int balls, int boxes);

    /// <param name="gold">From and to, as the buttons.</param>
    public sealed record Box(int[] gold, int[] chip);

    public sealed record TodayHeroEconomy(int price, int[] order);

    /// <param name="lineup_slot_ball_super">By slot; 0 for those open from the beginning.</param>
    public sealed record Prices(int[] lineup_slot_ball_super, int extra_play_ball_super);

    /// <param name="chip_short">Buttons, where nothing else was found.</param>
    /// <param name="chip_long">Buttons, beside two finds.</param>
    /// <param name="mod">The chance of each kind of find.</param>
    /// <param name="legendary">How many of the finds of a long ramble are more than rare.</param>
    public sealed record Exploration(int[] hours, int[] chip_short, int[] chip_long, double mod, double item, double spray, double legendary,
        int treasure_point, int price_per_hour, int price_in_hunt);

    /// <summary>What waits beside a tale for whoever has told it.</summary>
    /// <param name="stages">In the order of the guides.</param>
    public sealed record EventStageEconomy(int[] stages, int[] heroes, Choice choose);

    /// <summary>Each card is of another kind: money between two amounts, or a thing of that rank.</summary>
    public sealed record Choice(int[] r_gold, int[] r_chip, int r_mod_id, int r_item_id, int r_spray_id);
}
