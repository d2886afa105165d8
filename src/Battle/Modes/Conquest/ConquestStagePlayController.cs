/*
 * Records the battle in the conquest's progress before its result is shown.
 */
namespace Fablemarch.Battle;

public sealed class ConquestStagePlayController : StagePlayController
{
    protected override void Report(bool isWin) => ShowWhenDue(ConquestMode.Tell(isWin));
}
