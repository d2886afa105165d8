namespace Fablemarch.Tools;

/// <summary>Battle controller for a battle that nobody can win or lose.</summary>
public sealed class EndlessBattleController : StagePlayController
{
    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue) { }
}
