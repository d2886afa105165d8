using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class WorldRewardTests
{
    [TestCase(1, 0)]
    [TestCase(10, 9)]
    public void Stage_rewards_drop_at_the_listed_rates(int stage, int level)
    {
        const int Battles = 300_000;
        var content = GameContent.Find();
        var dice = new Random(7);
        var found = new Dictionary<(DropKind, int), int>();
        for (int i = 0; i < Battles; i++)
        {
            var reward = WorldBattleReward.Of(content, content.Stages[stage], level, isWon: true, isFirst: false, [], dice);
            foreach (var one in ((DropKind, int)[])[(DropKind.Mod, reward.Mod), (DropKind.Item, reward.Item), (DropKind.Spray, reward.Spray)])
                found[one] = found.GetValueOrDefault(one) + 1;
        }
        foreach (var chance in content.DropRates.World(stage, level))
        {
            double expected = chance.Chance * Battles;
            Assert.That(found.GetValueOrDefault((chance.Kind, chance.Id)), Is.EqualTo(expected).Within(5 * Math.Sqrt(expected)), $"{chance}");
        }
    }
}
