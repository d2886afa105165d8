namespace Fablemarch.Battle;

/// <summary>
/// Starts and ends the close-ups of a battle: of bosses, falling units and winners. Tells others whom the camera shows.
/// </summary>
public sealed partial class CameraCloseUps : CameraFeature
{
    /// <summary>Real seconds in which the camera draws back from a close-up at the end of a battle.</summary>
    const float LeavingSeconds = 0.8f;

    readonly BossCloseUp bossCloseUp;
    Coroutine? watchingFall, watchingBoss, watchingEnd;

    // Real time at which the camera has begun to draw back from a close-up at the end of a battle.
    double leaving = double.MinValue;

    public CameraCloseUps() => bossCloseUp = new(this);

    /// <summary>The fall that the camera shows. Null if it shows none.</summary>
    internal FallCloseUp? Fall { get; set; }

    /// <summary>Whether the camera shows the fall of a boss or of the last opponent.</summary>
    public bool IsWatchingFall => watchingFall is { Ended: false };

    /// <summary>The boss or last opponent whose fall the camera shows. Null if it shows none.</summary>
    [NullIfDestroyed] public SceneObject? Fallen => Fall?.Fallen.OrNull();

    /// <summary>
    /// Hero of the last blow against a boss: the one named by the banner, or the nearest one without a banner. Others
    /// move aside so that the hero is visible. Null if the camera doesn't show a blow.
    /// </summary>
    [NullIfDestroyed] public SceneObject? Striker => Fall?.Striker.OrNull();

    /// <summary>
    /// The picture of the shot that decides the battle. Null if the camera doesn't show one at this moment.
    /// </summary>
    internal ShotPicture? Shot => Fall?.Shot;

    /// <summary>
    /// Whether the hero whom the camera shows with the falling unit is at its right side. The unit then falls to the
    /// left.
    /// </summary>
    public bool IsWinnerAtRight { get; internal set; }

    /// <summary>
    /// Whether the close-up of the falling boss, which also names the hero who has defeated the boss, isn't over yet.
    /// The heroes gather afterwards.
    /// </summary>
    public bool IsFallUnfinished => Fall is { IsUnfinished: true };

    /// <summary>
    /// Whether the fight stands still, and a close-up shows the boss for whom a story offers a chain attack.
    /// </summary>
    public bool IsBossOffered => watchingBoss is { Ended: false } && BattleContext.Clock.isChain
        && BattleContext.Field.chainAttackManager.OrNull()?.OfferedTarget != null;

    /// <summary>
    /// Whether a boss uses its skill for low health or is revived during the fight, so that nothing may hide it.
    /// </summary>
    public bool IsBossOnView => watchingBoss is { Ended: false };

    internal static bool IsBossSpeaking =>
        !BattleContext.IsOver && BattleContext.Field.stageEvent?.IsBossSpeaking == true;

    /// <summary>
    /// Whether the heroes fight against living enemies at normal speed, so that the player must see all of them.
    /// </summary>
    internal static bool IsFightGoingOn =>
        BattleContext.Controller is { isOver: false } battle && BattleContext.Heroes.isSkillOK()
        // In duels and against super monsters, the battle ends with its only fight, and there are no mobs to count.
        && (BattleMode.Current.IsDuel || BattleMode.Current.IsSummon || !battle.isMobDefeat())
        && !BattleContext.Clock.isDeath && !BattleContext.Clock.isChain;

    /// <summary>
    /// Whether the title and the hero cards have left the picture, so that a falling unit can fill it.
    /// </summary>
    internal static bool IsFreeOfDisplay =>
        (BattleContext.IsDecided || BattleMode.Current.IsDuel) && BattleContext.Display?.IsDisplayShown == false;

    /// <summary>Whether the camera still draws back quickly from a close-up at the end of a battle.</summary>
    internal bool IsDrawingBack => SinceLeaving <= LeavingSeconds;

    /// <summary>
    /// Share of the distance that the camera draws back in this frame, see <see cref="CameraManager.Glide"/>. It starts
    /// slowly.
    /// </summary>
    internal float StepBack => 0.18f * Ease.Soft.At(MathF.Min(1, SinceLeaving / 0.4f));

    float SinceLeaving => (float)(Clock.RealNow - leaving);

    /// <summary>
    /// Whether a unit isn't shown now because an edge of the picture would cut it off: a creature that heroes have
    /// summoned, while they cheer after a won round, or an enemy that has fallen before the last one, whose fall the
    /// camera shows. That enemy could also lie between the last one and the hero. The player sees a boss again when the
    /// heroes gather beside it.
    /// </summary>
    public bool LeavesOut(SceneObject unit)
    {
        bool isRoundWon = watchingEnd is { Ended: false } && BattleContext.Phase == EndingPhase.Fight;
        if (isRoundWon) return unit.Get<StageAIHandler>()?.isBlueSummon == true;
        if (!IsWatchingFall || unit == Fallen || Shot is { HasBegun: false }) return false;
        if (BattleContext.Phase != EndingPhase.Fall) return false;
        bool isDead = unit.Get<StageAIHandler>()?.IsRedTeam() == true && unit.Get<StageUnitStatus>()?.isDie() == true;
        if (!isDead || Shot != null || !BattleMode.Current.HasStory) return isDead;
        return IsInPicture(unit, VisualSize.FarthestReachOf(unit)); // Otherwise the camera leaves it out anyway.
    }

