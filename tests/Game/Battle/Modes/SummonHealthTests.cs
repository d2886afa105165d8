namespace Fablemarch.Game.Tests;

public sealed class SummonHealthTests : BattleBed
{
    /// <summary>
    /// The server calculates wounds with the formula in the rules. The units in the battle must have the same health.
    /// </summary>
    [Test]
    public void Core_and_parts_have_the_health_of_the_rules_at_every_rank(
        [Values(9400, 9410, 9420, 9430, 9440)] int unit)
    {
        for (int rank = 1; rank <= SummonRanks.HighestRank; rank++)
        {
            var core = Place(unit, isBlue: false, 12, 7, StageUnitScript.GetSuperMonsterRank(rank));
            var parts = core.Get<SuperMonsterController>()!.subParts;
            Assert.That(parts, Has.Count.EqualTo(5));
            foreach (var piece in parts.Prepend(core))
            {
                var status = piece.Get<StageUnitStatus>()!;
                var row = status.getUnit();
                float bare = row.GetSuperMonsterHPByRank(0), growth = row.GetSuperMonsterHPByRank(1) - bare;
                Assert.That(status.GetBaseHP(), Is.EqualTo(SummonRanks.Health(bare, growth, rank)),
                    $"{row.template} at {rank}");
            }
        }
    }
}
