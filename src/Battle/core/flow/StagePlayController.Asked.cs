namespace Fablemarch.Battle;

// What others ask of the course of a battle, and what answers.
public partial class StagePlayController
{
    public int getWave() => wave;
    /// <summary>Where the current section begins, along x. Waves all come to the same one.</summary>
    public virtual float GetWaveStartPosX() => waveLength * (FirstSection - 1 + (wave == 0 || isWaveType ? 0 : wave));
    public void OpenSupplyBox(SceneObject box) => Command.send(Object, Command.Type.commandOpenSupplyBox, [box.Get<CommandName>()!.id]);
    public void pauseBuffTimer() => isBuffPause = true;
    public void resumeBuffTimer() => isBuffPause = false;
    [FixedName] public bool isBuffTimerPause() => isBuffPause;
    /// <summary>Whether the death of an object may hurt and bless others now.</summary>
    public bool IsObjectDeathDamageAndBuffOK() => !isPlayingSection && !isOver;

    // The boss, while he is introduced.
    public bool isPlayingBossDirection => bossEntrance is { Ended: false };
    /// <summary>In this section, from its first enemies until he has been named.</summary>
    public virtual bool IsBossToCome =>
        isStart && BattleContext.Units.getBossCount() > 0
        && (isPlayingBossDirection || BattleContext.Units.boss.OrNull()?.Get<StageAIHandler>()!.Spawn.HasBegun == false);
    public virtual Vector3 GetBossZoomInPos() => BattleContext.Camera.Moments.CloseUpOf(BattleContext.Units.boss!).Position;
    public virtual float GetBossZoomInFOV() => BattleContext.Camera.Moments.CloseUpOf(BattleContext.Units.boss!).FieldOfView;

    // What is told meanwhile.
    public bool isEvent => SectionStory.IsOn;
    [FixedName] public bool isEventEnd => SectionStory.IsOver;
    public virtual void SetEventState(bool isStart) => (SectionStory.IsOn, SectionStory.IsOver) = (isStart, false);
    public virtual void PlayEvent(int wave, StageEventScript.SECTION_KIND kind) => SectionStory.Play(wave, kind);
    public void StartHeroInBattleEvent() => SectionStory.TellAmidFight();

    // The way to the next section.
    public bool isPlayingSection => sectionTransition.IsUnderWay;
    public bool isAllArrive { get => sectionTransition.HaveAllArrived; set => sectionTransition.HaveAllArrived = value; }
    public bool isCameraDefault => sectionTransition.IsCameraStill;
    [FixedName] public bool isBossStage => sectionTransition.IsToBoss;
    public void playGameCamera(float delay) => Start(sectionTransition.Follow(delay));
    public bool CheckPlaySection() => !sectionTransition.HaveAllArrived;
    protected IEnumerator<Wait> playNextSection() => sectionTransition.Play();

    // What the lineup has done.
    public int getSurvivalCount() => score.Survivors;
    public int getKillCount() => score.Kills;
    public float getGiveAllDamage() => score.Given;
    public float getGetAllDamage() => score.Taken;
    public virtual string calculationResultPoint() => score.Formula;
    public virtual float getRankPoint() => GameMaster.Instance.IsChallenge ? 1 + 0.1f * (GameMaster.Instance.SelectedStageNow - 1) : 1;
}
