using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>
/// Controls a battle against a super monster in a round arena. The battle is won when the monster's core is destroyed.
/// </summary>
public class WarIslandPlayController : StagePlayController
{
    const float ArenaMargin = 0.5f; // Width of the border of the arena in which no unit appears.
    const float FreeRadius = 0.5f; // Radius of the free space that a unit needs to appear.
    const int Attempts = 30; // Number of random positions that are tried to find a free one for a unit.

    /// <summary>Seconds between the heroes' entrance and the end of the monster's entrance.</summary>
    const float HeroLeadSeconds = 2;

    /// <summary>Radius of the arena.</summary>
    protected virtual float Radius => 20;

    float Reach => mapRadius - ArenaMargin;

    public override void init()
    {
        base.init();
        (mapCenter, mapRadius) = (Vector3.Zero, Radius);
    }

    public override void StartBattleScene()
    {
        BattleContext.Display?.ShowDisplay(false);
        Start(BattleContext.Camera.playBlendingBattleCameraAnimation(isBlending: true));
        Start(Enter());
    }

    public override void StartPlay(float delay)
    {
        isStart = true;
        BattleContext.Display?.TurnOnMobInfo();
        startWave();
    }

    public override void startWave() => BattleContext.Units.GroupControl.BeginWithoutStory();

    public override void CheckGameEnd(bool immediatelyDefeat, bool isBlue)
    {
        if (isOver || !immediatelyDefeat && (isBlue ? !hmanager.CheckBlueDefeat() : !isMobDefeat())) return;
        bool isWon = !immediatelyDefeat && !isBlue;
        Command.send(Object, Command.Type.commandPlayHeroScene, [isWon ? 1 : 0]);
    }

    /// <summary>Always true, because this is only checked after the death of the core, which wins the battle.</summary>
    public override bool isMobDefeat() => true;

    public override void commandPlayHeroScene(CommandParameters parameters)
    {
        SetGameEnd();
        if (parameters.Int(0) != 0) WinBlueTeam();
        else DefeatBlueTeam();
    }

    public override Vector3 Middle => mapCenter;

    public override bool IsInSectionRange(Vector3 point) => Vector3.DistanceSquared(point, mapCenter) <= Reach * Reach;

    public override Vector3 GetRandomPosition(SceneObject unit, bool isIn, bool isCenter)
    {
        for (int attempt = 0; isIn && !isCenter && attempt < Attempts; attempt++)
        {
            var place = new Vector3(CommandDice.Between(-Reach, Reach), 0, CommandDice.Between(-Reach, Reach));
            if (IsEmptyPosition(place, FreeRadius)) return place;
        }
        return mapCenter;
    }

    public override void MoveMobsStartAI(List<SceneObject> units) { }

    public override void SetEventState(bool isStart) { }

    public override void PlayEvent(int wave, StageEventScript.SECTION_KIND kind) { }

    public override float getRankPoint() =>
        1 + 0.1f * Math.Max(0, GameMaster.Instance.SelectedBattle.SummonTarget!.Rank);

    protected override void Report(bool isWin)
    {
        int before = UserData.Instance.Exp, life = UserRecord.Instance.GetSummonCoreHP();
        SummonEnd.Request(WhileAlive((SummonEnd end) =>
        {
            if (end.IsSucceed()) ShowWhenDue(() => Open(end));
        }));

        void Open(SummonEnd end)
        {
            var result = new ResultUIData();
            result.initSummon(life);
            result.isWin = isWin;
            result.Fill(end, before);
            Show(result);
            if (isWin) SettingManager.Instance.SetInitSummonRankList(end.s_id, end.s_rank);
        }
    }

    IEnumerator<Wait> Enter()
    {
        float coming = 0;
        if (BattleContext.Units.GetSuperMonster() is { } monster)
        {
            monster.Get<SuperMonsterController>()!.SetHP();
            monster.Get<StageAIHandler>()!.Spawn.EnterLater();
            coming = monster.Get<StageAnimationHandler>()!.Clips.Come?.Length ?? 0;
        }
        yield return Wait.Seconds(MathF.Max(0, coming - HeroLeadSeconds));
        hmanager.playHeroScene();
    }
}
