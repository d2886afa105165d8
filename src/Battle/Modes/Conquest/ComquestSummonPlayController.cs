/*
 * Passes a battle's outcome to the conquest mode.
 */
namespace Fablemarch.Battle;

public sealed class ComquestSummonPlayController : WarIslandPlayController
{
    protected override void Report(bool isWin) => ShowWhenDue(ConquestMode.Tell(isWin));

    /// <summary>
    /// Negative ranks count as 0; rank 3 gives 1.3.
    /// </summary>
    public override float getRankPoint() => 1 + 0.1f * Math.Max(0, ConquestGameManager.Instance.rank);
}
