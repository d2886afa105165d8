using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What a battle on the world map brings; 0 is nothing.</summary>
sealed record WorldReward(int Gold, int Ball, int BallSuper, int Mod, int Item, int Spray)
{
    /// <param name="isFirst">The tale is told for the first time, or for the first time at this level.</param>
    public static WorldReward Of(World world, StageRow stage, int level, bool isWon, bool isFirst, Random dice)
    {
        var pay = world.Economy.world;
        int at = Math.Min(stage.Id, pay.gold_win.Length) - 1;
        double gold = pay.gold_win[at] * pay.challenge_gold[level];
        if (!isWon) return new((int)(gold * pay.gold_loss_share), 0, 0, 0, 0, 0);

        var find = FindOdds.Pick([.. world.Finds.World(stage.Id, level),
            .. world.Finds.Unlisted(stage.Id, level, pay.drop.mod, pay.drop.item, pay.drop.legendary_mod)],
            dice.NextDouble());
        int yarn = level == 0 ? pay.first_clear.last_sub_stage.ball_super : pay.first_clear.challenge.ball_super * level;
        return new((int)gold, pay.balls_win[at] + pay.challenge_balls[level], isFirst ? yarn : 0, Found(FindKind.Mod), Found(FindKind.Item),
            isFirst && level == 0 ? stage.Spray : Found(FindKind.Spray));

        int Found(FindKind kind) => find.Kind == kind ? find.Id : 0;
    }
}
