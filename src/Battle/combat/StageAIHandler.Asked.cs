/*
 * Gives the rest of the battle one surface for a unit's mind and passes each question or order to
 * the part that answers it: strategy, targeting, movement or spawning. Those parts hold the state,
 * so a property here reads the present value and setting target or nextTarget writes straight into
 * Targeting. A few answers come from the mind itself, such as its team, its pattern and whether it
 * has started or ended. The static methods at the end go to the GroupControl of the current battle
 * and concern many units at once.
 */
namespace Fablemarch.Battle;

// What others ask of a mind and tell it, and which of its parts answers.
public sealed partial class StageAIHandler
{
    public bool isEnd() => isEnd_;
    public bool isStart() => isAIStart;
    public bool IsBlueTeam() => team == TEAM.BLUE;
    public bool IsRedTeam() => team == TEAM.RED;
    public void SetTeam(bool isBlue) => team = isBlue ? TEAM.BLUE : TEAM.RED;
    public bool isBlueSummon { get; private set; }
    public bool isRedSummon { get; private set; }
    /// <summary>
    /// The state is read from the body's animation handler, so the mind has no second copy that
    /// could fall out of step with it.
    /// </summary>
    public bool IsInitORCome() => aniHandler.GetNowState() is ActorState.INIT or ActorState.COME;
    [FixedName] public PatternScript? getAI() => pattern;
    /// <summary>
    /// Passes only a pattern whose condition is ALL; a pattern with any other condition gets false
    /// here.
    /// </summary>
    public bool canCondition(PatternScript pattern) => pattern.condition == PatternScript.CONDITION.ALL;
    /// <summary>
    /// Returns at once; callDeactiveDelay is handed to After together with the seconds to wait.
    /// </summary>
    public void setDeactiveDelay(float seconds) => After(seconds, callDeactiveDelay);

    // Its strategy.
    public void doPattern(PatternScript pattern) => extensionAI.DoPattern(pattern);
    /// <summary>Answers how many seconds the attack takes.</summary>
    public float commonAttack(int index) => extensionAI.CommonAttack(index);
    public void getDamageTarget(List<SceneObject> targets) => extensionAI.getDamageTarget(targets);
    public void getSkillTarget(HeroSkill skill, List<SceneObject> targets, bool isIncludeHide) => extensionAI.GetSkillTarget(skill, targets, isIncludeHide);
    /// <summary>
    /// The raw parameters go on to the strategy, which has to read them itself; commandMoveTarget,
    /// by contrast, turns them into a MoveCommand first.
    /// </summary>
    public void commandPlayTurn(CommandParameters parameters) => extensionAI.PlayTurn(parameters);
    public void commandManualMove(CommandParameters parameters) => extensionAI.commandManualMove(parameters);

    // Whom it fights.
    public SceneObject? target { get => Targeting.Target; set => Targeting.Target = value; }
    public SceneObject? nextTarget { get => Targeting.Next; set => Targeting.Next = value; }
    public SceneObject? mostFarTarget => Targeting.Farthest;
    public bool isInteractionMode => Targeting.HasOrder;
    public SceneObject? interactionTarget => Targeting.OrderedTarget;
    public StageAnimationHandler? GetTargetAnimationHandler() => Targeting.Body;
    /// <summary>A <see cref="PatternScript.TARGET"/>.</summary>
    [FixedName] public int getPatternTarget() => Targeting.Rule;
    [FixedName] public void TargetSetting(int rule) => Targeting.Choose(rule);
    public void setTarget(SceneObject? unit) => Targeting.Set(unit);
    public void findTarget() => Targeting.Find(Targeting.Rule);
    public void findTarget(int rule) => Targeting.Find(rule);
    /// <summary>
    /// The same as TargetSetting with the rule already in force, so the rule stays and only the
    /// choice is made again.
    /// </summary>
    public void retargeting() => Targeting.Choose(Targeting.Rule);
    public void retargetInDamage(SceneObject attacker) => Targeting.ChooseUnless(attacker);
    [FixedName] public void setTargetSkillEnd() => Targeting.AfterSkill();
    [FixedName] public void RemoveTarget() => Targeting.Forget();
    public void CheckDontTarget() => Targeting.LoseHidden();
    public SceneObject? GetMostFarTarget() => Targeting.FindFarthest();
    /// <summary>
    /// A skill without a buff gives null for the kind, which equals no kind, so the answer is
    /// false.
    /// </summary>
    public bool IsMostFarTargetSkill(HeroSkill skill) => skill.MyBuff?.Kind == Unit.BUFF_KIND.BUFF_CHARGE3;
    public void SetInteractionMode(SceneObject? target, bool isOn) => Targeting.Send(target, isOn);
    public void getExplosionTarget(List<SceneObject> targets) => Targeting.AddBlasted(targets);

