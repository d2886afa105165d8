/*
 * Offers a unit's animations, skills, damage and forced movement as one flat set of members, and
 * leaves the work to parts such as Clips, Gauges, Skills and PendingDamage. Little is decided
 * here: some members cast a number to an enum, turn a percentage into points, supply a default or
 * fill in an argument. State lives in the parts, and members share it: a skill target written by
 * one is read by another, and a damage event uses what PendingDamage holds at that moment. Where a
 * bool isFix is passed, true means the fixed skill and false the chosen one.
 */
namespace Fablemarch.Battle;

// Fixed names for other projects. Code in src/Battle calls the part after the arrow.
public partial class StageAnimationHandler
{
    // Movement and entrance.
    [FixedName] public void playMove(float speed) => CrowdControl.Walk(speed);
    [FixedName] public float playCome(float time) => EntranceAnimations.Come(time);
    [FixedName] public float playComeScale(float time) => EntranceAnimations.Appear(time);
    [FixedName] public void playComeLoop() => EntranceAnimations.ComeOn();
    /// <summary>
    /// Named like a getter, but it calls Cheer and passes on the number that comes back. To look at
    /// the clip alone, read aniCheer.
    /// </summary>
    [FixedName] public float GetCheerTime() => EntranceAnimations.Cheer();
    [FixedName] public bool IsPlayingSkill() => CheckPlayingSkill();
    /// <summary>
    /// True in the SUMMON_TURN state alone, so it doesn't report a turn made in another state.
    /// </summary>
    [FixedName] public bool isTurn => NowActorState == ActorState.SUMMON_TURN;

    // Buffs that hold the unit.
    [FixedName] public bool debuffMove => CrowdControl.IsHeld;
    /// <summary>
    /// An int rather than a bool, so callers have to compare it with a number. summonDontMove calls
    /// Pin on the same part.
    /// </summary>
    [FixedName] public int isCantMove => CrowdControl.Pins;
    [FixedName] public void updateDebuff() => CrowdControl.Update();
    [FixedName] public void updateDebuffAndFearRun() => CrowdControl.UpdateAndFlee();
    [FixedName] public void PlayDebuffMove() => CrowdControl.Show();
    [FixedName] public void playFear(float time, SceneObject attacker) => CrowdControl.Flee(time, attacker);
    /// <summary>The enemy that has provoked this unit, which is forced to attack it.</summary>
    [FixedName] public SceneObject? provokeTarget => CrowdControl.Provoker;
    [FixedName] public void summonDontMove() => CrowdControl.Pin();

    // Clips.
    [FixedName] public ClipPlayer? anim => Clips.Player;
    /// <summary>
    /// Entries can be null, so check the one you pick before playing it. The same holds for
    /// aniLeftTurn and aniRightTurn.
    /// </summary>
    [FixedName] public List<ClipState?> aniSkills => Clips.Skills;
    [FixedName] public List<int> enableNormalSkills => Clips.Normal;
    [FixedName] public ClipState? aniDown => Clips.Down;
    [FixedName] public ClipState? aniDamage => Clips.Flinch;
    [FixedName] public ClipState? aniIdle => Clips.Idle;
    [FixedName] public ClipState? aniMove => Clips.Move;
    [FixedName] public ClipState? aniCheer => Clips.Cheer;
    [FixedName] public ClipState? aniCome => Clips.Come;
    [FixedName] public ClipState? aniDeath => Clips.Death;
    [FixedName] public ClipState? aniChainReady => Clips.ChainReady;
    [FixedName] public ClipState? aniFail => Clips.Fail;
    [FixedName] public ClipState? aniSearch => Clips.Search;
    [FixedName] public List<ClipState?> aniLeftTurn => Clips.LeftTurns;
    [FixedName] public List<ClipState?> aniRightTurn => Clips.RightTurns;
    [FixedName] public string? centerBone => Clips.CenterBone;
    [FixedName] public float damageLength => Clips.FlinchLength;
    [FixedName] public int getHitCount(int slot) => Clips.HitsOf(slot);
    [FixedName] public int getBuffCount(int slot) => Clips.BuffsOf(slot);
    [FixedName] public void ChangeAnimation(ClipState? clip, StopMode mode, float speed) =>
        Clips.Change(clip, mode, speed);
    /// <summary>
    /// Works on the clip it's given: the call goes to UnitClips and passes nothing of this unit.
    /// </summary>
    [FixedName] public void InitAnimationState(ClipState? clip, int layer, Wrap wrap) =>
        UnitClips.SetLayer(clip, layer, wrap);
    /// <summary>
    /// Also false while the unit has no clip player, so false alone doesn't prove that the name is
    /// wrong.
    /// </summary>
    [FixedName] public bool CheckAnimationExist(string name) => Clips.Player != null && Clips.Player.Has(name);
    /// <summary>
    /// Gives 1 if there's no move clip, which spares callers a null check. A result of 1 therefore
    /// doesn't prove that the clip exists.
    /// </summary>
    [FixedName] public float getMoveAniTime() => Clips.Move?.Length ?? 1;
    [FixedName] public void setSkill4State() => Clips.ResetSpeeds();

