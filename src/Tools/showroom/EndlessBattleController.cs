namespace Fablemarch.Tools;

/// <summary>A fight that nobody can win or lose: who falls is missed, and no more.</summary>
public sealed class EndlessBattleController : StagePlayController
{
    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue) { }
}
