namespace Fablemarch.Battle;

public sealed class ConquestStagePlayController : StagePlayController
{
    public override void SetResult(bool isWin) => Show(ConquestMode.Tell(isWin));
}