    // How it gets about.
    [FixedName] public Agent? navAgnt => Movement.Agent;
    [FixedName] public Obstacle? navObstacle => Movement.Obstacle;
    public bool isDirectMove => Movement.IsStraight;
    public float getMovingSpeed() => Movement.Speed;
    [FixedName] public float GetReduceSpeed(float speed, float t) => Movement.Eased(speed, t);
    public void OffSectionMove() => Movement.EndWalkIn();
    public void OffReduceSpeed() => Movement.EndSlowing();
    public void startMoveToTarget() => Movement.Start();
    public void stopMoveToTarget() => Movement.Stop();
    public void stopMoveToTargetPhycis() => Movement.StandAside();
    [FixedName] public void CreateNavMesh() => Movement.Find();
    [FixedName] public void TurnNavMesh(bool isOn, bool isStop) => Movement.Turn(isOn, isStop);
    public void ScalingNavMesh() => Movement.Resize();
    public void Warp(Vector3 position) => Movement.Warp(position);
    /// <summary>How far the unit can go that way before a wall.</summary>
    public float checkCollision(Vector3 direction, float distance) => Movement.FreeWay(direction, distance);
    /// <summary>
    /// The walk comes back as a sequence of waits, so the caller has to run it step by step.
    /// </summary>
    public IEnumerator<Wait> DirectMoveBeforeAttack(float speed, float maxDistance) => Movement.WalkIn(speed, maxDistance);
    public IEnumerator<Wait> PlayLineOutMobOut() => Movement.WalkOff();
    public void commandMoveTarget(CommandParameters parameters) => Movement.Go(MoveCommand.Read(parameters));

    // How it comes onto the field.
    [FixedName] public int placeWave => Spawn.Wave;
    [FixedName] public int getPlaceWave() => Spawn.Wave;
    public float Delay => Spawn.Delay;
    [FixedName] public int StartDistance => Spawn.Distance;
    public bool isPreLoading => Spawn.IsEarly;
    public bool isStartMobMove => Spawn.HasBegun;
    /// <summary>
    /// This and the other tests of Spawn.How read one value, which SetJump, SetFenceGroup,
    /// SetSpecialMove and SetMobItem overwrite. The last call wins: after SetJump and then
    /// SetFenceGroup, isFenceGroup is true and isJump is false.
    /// </summary>
    [FixedName] public bool isJump => Spawn.How == MobAppearDirection.DIRECTION_KIND.FALL;
    [FixedName] public bool isParabolic => Spawn.How == MobAppearDirection.DIRECTION_KIND.PARABOLIC;
    [FixedName] public bool isFenceGroup => Spawn.How == MobAppearDirection.DIRECTION_KIND.FENCE;
    [FixedName] public bool IsSpecialMove => Spawn.How == MobAppearDirection.DIRECTION_KIND.VINE;
    public bool isMobItem => Spawn.How == MobAppearDirection.DIRECTION_KIND.MOB_ITEM;
    [FixedName] public float parabolicD => Spawn.Arc.Distance;
    [FixedName] public float parabolicH => Spawn.Arc.Height;
    [FixedName] public float parabolicT => Spawn.Arc.Time;
    public void SetData(int placeWave, float delay, int startDis, bool preloading) => Spawn.Set(placeWave, delay, startDis, preloading);
    public void SetJump() => Spawn.How = MobAppearDirection.DIRECTION_KIND.FALL;
    /// <summary>
    /// The order is distance, height, time; parabolicD, parabolicH and parabolicT read the same arc
    /// from Spawn.
    /// </summary>
    public void SetParabolicValue(float d, float h, float t) => Spawn.SetArc(d, h, t);
    public void SetFenceGroup() => Spawn.How = MobAppearDirection.DIRECTION_KIND.FENCE;
    public void SetSpecialMove() => Spawn.How = MobAppearDirection.DIRECTION_KIND.VINE;
    public void SetMobItem() => Spawn.How = MobAppearDirection.DIRECTION_KIND.MOB_ITEM;
    public void startMobMove() => Spawn.Begin();
    /// <summary>
    /// Adds no wait of its own: it goes straight on to playMobMove, so a caller that wants a pause
    /// must have waited already.
    /// </summary>
    public void startMobMoveDelay() => playMobMove();
    public void playMobMove() => Spawn.Come();
    public void mobMoveStartSetting() => Spawn.BeginWalk();
    public void mobMoveEndSetting() => Spawn.EndWalk();
    public void addMobsList() => Spawn.Announce();
    public void StartHP() => Spawn.ShowHealth();
    [FixedName] public void StartMobItem() => Spawn.ShowHelper();
    /// <summary>
    /// A unit without a ShadowScript is passed over without complaint.
    /// </summary>
    public void StartShadow() => Object.Get<ShadowScript>()?.TurnOnShadow();
    public void StartAIEvent() => OnStartAIEvent();

    // What is said to everybody.
    [FixedName] public static void startAllAI() => BattleContext.Units.GroupControl.Begin();
    /// <summary>
    /// Begins the groups by another way than startAllAI, namely without the story. Choose between
    /// the two by whether the story may take part.
    /// </summary>
    [FixedName] public static void startAllAINextEvent() => BattleContext.Units.GroupControl.BeginWithoutStory();
    [FixedName] public static void MoveMobs() => BattleContext.Units.GroupControl.CallMobs();
    [FixedName] public static void startHeroAI() => BattleContext.Units.GroupControl.StartHeroes();
    [FixedName] public static void pauseHeroAI() => BattleContext.Units.GroupControl.PauseHeroes();
    [FixedName] public static void resumeHeroAI() => BattleContext.Units.GroupControl.ResumeHeroes();
    /// <summary>
    /// Shares one switch with resumeAllAI: true pauses, false resumes. The heroes have a pair of
    /// their own, pauseHeroAI and resumeHeroAI, which goes through other methods of GroupControl.
    /// </summary>
    public static void pauseAllAI() => BattleContext.Units.GroupControl.Pause(true);
    [FixedName] public static void resumeAllAI() => BattleContext.Units.GroupControl.Pause(false);
    [FixedName] public static void setHeroIdle() => BattleContext.Units.GroupControl.CalmHeroes();
}