    // The culling methods are empty: the engine never poses figures outside the picture, and their clips always
    // continue.
    [FixedName] public void SetAnimationCullingType(bool isAlwaysAnimate) { }
    [FixedName] public void SetAnimationCullingTypeDelay() { }
    [FixedName] public void SetAnimationCullingTypeBase() { }
    [FixedName] public void SetDefaultAnimationCullingType() { }

    // Size.
    [FixedName] public Collider? heroCollider => Size.Collider;
    [FixedName] public float colliderXSize => Size.Width;
    [FixedName] public float colliderZSize => Size.Depth;
    /// <summary>
    /// Takes no size from the caller: it lets Size measure, and colliderXSize and colliderZSize
    /// read from that same part.
    /// </summary>
    [FixedName] public void setColliderSize() => Size.Measure();
    [FixedName] public void bodyChange() => Size.Change();

    // Texts above the unit.
    [FixedName] public SceneObject? ShowDamageFont(DamageCommand command) =>
        CombatText.ShowDamage(command, command.IsSkill ? HitStrength.Heavy : HitStrength.Plain);
    [FixedName] public SceneObject? ShowRegenFont(int value) => CombatText.ShowHealing(value);
    /// <summary>
    /// Callers must pass the number of a BUFF_KIND. The cast accepts any int, so a number without a
    /// named kind reaches ShowBlocked unchanged.
    /// </summary>
    [FixedName] public void SetBuffText(int buffKind) => CombatText.ShowBlocked((Unit.BUFF_KIND)buffKind);

    // Charge of the fixed and the chosen skill.
    [FixedName] public int battlePoint3 { get => Gauges.Fixed.Points; set => Gauges.Fixed.Points = value; }
    [FixedName] public int battlePoint4 { get => Gauges.Chosen.Points; set => Gauges.Chosen.Points = value; }
    [FixedName] public int maxBattlePoint3 => Gauges.Fixed.Most;
    [FixedName] public int maxBattlePoint4 => Gauges.Chosen.Most;
    [FixedName] public void SetBattlePoint() => Gauges.Show();
    /// <summary>
    /// Makes the same call as SetBattlePoint. Neither takes a value, so the points themselves are
    /// changed through battlePoint3, battlePoint4 or addBattlePoint.
    /// </summary>
    [FixedName] public void ChangeBattlePoint() => Gauges.Show();
    [FixedName] public void ChangeMaxBattlePoint() => Gauges.Measure();
    /// <summary>
    /// The bool has the same meaning as the one addBattlePoint passes: true for the fixed skill's
    /// gauge. playCountReset calls the overload without it.
    /// </summary>
    [FixedName] public void initBattlePoint(bool isFix) => Gauges.Empty(isFix);
    /// <summary>Adds points to a skill gauge.</summary>
    /// <param name="index">Slot of the skill: 3 for the fixed one, 4 and above for the chosen one.</param>
    [FixedName] public void addBattlePoint(int index, int value) => Gauges.Add(index == SkillSlot.Fixed, value);
    [FixedName] public void playCountReset() => Gauges.Empty();
    [FixedName] public void playGetCountFirstEnemy() => Gauges.HoldFull();
    [FixedName] public void removeGetCountFirstEnemy(bool isFix) => Gauges.Release(isFix);
    [FixedName] public void removeGetCountFirstEnemy() => Gauges.Release();

    // Ranges.
    [FixedName] public float GetSkillValue1(int slot) => AttackReach.Width(slot);
    [FixedName] public float GetSkillValue1(HeroSkill skill) => AttackReach.Width(skill);
    [FixedName] public float GetSkillValue2(int slot) => AttackReach.Length(slot);
    [FixedName] public float GetSkillValue2(HeroSkill skill) => AttackReach.Length(skill);
    [FixedName] public float getAttackDistance(HeroSkill? skill, int slot) => AttackReach.Of(skill, slot);
    [FixedName] public Vector3 GetAttackerPosition(Vector3 attacker, Vector3 defender, float size) =>
        AttackReach.Front(attacker, defender, size);
    [FixedName] public Vector3 GetDefenderPosition(Collider? collider, Vector3 point) =>
        AttackReach.Nearest(collider, point);

