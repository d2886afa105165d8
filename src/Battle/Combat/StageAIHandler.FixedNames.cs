/*
 * Passes calls and reads on to the part of the unit that does the work: targets to Targeting,
 * paths to Movement, the entrance to Spawn. Nothing is stored here, so a property gives what its
 * part holds at the moment of reading. The static methods at the end act without a unit: they go
 * through BattleContext.Units to its GroupControl, which must exist by then. Names on the left can
 * mislead, so judge a call by its right side. Renaming a member or reordering its parameters
 * breaks callers in other projects.
 */
namespace Fablemarch.Battle;

// Fixed names for other projects. Code in src/Battle calls the part after the arrow.
public sealed partial class StageAIHandler
{
    [FixedName] public PatternScript? getAI() => pattern;

    // Targets.
    [FixedName] public SceneObject? target { get => Targeting.Target; set => Targeting.Target = value; }
    [FixedName] public SceneObject? nextTarget { get => Targeting.Next; set => Targeting.Next = value; }
    /// <summary>
    /// Reads Farthest, while GetMostFarTarget calls FindFarthest. Compare the two in Targeting
    /// before replacing one with the other.
    /// </summary>
    [FixedName] public SceneObject? mostFarTarget => Targeting.Farthest;
    [FixedName] public bool isInteractionMode => Targeting.HasOrder;
    [FixedName] public SceneObject? interactionTarget => Targeting.OrderedTarget;
    /// <summary>Rule by which the unit chooses its targets, a <see cref="PatternScript.TARGET"/>.</summary>
    [FixedName] public int getPatternTarget() => Targeting.Rule;
    [FixedName] public void TargetSetting(int rule) => Targeting.ChooseTarget(rule);
    /// <summary>
    /// Null is allowed by the signature and goes to Targeting.Set, whereas RemoveTarget goes to
    /// Clear and the target property assigns Target directly.
    /// </summary>
    [FixedName] public void setTarget(SceneObject? unit) => Targeting.Set(unit);
    [FixedName] public void findTarget(int rule) => Targeting.Find(rule);
    [FixedName] public void retargetInDamage(SceneObject attacker) => Targeting.ChooseUnlessAttacking(attacker);
    [FixedName] public void setTargetSkillEnd() => Targeting.ChooseAfterSkill();
    [FixedName] public void RemoveTarget() => Targeting.Clear();
    [FixedName] public void CheckDontTarget() => Targeting.DropHiddenTarget();
    [FixedName] public SceneObject? GetMostFarTarget() => Targeting.FindFarthest();
    [FixedName] public void SetInteractionMode(SceneObject? target, bool isOn) => Targeting.Send(target, isOn);
    /// <summary>
    /// Returns nothing: the units come back through the list, which the caller must create first.
    /// </summary>
    [FixedName] public void getExplosionTarget(List<SceneObject> targets) => Targeting.AddBlasted(targets);

    // Movement.
    [FixedName] public Agent? navAgnt => Movement.Agent;
    [FixedName] public Obstacle? navObstacle => Movement.Obstacle;
    [FixedName] public bool isDirectMove => Movement.IsStraight;
    [FixedName] public float GetReduceSpeed(float speed, float t) => Movement.Eased(speed, t);
    [FixedName] public void OffSectionMove() => Movement.EndWalkIn();
    [FixedName] public void OffReduceSpeed() => Movement.EndSlowing();
    [FixedName] public void startMoveToTarget() => Movement.Start();
    [FixedName] public void stopMoveToTarget() => Movement.Stop();
    [FixedName] public void stopMoveToTargetPhycis() => Movement.StandAside();
    [FixedName] public void CreateNavMesh() => Movement.FindComponents();
    /// <summary>
    /// Both arguments are bools, so swapping them still compiles: isOn comes first, then isStop.
    /// </summary>
    [FixedName] public void TurnNavMesh(bool isOn, bool isStop) => Movement.Turn(isOn, isStop);
    [FixedName] public void ScalingNavMesh() => Movement.Resize();
    [FixedName] public void Warp(Vector3 position) => Movement.Warp(position);
    /// <summary>Distance that the unit can go in a direction before it meets a wall, in metres.</summary>
    [FixedName] public float checkCollision(Vector3 direction, float distance) =>
        Movement.MeasureFreeWay(direction, distance);
    /// <summary>
    /// Returns a sequence of waits that the caller has to run step by step. A bare call doesn't
    /// carry the unit through its walk.
    /// </summary>
    [FixedName] public IEnumerator<Wait> DirectMoveBeforeAttack(float speed, float maxDistance) =>
        Movement.WalkIn(speed, maxDistance);
    [FixedName] public IEnumerator<Wait> PlayLineOutMobOut() => Movement.WalkOff();

