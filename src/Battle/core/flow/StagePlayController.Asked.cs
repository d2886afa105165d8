namespace Fablemarch.Game;

// What others ask of the course of a battle, and what answers.
public partial class StagePlayController
{
    public int getWave() => wave;
    /// <summary>Where the current section begins, along x. Waves all come to the same one.</summary>
    public virtual float GetWaveStartPosX() => waveLength * (FirstSection - 1 + (wave == 0 || isWaveType ? 0 : wave));
    public void OpenSupplyBox(SceneObject box) => Command.send(Object, Command.Type.commandOpenSupplyBox, [box.Get<CommandName>()!.id]);
    public void pauseBuffTimer() => isBuffPause = true;
    public void resumeBuffTimer() => isBuffPause = false;
    [Named] public bool isBuffTimerPause() => isBuffPause;
    /// <summary>Whether the death of an object may hurt and bless others now.</summary>
    public bool IsObjectDeathDamageAndBuffOK() => !isPlayingSection && !isOver;

    // The boss, while he is introduced.
    public bool isPlayingBossDirection => bossEntrance is { Ended: false };
    /// <summary>In this section, from its first enemies until he has been named.</summary>
    public virtual bool IsBossToCome =>
        isStart && Battle.Units.getBossCount() > 0 && (isPlayingBossDirection || Battle.Units.boss.OrNull()?.Get<StageAIHandler>()!.isStartMobMove == false);
    public virtual Vector3 GetBossZoomInPos() => Battle.Camera.Moments.CloseUpOf(Battle.Units.boss!).Position;
    public virtual float GetBossZoomInFOV() => Battle.Camera.Moments.CloseUpOf(Battle.Units.boss!).FieldOfView;

    // What is told meanwhile.
    public bool isEvent => Tales.IsOn;
    [Named] public bool isEventEnd => Tales.IsOver;
    public virtual void SetEventState(bool isStart) => (Tales.IsOn, Tales.IsOver) = (isStart, false);
    public virtual void PlayEvent(int wave, StageEventScript.SECTION_KIND kind) => SectionTales.Play(wave, kind);
    public void StartHeroInBattleEvent() => Tales.TellAmidFight();

    // The way to the next section.
    public bool isPlayingSection => crossing.IsUnderWay;
    public bool isAllArrive { get => crossing.HaveAllArrived; set => crossing.HaveAllArrived = value; }
    public bool isCameraDefault => crossing.IsCameraStill;
    [Named] public bool isBossStage => crossing.IsToBoss;
    public void playGameCamera(float delay) => Start(crossing.Follow(delay));
    public bool CheckPlaySection() => !crossing.HaveAllArrived;
    protected IEnumerator<Wait> playNextSection() => crossing.Play();

    // What the lineup has done.
    public int getSurvivalCount() => score.Survivors;
    public int getKillCount() => score.Kills;
    public float getGiveAllDamage() => score.Given;
    public float getGetAllDamage() => score.Taken;
    public virtual string calculationResultPoint() => score.Formula;
    public virtual float getRankPoint() => GameMaster.Instance.IsChallenge ? 1 + 0.1f * (GameMaster.Instance.SelectedStageNow - 1) : 1;
}