    // Attacks and skills.
    [FixedName] public bool isSkillOn => Skills.IsOn;
    [FixedName] public bool isJoinSkill => Skills.IsJoint;
    [FixedName] public bool isLinkSkill { get => Skills.IsLinked; set => Skills.IsLinked = value; }
    [FixedName] public bool isChangeSkillWait => Skills.IsChanging;
    [FixedName] public bool isPlayLoopSkill => Skills.IsLooping;
    /// <summary>
    /// A flag to read, not a command: it tells whether the loop is in its last round and doesn't
    /// end it.
    /// </summary>
    [FixedName] public bool endLoopSkill => Skills.IsLastRound;
    [FixedName] public SceneObject? savedSkillTarget => Skills.Target;
    [FixedName] public SceneObject? joinTarget => Skills.JoinTarget;
    [FixedName] public SceneObject? getJoinTarget() => Skills.JoinTarget;
    [FixedName] public int attackCount => Skills.Shots;
    [FixedName] public ClipState? GetSkillAnimation(bool isFix) => Skills.ClipOf(isFix);
    /// <summary>
    /// Only asks whether the fixed skill is ready; it doesn't enable anything.
    /// </summary>
    [FixedName] public bool enableFixSkill() => Skills.IsReady(true);
    [FixedName] public int GetRandomNormalIndex() => Skills.ChooseNormalAttack();
    [FixedName] public float playSKillHard(SceneObject? target) => Skills.PlayHard(target);
    [FixedName] public void playActiveSKill(bool isFix) => Skills.PlayAlone(isFix);
    /// <summary>
    /// False selects the chosen skill. playActiveSKill, in contrast, can take either skill and
    /// leads to PlayAlone.
    /// </summary>
    [FixedName] public void playSelectSKill() => Skills.Play(false);
    [FixedName] public void playJoinSkill(bool isFix, SceneObject leader, List<SceneObject> candidates) =>
        Skills.Join(isFix, leader, candidates);
    [FixedName] public bool isLinkUnit(SceneObject unit, bool isFix) => Skills.BelongsTo(unit, isFix);
    [FixedName] public void playChangeSkill(bool isFix) => Skills.ChangeTo(isFix);
    [FixedName] public float PlayChainSkill(CommandParameters parameters) => Skills.PlayChainAttack(parameters);
    [FixedName] public void endAttack() => Skills.EndAttack();
    [FixedName] public void addAttackCount() => Skills.CountShot();
    [FixedName] public bool CheckStartEscape() => Skills.WantsEscape();
    [FixedName] public void CheckBuffGetCountEnemy() => Skills.NotifyEnemies();
    [FixedName] public IEnumerator<Wait> PlaySkillSound(bool isLoop) => Skills.PlayVoice(isLoop);
    [FixedName] public void addBuff() => SkillBuffs.Give();
    [FixedName] public bool isEventHaveBuff() => SkillBuffs.Fly;
    [FixedName] public void CheckSkillTarget(List<SceneObject> targets) => SkillBuffs.LeaveAim(targets);
    /// <summary>
    /// Writes the target that savedSkillTarget reads; null is allowed.
    /// </summary>
    [FixedName] public void SetSavedSkillTarget(SceneObject? target) => Skills.Target = target;

    // Damage and healing.
    [FixedName] public int damage => PendingDamage.Share;
    [FixedName] public void setCollisionDamage(SceneObject attacker) =>
        PendingDamage.ReadAttack(attacker, isWhole: true);
    /// <summary>
    /// Takes the amount and the critical flag from PendingDamage, not from the caller, so the
    /// attack must have been read into it before this call. The attacker and isMelee are passed on
    /// as given.
    /// </summary>
    [FixedName]
    public void doDamageEvent(SceneObject? attacker, bool isMelee) =>
        playDamageEvent(attacker, PendingDamage.Share, isMelee, PendingDamage.IsCritical);
    [FixedName] public void doExplosionDamageEvent(SceneObject dyingUnit) => PendingDamage.SendDeathDamage(dyingUnit);
    [FixedName] public void doTimeLimitDamage(SceneObject attacker, float damageRate, float delay) =>
        PendingDamage.StrikeLater(attacker, damageRate, delay);
    [FixedName] public int GetKnockDownDamage(float value) => PendingDamage.DamageToLying(value);
    /// <summary>
    /// First step of three: commands are kept here, GetChainAttackDamageByActor sums the kept ones
    /// for an actor, and ShowChainAttackTotalDamage sends them. Asking for a sum or sending before
    /// anything is kept finds nothing from this chain.
    /// </summary>
    [FixedName] public void SetChainAttackDamage(DamageCommand command) => PendingDamage.Keep(command);
    [FixedName] public int GetChainAttackDamageByActor(SceneObject? actor) => PendingDamage.SumKeptDamage(actor);
    [FixedName] public void ShowChainAttackTotalDamage() => PendingDamage.SendKept();
    [FixedName] public void playRegenHP(int value) => IncomingDamage.Heal(value);
    /// <summary>
    /// Heals the attacker, not the unit on which it's called. The rate is a percentage, and the
    /// cast drops the fraction: 25 percent of 130 damage is 32.5, so 32 points are healed, and 5
    /// percent of 10 gives 0. An attacker without this component gets nothing.
    /// </summary>
    [FixedName]
    public void playHPDrain(SceneObject attacker, float rate, int damage) =>
    attacker.Get<StageAnimationHandler>()?.IncomingDamage.Heal((int)(rate * 0.01f * damage));
    /// <summary>
    /// Heals this unit, unlike playHPDrain, and over time. The fraction isn't cut off here: a rate
    /// of 25 and 130 damage pass on 32.5.
    /// </summary>
    [FixedName] public void playHPDamageDrain(float rate, int damage) =>
        IncomingDamage.HealOverTime(rate * 0.01f * damage);