    // Entrance.
    [FixedName] public int placeWave => Spawn.Wave;
    [FixedName] public int getPlaceWave() => Spawn.Wave;
    [FixedName] public float Delay => Spawn.Delay;
    [FixedName] public int StartDistance => Spawn.Distance;
    [FixedName] public bool isPreLoading => Spawn.IsEarly;
    [FixedName] public bool isStartMobMove => Spawn.HasBegun;
    /// <summary>
    /// Entrance holds a single kind, so at most one of these four flags is true. For PARABOLIC,
    /// isParabolic is true and isJump, isFenceGroup and IsSpecialMove are false; a kind without a
    /// flag leaves all four false.
    /// </summary>
    [FixedName] public bool isJump => Spawn.Entrance == MobAppearDirection.DIRECTION_KIND.FALL;
    [FixedName] public bool isParabolic => Spawn.Entrance == MobAppearDirection.DIRECTION_KIND.PARABOLIC;
    [FixedName] public bool isFenceGroup => Spawn.Entrance == MobAppearDirection.DIRECTION_KIND.FENCE;
    [FixedName] public bool IsSpecialMove => Spawn.Entrance == MobAppearDirection.DIRECTION_KIND.VINE;
    [FixedName] public float parabolicD => Spawn.Arc.Distance;
    [FixedName] public float parabolicH => Spawn.Arc.Height;
    [FixedName] public float parabolicT => Spawn.Arc.Time;
    [FixedName] public void SetData(int placeWave, float delay, int startDis, bool preloading) =>
        Spawn.Set(placeWave, delay, startDis, preloading);
    [FixedName] public void SetParabolicValue(float d, float h, float t) => Spawn.SetArc(d, h, t);
    [FixedName] public void startMobMove() => Spawn.EnterLater();
    /// <summary>
    /// Goes straight to Enter, like playMobMove, in spite of its name. The call that leads to
    /// EnterLater is startMobMove.
    /// </summary>
    [FixedName] public void startMobMoveDelay() => Spawn.Enter();
    [FixedName] public void playMobMove() => Spawn.Enter();
    [FixedName] public void mobMoveStartSetting() => Spawn.BeginWalk();
    [FixedName] public void mobMoveEndSetting() => Spawn.EndWalk();
    [FixedName] public void addMobsList() => Spawn.Announce();
    [FixedName] public void StartHP() => Spawn.ShowHealth();
    [FixedName] public void StartMobItem() => Spawn.ShowHelper();

    // All units.
    [FixedName] public static void startAllAI() => BattleContext.Units.GroupControl.Begin();
    [FixedName] public static void startAllAINextEvent() => BattleContext.Units.GroupControl.BeginWithoutStory();
    [FixedName] public static void MoveMobs() => BattleContext.Units.GroupControl.CallMobs();
    [FixedName] public static void startHeroAI() => BattleContext.Units.GroupControl.StartHeroes();
    [FixedName] public static void pauseHeroAI() => BattleContext.Units.GroupControl.PauseHeroes();
    [FixedName] public static void resumeHeroAI() => BattleContext.Units.GroupControl.ResumeHeroes();
    /// <summary>
    /// Resuming is Pause with false, so a change to GroupControl.Pause also affects this call.
    /// Heroes have their own pair of methods, PauseHeroes and ResumeHeroes.
    /// </summary>
    [FixedName] public static void resumeAllAI() => BattleContext.Units.GroupControl.Pause(false);
    [FixedName] public static void setHeroIdle() => BattleContext.Units.GroupControl.CalmHeroes();
}
