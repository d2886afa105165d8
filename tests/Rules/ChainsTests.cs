namespace Fablemarch.Rules.Tests;

public sealed class ChainsTests
{
    /// <summary>Heroes with an odd id begin a chain, 2 continues it, the other even ids end it.</summary>
    [TestCase("1,3,2,4,6", 30, "1,2,4 1,2,6 3,2,4 3,2,6 1,2,0 3,2,0 1,0,0 3,0,0")]
    [TestCase("2,4,6,0,0", 30, "")]
    [TestCase("1,3,4,6,0", 30, "1,0,0 3,0,0")]
    [TestCase("1,2,4,6,3", 29, "")]
    public void Complete_chains_come_before_shorter_ones(string lineup, int rank, string chains)
    {
        var heroes = lineup.Split(',').Select(int.Parse).Select(id => (id, rank, id % 2 == 1 ? 1 : id == 2 ? 2 : 3));
        Assert.That(string.Join(' ', ChainAttackRules.Of(heroes).Select(chain => string.Join(',', chain))),
            Is.EqualTo(chains));
    }
}
