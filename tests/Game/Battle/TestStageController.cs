namespace Fablemarch.Game.Tests;

/// <summary>
/// Records the result of a battle without a server. Its units start to fight without story or entrance.
/// </summary>
public sealed class TestStageController : StagePlayController
{
    public bool? Result { get; private set; }

    public bool IsInWaves { get; set; }

    public override bool isWaveType => IsInWaves;

    public override void startWave()
    {
        resumeBuffTimer();
        foreach (var mob in BattleContext.Units.getInvisibleMobs([], isOnlyPreloading: false))
            mob.Get<StageAIHandler>()!.startAI();
        StartHeroAI();
    }

    public override void SetResult(bool isWin) => Result = isWin;

    protected override void Report(bool isWin) { }
}
