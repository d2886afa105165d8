namespace Fablemarch.Battle;

public sealed class ComquestSummonPlayController : WarIslandPlayController
{
    public override void SetResult(bool isWin) => Show(ConquestMode.Tell(isWin));

    public override float getRankPoint() => 1 + 0.1f * Math.Max(0, ConquestGameManager.Instance.rank);
}
