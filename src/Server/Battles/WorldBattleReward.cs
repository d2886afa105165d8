using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Reward of a battle in a stage. Mod, item and spray are IDs, and 0 means nothing.</summary>
sealed record WorldBattleReward(int Gold, int Ball, int BallSuper, int Mod, int Item, int Spray)
{
    /// <summary>Draws the reward of a battle.</summary>
    /// <param name="isFirst">Whether the stage was cleared for the first time, at all or at this challenge
    /// level.</param>
    public static WorldBattleReward Of(GameContent content, StageRow stage, int level, bool isWon, bool isFirst,
        Account account, Random dice)
    {
        var pay = content.Economy.world;
        int at = Math.Min(stage.Id, pay.gold_win.Length) - 1;
        double gold = pay.gold_win[at] * pay.challenge_gold[level];
        if (!isWon) return new((int)(gold * pay.gold_loss_share), 0, 0, 0, 0, 0);

        DropChance[] chances = [.. content.DropRates.World(stage.Id, level),
            .. content.DropRates.Unlisted(stage.Id, level, pay.drop.mod, pay.drop.item, pay.drop.legendary_mod)];
        var chance = FirstWeapon.Pick(content, account, chances, dice);
        int balls = pay.balls_win[at] + pay.challenge_balls[level];
        var reward = new WorldBattleReward((int)gold, balls, 0, Found(DropKind.Mod), Found(DropKind.Item),
            Found(DropKind.Spray));
        if (!isFirst) return reward;
        if (level > 0) return reward with { BallSuper = pay.first_clear.challenge.ball_super * level };
        int weapon = Weapon(content, pay.first_clear.last_sub_stage.weapon[at],
            account.GetLineup(LineupKind.World));
        return reward with
        {
            BallSuper = pay.first_clear.last_sub_stage.ball_super,
            Item = weapon > 0 ? weapon : reward.Item,
            Spray = stage.Spray,
        };

        int Found(DropKind kind) => chance.Kind == kind ? chance.Id : 0;
    }

    /// <summary>
    /// ID of a legendary weapon of the given grade, for the first hero of the lineup who has no legendary weapon. The
    /// next stages are balanced for such weapons, and not every player draws one.
    /// </summary>
    static int Weapon(GameContent content, int grade, IEnumerable<HeroInfo> lineup)
    {
        var weapons = content.Items.Where(item => item.Value.Rank == Rarity.Legendary && item.Value.Grade == grade);
        foreach (var hero in lineup)
        {
            if (content.Items.GetValueOrDefault(hero.i) is not { Rank: < Rarity.Legendary }) continue;
            foreach (var (id, weapon) in weapons)
                if (content.ItemKinds[weapon.Kind].Contains(hero.id)) return id;
        }
        return 0;
    }
}