    /// <summary>
    /// Shows the fall of a boss or of the last opponent, together with the attacker or the nearest hero, or with all
    /// heroes of a chain attack. Does nothing if the player has fixed the camera, or while it shows another fall. But
    /// the last enemy of a battle replaces a unit that isn't a boss.
    /// </summary>
    /// <param name="striker">Hero of the last blow. Null if the blow isn't shown.</param>
    public void ShowFall(SceneObject boss, SceneObject? striker)
    {
        if (Rig.isFix || IsWatchingFall && !IsFallReplaceable()) return;
        // A hero's panel and the results of a film would cover the fall. Results without a film are shown above it.
        BattleContext.Display?.CloseHeroInfo();
        if (BattleContext.Field.chainAttackManager is { Destroyed: false, IsShown: false })
            BattleContext.Display?.HideChainAttackResultUI();
        watchingFall?.Stop();
        watchingBoss?.Stop();
        var attacker = striker != boss && IsAlive(striker) ? striker : null;
        var winner = attacker != null ? attacker : FallCloseUp.FindNearestHero(boss);
        IsWinnerAtRight = winner != null && LastBlow.FindDrawnPlace(winner).X > boss.Transform.Position.X;
        List<SceneObject> winners = [.. BattleContext.Field.chainAttackManager.OrNull()?.ShownStrikers ?? []];
        if (winners.Count == 0 && winner != null) winners.Add(winner);
        // The colour for a fallen hero would remain for the whole slow motion.
        Rig.mainCamera.Object.Get<CameraEffectManager>()?.StopDieEffect();
        var shot = winners.Count > 1 ? null : ShotPicture.Create(Rig, attacker, boss);
        Fall = new(this, boss, attacker, winners) { Shot = shot };
        watchingFall = Start(Fall.Play());
    }

    /// <summary>Whether the last enemy may interrupt the close-up of the present fall.</summary>
    bool IsFallReplaceable() => BattleContext.Controller is { IsWon: true }
        && Fallen?.Get<StageUnitStatus>()?.getUnit().kind != Unit.KIND.BOSS;

    internal static bool IsAlive(SceneObject? unit) => unit is { Destroyed: false, ActiveInScene: true }
        && unit.Get<StageUnitStatus>()?.isDie() != true;

    /// <summary>Ends the close-up of a fall, so that the camera can show the winners.</summary>
    public void EndFall() => watchingFall?.Stop();

    /// <summary>
    /// Shows a close-up of a boss that uses its skill for low health, falls and is revived, or can be hit by the chain
    /// attack that a story offers.
    /// </summary>
    public void ShowBoss(SceneObject boss)
    {
        if (!Rig.isFix && !IsWatchingFall && watchingBoss is not { Ended: false })
            watchingBoss = Start(bossCloseUp.Play(boss));
    }

    /// <summary>
    /// Shows a close-up at the end of a battle, after any close-up of a fall has ended. It shows the winners, or the
    /// defeated heroes on their knees.
    /// </summary>
    /// <param name="centre">Those at whose sides they stand, such as the boss that they have fought. The camera also
    /// shows them. May be empty.</param>
    /// <param name="isCut">Whether the picture changes at once. Otherwise the camera moves.</param>
    public void ShowWinners(List<SceneObject> winners, IReadOnlyList<SceneObject> centre,
        CloseUpText text = CloseUpText.Banner, bool isCut = false)
    {
        var heroes = winners.FindAll(static winner => winner is { Destroyed: false });
        // After another close-up of this kind, the camera stands still, or has only begun to move.
        if (!IsDrawingBack || watchingEnd is { Ended: false }) DrawBack();
        watchingEnd?.Stop();
        if (heroes.Count > 0) watchingEnd = Start(new FinalCloseUp(this, heroes, centre, text, isCut).Play());
    }

    /// <summary>Ends the close-up of the winners, so that the camera follows the next fight.</summary>
    public void EndWinners() => watchingEnd?.Stop();

    /// <summary>Lets the camera draw back slowly from now on.</summary>
    internal void DrawBack() => leaving = Clock.RealNow;

    /// <summary>Hides all labels and lets effects run in real time during a close-up, or ends both.</summary>
    internal void ShowAlone(bool on)
    {
        Loop.View.FlashesPass = on;
        if (Loop.Scenes.Get<BattleLabelLayout>() is { } layout) layout.IsHushed = on;
    }

    /// <summary>Coroutine that slowly widens the camera's field of view while the heroes leave.</summary>
    [FixedName] public IEnumerator<Wait> playExitCamera()
    {
        Rig.cameraMode = CameraManager.CAMERA_MODE.CAMERA_MODE_NONE;
        while (Rig.mainCamera.FieldOfView < 19)
        {
            Rig.mainCamera.FieldOfView += 0.07f;
            yield return Wait.Step;
        }
    }
}
