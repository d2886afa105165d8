using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

public sealed class WorldRewardTests
{
    [TestCase(1, 0)]
    [TestCase(10, 9)]
    public void What_is_found_comes_as_often_as_the_list_says(int tale, int level)
    {
        const int Battles = 300_000;
        var world = World.Find();
        var dice = new Random(7);
        var found = new Dictionary<(FindKind, int), int>();
        for (int i = 0; i < Battles; i++)
        {
            var reward = WorldReward.Of(world, world.Stages[tale], level, isWon: true, isFirst: false, [], dice);
            foreach (var one in ((FindKind, int)[])[(FindKind.Mod, reward.Mod), (FindKind.Item, reward.Item), (FindKind.Spray, reward.Spray)])
                found[one] = found.GetValueOrDefault(one) + 1;
        }
        foreach (var find in world.Finds.World(tale, level))
        {
            double expected = find.Chance * Battles;
            Assert.That(found.GetValueOrDefault((find.Kind, find.Id)), Is.EqualTo(expected).Within(5 * Math.Sqrt(expected)), $"{find}");
        }
    }
}
