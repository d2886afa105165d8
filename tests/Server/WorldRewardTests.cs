/*
 * Compares world battle rewards and the draw of a first weapon with the tables in GameContent.
 * Drop rates are counted with dice that run evenly through their range, while the weapon draw uses
 * a fixed seed, so a failure can be repeated. Accounts exist only in memory here, and adding an
 * item between two draws shows how it changes the result.
 */
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class WorldRewardTests
{
    [TestCase(1, 0)]
    [TestCase(10, 9)]
    public void Stage_rewards_drop_at_the_listed_rates(int stage, int level)
    {
        const int Battles = 50_000;
        var content = GameContent.Find();
        var dice = new AdjustableDice();
        var found = new Dictionary<(DropKind, int), int>();
        for (int i = 0; i < Battles; i++)
        {
            // With evenly spread numbers, each reward comes exactly as often as its chance says.
            dice.FixedResult = (i + 0.5) / Battles;
            // A first win at level 0 brings the spray of the stage, which would distort the
            // counted rates.
            var reward =
                WorldBattleReward.Of(content, content.Stages[stage], level, isWon: true, isFirst: false, new(), dice);
            foreach (var one in ((DropKind, int)[])[(DropKind.Mod, reward.Mod), (DropKind.Item, reward.Item),
                (DropKind.Spray, reward.Spray)])
                found[one] = found.GetValueOrDefault(one) + 1;
        }
        // A chance of 0.1 covers 5,000 of the 50,000 numbers; a range that begins or ends between
        // two of them can be off by one.
        foreach (var chance in content.DropRates.World(stage, level))
            Assert.That(found.GetValueOrDefault((chance.Kind, chance.Id)),
                Is.EqualTo(chance.Chance * Battles).Within(1), $"{chance}");
    }

    [Test]
    public void First_weapon_fits_a_hero_and_a_later_one_can_be_any()
    {
        var content = GameContent.Find();
        var account = AccountFactory.Of("Ada", "", default, content);
        int[] weapons = Draw();
        Assert.That(weapons, Has.Length.GreaterThan(50).And.All.Matches<int>(IsForHeroes));
        account.Items.Put(weapons[0]);
        Assert.That(Draw(), Has.Some.Matches<int>(weapon => !IsForHeroes(weapon)));

        int[] Draw()
        {
            // The same seed in both calls leaves the added weapon as the only difference.
            var dice = new Random(1);
            return [.. Enumerable.Range(0, 1000)
                .Select(_ => FirstWeapon.Pick(content, account, content.BallDrops.BallOdds, dice))
                .Where(chance => chance.Kind == DropKind.Item).Select(chance => chance.Id)];
        }

        bool IsForHeroes(int weapon) => account.Heroes.Exists(hero =>
            content.ItemKinds[content.Items[weapon].Kind].Contains(hero.id));
    }

    [Test]
    public void Each_stage_and_challenge_pays_what_the_tables_promise()
    {
        var content = GameContent.Find();
        var newcomer = AccountFactory.Of("Ada", "", default, content);
        var pay = content.Economy.world;
        foreach (var stage in content.Stages.Values)
            for (int level = 0; level < pay.challenge_gold.Length; level++)
            {
                // Stage ids begin at 1, the arrays at 0. The product stays a fraction until the
                // loss share is applied: 2.5 gold with a share of 0.4 pays 1, but would pay 0 if
                // cut to 2 first.
                double gold = pay.gold_win[stage.Id - 1] * pay.challenge_gold[level];
                var first = Of(isWon: true, isFirst: true);
                var again = Of(isWon: true, isFirst: false);
                var lost = Of(isWon: false, isFirst: false);
                // A repeated win pays the same gold and balls but no BallSuper. A first win pays
                // at least one: levels 0, 1 and 2 give 1, 1 and 2.
                Assert.That((first.Gold, first.Ball, first.BallSuper, again.Gold, again.Ball, again.BallSuper),
                    Is.EqualTo(
                        ((int)gold, pay.balls_win[stage.Id - 1] + pay.challenge_balls[level], Math.Max(1, level),
                            first.Gold, first.Ball, 0)), $"{stage.Id}, {level}");
                Assert.That(lost, Is.EqualTo(new WorldBattleReward((int)(gold * pay.gold_loss_share), 0, 0, 0, 0, 0)));
                Assert.That(first.Spray == stage.Spray, Is.EqualTo(level == 0), "the spray of the stage");

                WorldBattleReward Of(bool isWon, bool isFirst) =>
                    WorldBattleReward.Of(content, stage, level, isWon, isFirst, newcomer, new(1));
            }
    }
}
