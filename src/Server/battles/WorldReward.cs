namespace Fablemarch.Server;

/// <summary>What a battle on the world map brings; 0 is nothing.</summary>
sealed record WorldReward(int Gold, int Ball, int BallSuper, int Mod, int Item, int Spray)
{
    const int Rare = 1;

    /// <param name="isFirst">The tale is told for the first time, or for the first time at this level.</param>
    public static WorldReward Of(World world, StageRow stage, int level, bool isWon, bool isFirst, Random dice)
    {
        var pay = world.Economy.world;
        int at = Math.Min(stage.Id, pay.gold_win.Length) - 1;
        double gold = pay.gold_win[at] * pay.challenge_gold[level];
        if (!isWon) return new((int)(gold * pay.gold_loss_share), 0, 0, 0, 0, 0);

        bool isTold = isFirst && level == 0;
        return new(
            (int)gold,
            pay.balls_win[at] + pay.challenge_balls[level],
            !isFirst ? 0 : (level == 0 ? pay.first_clear.last_sub_stage : pay.first_clear.challenge).ball_super,
            Find(pay.drop.mod, stage.Mods),
            Find(pay.drop.item, Weapons()),
            isTold ? stage.Spray : Find(pay.drop.spray, [stage.Spray]));

        int Find(double chance, int[] among) => among.Length > 0 && dice.NextDouble() < chance ? among[dice.Next(among.Length)] : 0;

        int[] Weapons()
        {
            bool isRare = dice.NextDouble() < pay.drop.item_rare_share;
            return [.. stage.Items.Where(id => world.Items[id] is var item && (isRare ? item.Rank <= Rare : item.Rank > Rare && pay.item_grade_by_level[level].Contains(item.Grade)))];
        }
    }
}
