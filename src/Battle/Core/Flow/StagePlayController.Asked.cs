namespace Fablemarch.Battle;

// Members that other classes call to learn about the battle's state.
public partial class StagePlayController
{
    public int getWave() => wave;
    /// <summary>Position along x where the current section begins. All waves come to the same section.</summary>
    public virtual float GetWaveStartPosX() => waveLength * (FirstSection - 1 + (wave == 0 || isWaveType ? 0 : wave));
    public void OpenSupplyBox(SceneObject box) =>
        Command.send(Object, Command.Type.commandOpenSupplyBox, [box.Get<CommandName>()!.id]);
    public void pauseBuffTimer() => isBuffPause = true;
    public void resumeBuffTimer() => isBuffPause = false;
    [FixedName] public bool isBuffTimerPause() => isBuffPause;
    /// <summary>
    /// Whether destroyed objects may currently damage nearby units and give buffs. False between two sections and after
    /// the battle.
    /// </summary>
    public bool IsObjectDeathDamageAndBuffOK() => !isPlayingSection && !isOver;

    // Entrance of the boss.
    public bool isPlayingBossDirection => bossEntrance is { Ended: false };
    /// <summary>Whether this section has a boss whose introduction, a short cut scene, isn't over yet.</summary>
    public virtual bool IsBossToCome =>
        isStart && BattleContext.Units.getBossCount() > 0
        && (isPlayingBossDirection
            || BattleContext.Units.boss?.Get<StageAIHandler>()!.Spawn.HasBegun == false);
    public virtual Vector3 GetBossZoomInPos() =>
        BattleContext.Camera.CloseUps.FindView(BattleContext.Units.boss!).Position;
    public virtual float GetBossZoomInFOV() =>
        BattleContext.Camera.CloseUps.FindView(BattleContext.Units.boss!).FieldOfView;

    // Story scenes.
    public bool isEvent => SectionStory.IsOn;
    [FixedName] public bool isEventEnd => SectionStory.IsOver;
    public virtual void SetEventState(bool isStart) => (SectionStory.IsOn, SectionStory.IsOver) = (isStart, false);
    public virtual void PlayEvent(int wave, StageEventScript.SECTION_KIND kind) => SectionStory.Play(wave, kind);
    public void StartHeroInBattleEvent() => SectionStory.PlayAmidFight();

    // Transition to the next section.
    public bool isPlayingSection => sectionTransition.IsUnderWay;
    public bool isAllArrive { get => sectionTransition.HaveAllArrived; set =>
        sectionTransition.HaveAllArrived = value; }

    /// <summary>
    /// Seconds until the enemies of the next section or wave begin to enter. The largest number if it isn't known yet.
    /// </summary>
    internal float SecondsToNextWave =>
        isWaveType ? MathF.Max(0, (float)(nextWave - Clock.Now)) : sectionTransition.SecondsToArrival;

    public bool isCameraDefault => sectionTransition.IsCameraStill;
    [FixedName] public bool isBossStage => sectionTransition.IsToBoss;
    public void playGameCamera(float delay) => Start(sectionTransition.Follow(delay));
    public bool CheckPlaySection() => !sectionTransition.HaveAllArrived;
    protected IEnumerator<Wait> playNextSection() => sectionTransition.Play();

    // Results of the lineup.
    public int getSurvivalCount() => score.Survivors;
    public int getKillCount() => score.Kills;
    public float getGiveAllDamage() => score.Given;
    public float getGetAllDamage() => score.Taken;
    public virtual string calculationResultPoint() => score.Formula;
    public virtual float getRankPoint() =>
        GameMaster.Instance.IsChallenge ? 1 + 0.1f * (GameMaster.Instance.SelectedStageNow - 1) : 1;
}
