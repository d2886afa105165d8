namespace Fablemarch.Battle;

/// <summary>
/// Base class that controls a battle between two lineups. The battle ends when all heroes of one side are dead.
/// </summary>
public abstract class DuelPlayController : StagePlayController
{
    // PERF: without a window, no picture is drawn.
    protected internal override float LookSeconds => Loop.View.HasWindow ? 1 : 0;

    protected static LeagueHeroManager Lineups => (LeagueHeroManager)BattleContext.Heroes;

    public override void StartPlay(float delay) => Start(DelayStartPlay(delay + LookSeconds));

    public override void StartHeroAI()
    {
        using var units = Loop.RentList<SceneObject>();
        BattleContext.Units.GetBlueTeam(true, units);
        BattleContext.Units.GetRedTeam(true, units);
        foreach (var unit in units) unit.Get<StageAIHandler>()!.startAI();
    }

    /// <summary>
    /// Checks whether one side has lost. If the last heroes of both sides die together, the blue side has lost.
    /// </summary>
    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        if (isOver) return;
        bool isLost = immediatelyDefeat || Lineups.CheckBlueDefeat();
        if (isLost || Lineups.CheckRedDefeat())
            Command.send(Object, Command.Type.commandPlayHeroScene, [isLost ? 0 : 1]);
    }

    public override void commandPlayHeroScene(CommandParameters parameters)
    {
        MatchSpacing.End();
        SetGameEnd();
        if (parameters.Int(0) != 0) WinBlueTeam();
        else DefeatBlueTeam();
    }

    public override void MoveMobsStartAI(List<SceneObject> units) { }

    public override void SetEventState(bool isStart) { }

    public override void PlayEvent(int wave, StageEventScript.SECTION_KIND kind) { }

    /// <summary>
    /// Returns the points for the battle. They grow with the opponents' rank relative to the player's heroes.
    /// </summary>
    public override float getRankPoint() =>
        MathF.Max(0.1f, (getAvgRT(Lineups.redHeros) - getAvgRT(Lineups.blueHeros)) / 100 + 1);

    public static float getAvgRT(IEnumerable<SceneObject?> heroes)
    {
        var lineup = heroes.Take(LineupManager.MEMBEM_MAX).OfType<SceneObject>()
            .Select(static hero => hero.Get<StageUnitStatus>()!.GetHeroData());
        return lineup.Select(static hero => (float)(hero.Rank + hero.Tech)).DefaultIfEmpty().Average();
    }

    /// <summary>Starts the fight when all heroes have entered.</summary>
    protected virtual void Begin()
    {
        BattleContext.Units.GroupControl.BeginWithoutStory();
        isStart = true;
    }

    IEnumerator<Wait> DelayStartPlay(float delay)
    {
        yield return Wait.Seconds(delay);
        Begin();
    }
}
