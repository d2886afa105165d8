namespace Fablemarch.Game;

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
    public bool IsInitORCome() => aniHandler.GetNowState() is ActorState.INIT or ActorState.COME;
    [Named] public PatternScript? getAI() => pattern;
    public bool canCondition(PatternScript pattern) => pattern.condition == PatternScript.CONDITION.ALL;
    public void setDeactiveDelay(float seconds) => After(seconds, callDeactiveDelay);

    // Its strategy.
    public void doPattern(PatternScript pattern) => extensionAI.DoPattern(pattern);
    /// <summary>Answers how many seconds the attack takes.</summary>
    public float commonAttack(int index) => extensionAI.CommonAttack(index);
    public void getDamageTarget(List<SceneObject> targets) => extensionAI.getDamageTarget(targets);
    public void getSkillTarget(HeroSkill skill, List<SceneObject> targets, bool isIncludeHide) => extensionAI.GetSkillTarget(skill, targets, isIncludeHide);
    public void commandPlayTurn(Parameters parameters) => extensionAI.PlayTurn(parameters);
    public void commandManualMove(Parameters parameters) => extensionAI.commandManualMove(parameters);

    // Whom it fights.
    public SceneObject? target { get => Targeting.Target; set => Targeting.Target = value; }
    public SceneObject? nextTarget { get => Targeting.Next; set => Targeting.Next = value; }
    public SceneObject? mostFarTarget => Targeting.Farthest;
    public bool isInteractionMode => Targeting.IsOnErrand;
    public SceneObject? interactionTarget => Targeting.Errand;
    public StageAnimationHandler? GetTargetAnimationHandler() => Targeting.Body;
    /// <summary>A <see cref="PatternScript.TARGET"/>.</summary>
    [Named] public int getPatternTarget() => Targeting.Rule;
    [Named] public void TargetSetting(int rule) => Targeting.Choose(rule);
    public void setTarget(SceneObject? unit) => Targeting.Set(unit);
    public void findTarget() => Targeting.Find(Targeting.Rule);
    public void findTarget(int rule) => Targeting.Find(rule);
    public void retargeting() => Targeting.Choose(Targeting.Rule);
    public void retargetInDamage(SceneObject attacker) => Targeting.ChooseUnless(attacker);
    [Named] public void setTargetSkillEnd() => Targeting.AfterSkill();
    [Named] public void RemoveTarget() => Targeting.Forget();
    public void CheckDontTarget() => Targeting.LoseHidden();
    public SceneObject? GetMostFarTarget() => Targeting.FindFarthest();
    public bool IsMostFarTargetSkill(HeroSkill skill) => skill.MyBuff?.Kind == Unit.BUFF_KIND.BUFF_CHARGE3;
    public void SetInteractionMode(SceneObject? target, bool isOn) => Targeting.Send(target, isOn);
    public void getExplosionTarget(List<SceneObject> targets) => Targeting.AddBlasted(targets);

    // How it gets about.
    [Named] public Agent? navAgnt => Feet.Agent;
    [Named] public Obstacle? navObstacle => Feet.Obstacle;
    public bool isDirectMove => Feet.IsStraight;
    public float getMovingSpeed() => Feet.Speed;
    [Named] public float GetReduceSpeed(float speed, float t) => Feet.Eased(speed, t);
    public void OffSectionMove() => Feet.EndMarch();
    public void OffReduceSpeed() => Feet.EndSlowing();
    public void startMoveToTarget() => Feet.Start();
    public void stopMoveToTarget() => Feet.Stop();
    public void stopMoveToTargetPhycis() => Feet.StandAside();
    [Named] public void CreateNavMesh() => Feet.Find();
    [Named] public void TurnNavMesh(bool isOn, bool isStop) => Feet.Turn(isOn, isStop);
    public void ScalingNavMesh() => Feet.Resize();
    public void Warp(Vector3 position) => Feet.Warp(position);
    /// <summary>How far the unit can go that way before a wall.</summary>
    public float checkCollision(Vector3 direction, float distance) => Feet.FreeWay(direction, distance);
    public IEnumerator<Wait> DirectMoveBeforeAttack(float speed, float maxDistance) => Feet.MarchIn(speed, maxDistance);
    public IEnumerator<Wait> PlayLineOutMobOut() => Feet.WalkOff();
    public void commandMoveTarget(Parameters parameters) => Feet.Go(March.Read(parameters));

    // How it comes onto the field.
    [Named] public int placeWave => Arrival.Wave;
    [Named] public int getPlaceWave() => Arrival.Wave;
    public float Delay => Arrival.Delay;
    [Named] public int StartDistance => Arrival.Distance;
    public bool isPreLoading => Arrival.IsEarly;
    public bool isStartMobMove => Arrival.HasBegun;
    [Named] public bool isJump => Arrival.How == MobAppearDirection.DIRECTION_KIND.FALL;
    [Named] public bool isParabolic => Arrival.How == MobAppearDirection.DIRECTION_KIND.PARABOLIC;
    [Named] public bool isFenceGroup => Arrival.How == MobAppearDirection.DIRECTION_KIND.FENCE;
    [Named] public bool IsSpecialMove => Arrival.How == MobAppearDirection.DIRECTION_KIND.VINE;
    public bool isMobItem => Arrival.How == MobAppearDirection.DIRECTION_KIND.MOB_ITEM;
    [Named] public float parabolicD => Arrival.Arc.Distance;
    [Named] public float parabolicH => Arrival.Arc.Height;
    [Named] public float parabolicT => Arrival.Arc.Time;
    public void SetData(int placeWave, float delay, int startDis, bool preloading) => Arrival.Set(placeWave, delay, startDis, preloading);
    public void SetJump() => Arrival.How = MobAppearDirection.DIRECTION_KIND.FALL;
    public void SetParabolicValue(float d, float h, float t) => Arrival.SetArc(d, h, t);
    public void SetFenceGroup() => Arrival.How = MobAppearDirection.DIRECTION_KIND.FENCE;
    public void SetSpecialMove() => Arrival.How = MobAppearDirection.DIRECTION_KIND.VINE;
    public void SetMobItem() => Arrival.How = MobAppearDirection.DIRECTION_KIND.MOB_ITEM;
    public void startMobMove() => Arrival.Begin();
    public void startMobMoveDelay() => playMobMove();
    public void playMobMove() => Arrival.Come();
    public void mobMoveStartSetting() => Arrival.BeginWalk();
    public void mobMoveEndSetting() => Arrival.EndWalk();
    public void addMobsList() => Arrival.Announce();
    public void StartHP() => Arrival.ShowHealth();
    [Named] public void StartMobItem() => Arrival.ShowHelper();
    public void StartShadow() => Object.Get<ShadowScript>()?.TurnOnShadow();
    public void StartAIEvent() => OnStartAIEvent();

    // What is said to everybody.
    public static void startAllAI() => Battle.Units.Orders.Begin();
    public static void startAllAINextEvent() => Battle.Units.Orders.BeginWithoutStory();
    [Named] public static void MoveMobs() => Battle.Units.Orders.CallMobs();
    public static void startHeroAI() => Battle.Units.Orders.StartHeroes();
    public static void pauseHeroAI() => Battle.Units.Orders.PauseHeroes();
    public static void resumeHeroAI() => Battle.Units.Orders.ResumeHeroes();
    public static void pauseAllAI() => Battle.Units.Orders.Pause(true);
    [Named] public static void resumeAllAI() => Battle.Units.Orders.Pause(false);
    public static void setHeroIdle() => Battle.Units.Orders.CalmHeroes();
}
