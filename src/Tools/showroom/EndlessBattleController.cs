namespace Fablemarch.Tools;

/// <summary>The rules of a battle that nobody can win or lose.</summary>
public sealed class EndlessBattleController : StagePlayController
{
    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue) { }
}
