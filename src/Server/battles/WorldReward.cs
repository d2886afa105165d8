using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What a battle on the world map brings; 0 is nothing.</summary>
sealed record WorldReward(int Gold, int Ball, int BallSuper, int Mod, int Item, int Spray)
{
    /// <param name="isFirst">The tale is told for the first time, or for the first time at this level.</param>
    /// <param name="five">Who has fought.</param>
    public static WorldReward Of(World world, StageRow stage, int level, bool isWon, bool isFirst, IEnumerable<HeroInfo> five, Random dice)
    {
        var pay = world.Economy.world;
        int at = Math.Min(stage.Id, pay.gold_win.Length) - 1;
        double gold = pay.gold_win[at] * pay.challenge_gold[level];
        if (!isWon) return new((int)(gold * pay.gold_loss_share), 0, 0, 0, 0, 0);

        var find = FindOdds.Pick([.. world.Finds.World(stage.Id, level),
            .. world.Finds.Unlisted(stage.Id, level, pay.drop.mod, pay.drop.item, pay.drop.legendary_mod)],
            dice.NextDouble());
        int yarn = level == 0 ? pay.first_clear.last_sub_stage.ball_super : pay.first_clear.challenge.ball_super * level;
        bool isEnd = isFirst && level == 0;
        int weapon = isEnd ? Weapon(world, pay.first_clear.last_sub_stage.weapon[at], five) : 0;
        return new((int)gold, pay.balls_win[at] + pay.challenge_balls[level], isFirst ? yarn : 0, Found(FindKind.Mod),
            weapon > 0 ? weapon : Found(FindKind.Item), isEnd ? stage.Spray : Found(FindKind.Spray));

        int Found(FindKind kind) => find.Kind == kind ? find.Id : 0;
    }

    /// <summary>A legendary one for the first who has none: the next tales are told with weapons, and not everybody draws his own.</summary>
    static int Weapon(World world, int grade, IEnumerable<HeroInfo> five) =>
        (from hero in five
         where world.Items.GetValueOrDefault(hero.i) is { Rank: < Rarity.Legendary }
         from item in world.Items
         where (item.Value.Rank, item.Value.Grade) == (Rarity.Legendary, grade) && world.ItemKinds[item.Value.Kind].Contains(hero.id)
         select item.Key).FirstOrDefault();
}