    // Forced movement.
    [FixedName] public bool isPushing => ForcedMovement.IsPushing;
    [FixedName] public void SetVelocity(float x, float y, float z) => ForcedMovement.SetVelocity(x, y, z);
    [FixedName] public void SetVelocityZero() => ForcedMovement.Halt();
    [FixedName] public void PlayLowUnitKnockDown(SceneObject attacker, float rate, float dist) =>
        ForcedMovement.SendLowKnock(attacker, rate, dist);
    /// <summary>
    /// This unit is the one being charged at; the argument is the charger. The call goes to Break
    /// and reports a bool, while push goes to TakeCharge and reports nothing.
    /// </summary>
    [FixedName] public bool pushObject(SceneObject charger) => PendingDamage.Break(charger);
    [FixedName] public void push(SceneObject charger) => PendingDamage.TakeCharge(charger);
    [FixedName] public void SendPush(SceneObject charger) => ForcedMovement.SendPush(charger);
    [FixedName] public void StopPush() => ForcedMovement.StopPush();
    [FixedName] public float chargeSpeed => ChargeMovement.Speed;
    [FixedName] public bool isCharging => ChargeMovement.IsCharging;
    /// <summary>Lets the unit charge forward.</summary>
    /// <param name="dist">Metres. Below 0: as far as the target.</param>
    [FixedName] public void chargeAttack(float dist) => ChargeMovement.ChargeForward(dist);
    [FixedName] public void chargeAttackFarEnemy() => ChargeMovement.ChargeAtFarthest();
    [FixedName] public void CollisionAttack() => ChargeMovement.ChargeUpToTarget();
    /// <summary>
    /// Has an overload for a list, so a bare null as argument is ambiguous and won't compile; give
    /// it a type first.
    /// </summary>
    [FixedName] public void pulling(SceneObject? target) => ChargeMovement.Pull(target);
    [FixedName] public void pulling(List<SceneObject> targets) => ChargeMovement.Pull(targets);
    [FixedName] public void StopCharge() => ChargeMovement.Stop();

    // Jumps and summons.
    [FixedName] public void teleport(float dist) => FreeSpace.SendJump(dist);
    [FixedName] public Vector3 getTeleportPos(float dist) => FreeSpace.FindJump(dist);
    /// <summary>
    /// posType must be the number of a BUFF_POSITION, since the cast doesn't check it. Give
    /// getSummonRot the same number and giver, so that the rotation belongs to the position.
    /// </summary>
    [FixedName] public Vector3 getSummonPos(int posType, SceneObject? giver, List<SceneObject> placed) =>
        FreeSpace.FindPlace((Unit.BUFF_POSITION)posType, giver, placed);
    /// <summary>
    /// FindNear takes these two arguments in the opposite order, the centre first.
    /// </summary>
    [FixedName] public Vector3 getSummonRandomPos(List<SceneObject> placed, Vector3 centre) =>
        FreeSpace.FindNear(centre, placed);
    [FixedName] public Quaternion getSummonRot(int posType, SceneObject? giver) =>
        FreeSpace.GetRotation((Unit.BUFF_POSITION)posType, giver);

    // Death.
    [FixedName] public void playSlowDeath() => DeathHandling.SlowTime();
    [FixedName] public void StartFenceDeath() => DeathHandling.StartFence();
    /// <summary>
    /// Returns nothing, so a caller can't tell from this call whether the unit was killed.
    /// </summary>
    [FixedName] public void PlayLowUnitDeath(SceneObject attacker, float value) =>
        DeathHandling.TryKill(attacker, value);
    [FixedName] public void setDeathEffect() => CorpseRemoval.Leave();
    [FixedName] public void playObjectDeath(string? attackerId) => ObjectDestruction.Break(attackerId);
    [FixedName] public void AddDropBuff(int buffId, List<SceneObject> targets) =>
        ObjectDestruction.GiveBuff(buffId, targets);
}
