/*
 * Gives the rest of the battle one surface for a fighter's body and passes each call to the part
 * that does the work, such as Clips, Gauges, Skills, OutgoingDamage or DeathHandling. Tests of
 * what it is doing now compare NowActorState, which simple orders change through SetState. Methods
 * whose names begin with command take CommandParameters; several turn them into a typed command
 * before a part sees them. The parts own their state, so what is read here is what the last call
 * left in them, and some calls must therefore come in order, such as measuring a blow before
 * striking it. Virtual methods are where a derived fighter can answer differently.
 */
namespace Fablemarch.Battle;

// What others ask of a fighter and tell it, and which of its parts answers.
public partial class StageAnimationHandler
{
    public int getHeroNo() => heroNo;
    public virtual bool IsSuperMonster() => false;
    public virtual void SetRotation(Quaternion rotation) => Transform.Rotation = rotation;
    public virtual float GetEulerY() => Transform.Euler.Y;

    // How far one cycle of its walk carries it, and what it does.
    public float getMovingDistance() => script == null ? 1 : battleData == null ? script.hero_move_range_value : getMovingDistance(battleData.GetMovingSpeed());
    /// <summary>
    /// Unlike the overload without arguments, which answers 1 for a missing script and the bare
    /// range for missing battle data, this needs the script. A range of 2 at speed 1.5 carries the
    /// fighter 3.
    /// </summary>
    public float getMovingDistance(float speed) => script.hero_move_range_value * speed;
    /// <summary>
    /// The inverse of getMovingDistance(speed): a distance of 3 with a range of 2 gives 1.5. The
    /// range must not be 0, or the division gives no finite speed.
    /// </summary>
    public float getMovingSpeed(float distance) => distance / script.hero_move_range_value;
    public void playMove(float speed) => CrowdControl.Walk(speed);
    /// <summary>
    /// Enters MOVE directly with the speed as the state's argument, whereas playMove leaves the
    /// walk to CrowdControl.
    /// </summary>
    public void playDoMove(float speed) => SetState(ActorState.MOVE, [speed]);
    public float playCome(float time) => EntranceAnimations.Come(time);
    public float playComeScale(float time) => EntranceAnimations.Appear(time);
    public void playComeLoop() => EntranceAnimations.ComeOn();
    public float GetCheerTime() => EntranceAnimations.Cheer();
    public void playIdle() => SetState(ActorState.IDLE, []);
    public void playIdleBattle() => SetState(ActorState.IDLE_BATTLE, []);
    public virtual void playDamage() => SetState(ActorState.DAMAGE, []);
    public void resetAI() => playIdle();
    /// <summary>
    /// The first part is a range over the declared order of ActorState, so a member put between
    /// SKILL0 and SKILL_SELECT counts as a skill too, and reordering them changes the answer.
    /// SKILL_CHAIN is tested by name besides.
    /// </summary>
    public bool CheckPlayingSkill() => NowActorState is >= ActorState.SKILL0 and <= ActorState.SKILL_SELECT or ActorState.SKILL_CHAIN;
    public bool CheckPlayingAttackAndSkill() => CheckPlayingSkill();
    [FixedName] public bool IsPlayingSkill() => CheckPlayingSkill();
    /// <summary>
    /// An attack, a skill, a knock or a death is in none of these four states, so the test fails
    /// for as long as it lasts.
    /// </summary>
    public bool CanUpateAIInState() => NowActorState is ActorState.INIT or ActorState.IDLE or ActorState.MOVE or ActorState.IDLE_BATTLE;
    /// <summary>
    /// Wider than CanUpateAIInState by the four states named below. IsSectionMoveable rules REVIVAL
    /// out before it asks here, and a dead unit passes there without this test.
    /// </summary>
    public bool IsSecetionMoveableInState() =>
        CanUpateAIInState() || NowActorState is ActorState.DEATH or ActorState.DAMAGE or ActorState.CHEER or ActorState.REVIVAL;
    /// <summary>
    /// Written as a list of exceptions: a state newly added to ActorState passes here unless it is
    /// named, while in the tests above that list their states it fails.
    /// </summary>
    public bool checkCommonConditionInState() => NowActorState is not (ActorState.DEATH or ActorState.ESCAPE or ActorState.REVIVAL or ActorState.DEATH_DEALY);
    public bool IsPlayKnock() => NowActorState is ActorState.KNOCKBACK or ActorState.KNOCKDOWN or ActorState.CHAINKNOCKDOWN;
    public bool IsFixSkillState() => NowActorState == ActorState.SKILL_FIX;
    public bool IsSelectSkillState() => NowActorState == ActorState.SKILL_SELECT;
    [FixedName] public bool isTurn => NowActorState == ActorState.SUMMON_TURN;
    /// <summary>
    /// Narrower than IsPlayKnock: a unit that is being knocked back still stands, so KNOCKBACK does
    /// not count.
    /// </summary>
    internal bool IsDown => NowActorState is ActorState.KNOCKDOWN or ActorState.CHAINKNOCKDOWN;

    /// <summary>Whether it can go on to the next section.</summary>
    public bool IsSectionMoveable() =>
        NowActorState != ActorState.REVIVAL && (status.isDie() || !isDebuffMove() && !CheckPlayingSkill() && IsSecetionMoveableInState());

    // What holds it.
    public bool isStun => CrowdControl.Has(Unit.BUFF_KIND.BUFF_STUN);
    public bool isSleep => CrowdControl.Has(Unit.BUFF_KIND.BUFF_SLEEP);
    public bool isFear => CrowdControl.Has(Unit.BUFF_KIND.BUFF_FEAR);
    public bool isDontMove => CrowdControl.Has(Unit.BUFF_KIND.BUFF_DONT_MOVE);
    public bool debuffMove => CrowdControl.IsHeld;
    /// <summary>
    /// A number in spite of its name: 0 means that nothing pins the unit, and enableFearRun
    /// compares it with 0.
    /// </summary>
    public int isCantMove => CrowdControl.Pins;
    /// <summary>
    /// Adds a reason that CrowdControl does not know: the mind's isLineOut also counts as being
    /// held. Use debuffMove to ask about CrowdControl alone.
    /// </summary>
    public bool isDebuffMove() => debuffMove || aihandler.isLineOut;
    /// <summary>
    /// BUFF_DONT_MOVE is missing on purpose of the test: a unit under it alone cannot walk, yet is
    /// not kept from attacking by this answer.
    /// </summary>
    public bool isDebuffAttack() => isSleep || isFear || isStun;
    /// <summary>
    /// Asks whether the legs are free, not whether there is fear: pins, BUFF_DONT_MOVE and stun
    /// each forbid it, while sleep and fear are not looked at.
    /// </summary>
    public bool enableFearRun() => isCantMove == 0 && !isDontMove && !isStun;
    public void updateDebuff() => CrowdControl.Update();
    public void updateDebuffAndFearRun() => CrowdControl.UpdateAndFlee();
    public void PlayDebuffMove() => CrowdControl.Show();
    public void playFear(float time, SceneObject attacker) => CrowdControl.Flee(time, attacker);
    public void playProvoke(float time, SceneObject attacker) => CrowdControl.Provoke(attacker);
    /// <summary>
    /// Null as the provoker ends the provocation, after which provokeTarget has nobody to name.
    /// </summary>
    public void resetProvokeTarget() => CrowdControl.Provoke(null);
    /// <summary>The unit that provoked this one.</summary>
    public SceneObject? provokeTarget => CrowdControl.Provoker;
    [FixedName] public void summonDontMove() => CrowdControl.Pin();

    // How it looks.
    public ClipPlayer? anim => Clips.Player;
    public List<ClipState?> aniSkills => Clips.Skills;
    public List<int> enableNormalSkills => Clips.Normal;
    public ClipState? aniSkillHard => null; // No figure has a clip of its own for it.
    public ClipState? aniDown => Clips.Down;
    public ClipState? aniDamage => Clips.Flinch;
    public ClipState? aniIdle => Clips.Idle;
    public ClipState? aniMove => Clips.Move;
    public ClipState? aniCheer => Clips.Cheer;
    public ClipState? aniCome => Clips.Come;
    public ClipState? aniDeath => Clips.Death;
    [FixedName] public ClipState? aniChainReady => Clips.ChainReady;
    public ClipState? aniFail => Clips.Fail;
    public ClipState? aniSearch => Clips.Search;
    public List<ClipState?> aniLeftTurn => Clips.LeftTurns;
    public List<ClipState?> aniRightTurn => Clips.RightTurns;
    [FixedName] public string? centerBone => Clips.CenterBone;
    public float damageLength => Clips.FlinchLength;
    public int getHitCount(int slot) => Clips.HitsOf(slot);
    public int getBuffCount(int slot) => Clips.BuffsOf(slot);
    /// <summary>
    /// Without a player nothing happens, and the clip is not even read. With one, the clip must not
    /// be null, since it is played by its name; ChangeAnimation is the call that accepts null.
    /// </summary>
    public virtual void PlayAnimation(ClipState clip, StopMode mode) => anim.OrNull()?.Play(clip.Name, mode);
    public void ChangeAnimation(ClipState? clip, StopMode mode, float speed) => Clips.Change(clip, mode, speed);
    [FixedName] public void InitAnimationState(ClipState? clip, int layer, Wrap wrap) => UnitClips.Lay(clip, layer, wrap);
    /// <summary>
    /// False has two meanings: there is no player at all, or the player lacks a clip of that name.
    /// </summary>
    [FixedName] public bool CheckAnimationExist(string name) => anim != null && anim.Has(name);
    /// <summary>
    /// Falls back to 1 for a figure without a walking clip, so callers always get a length to work
    /// with.
    /// </summary>
    [FixedName] public float getMoveAniTime() => aniMove?.Length ?? 1;
    /// <summary>When the first event of that name comes in the clip "down"; 0 without one.</summary>
    public float GetDownEventTime(string functionName) => aniDown?.Clip.TimeOf(functionName) ?? 0;
    [FixedName] public void setSkill4State() => Clips.Calm();

    // Figures are only posed for who looks at them, and their clips run on unseen: there is nothing to switch.
    [FixedName] public void SetAnimationCullingType(bool isAlwaysAnimate) { }
    [FixedName] public void SetAnimationCullingTypeDelay() { }
    [FixedName] public void SetAnimationCullingTypeBase() { }
    [FixedName] public void SetDefaultAnimationCullingType() { }

    // How large it is.
    public Collider? heroCollider => Size.Collider;
    public float colliderXSize => Size.Width;
    public float colliderZSize => Size.Depth;
    public virtual void SetCollider(bool isOn) => Size.TurnCollider(isOn);
    [FixedName] public void setColliderSize() => Size.Measure();
    public void bodyChange() => Size.Change();

    // What is written over it.
    [FixedName] public SceneObject? ShowDamageFont(DamageCommand command) => CombatText.Damage(command);
    public SceneObject? ShowRegenFont(int value) => CombatText.Healing(value);
    /// <summary>
    /// The cast does not check the number, so one that matches no member of BUFF_KIND reaches
    /// CombatText as it is.
    /// </summary>
    public void SetBuffText(int buffKind) => CombatText.Blocked((Unit.BUFF_KIND)buffKind);
    /// <param name="type">A <see cref="BuffTextManager.TEXT_TYPE"/>.</param>
    public void SetBuffText(int type, string text, bool isBigSize, bool isNeedCheckKind, int buffKind) =>
        CombatText.Say((BuffTextManager.TEXT_TYPE)type, text, isBigSize, isNeedCheckKind, buffKind);

    // How far its skills are charged: the fixed one, and the chosen one.
    public int battlePoint3 { get => Gauges.Fixed.Points; set => Gauges.Fixed.Points = value; }
    /// <summary>
    /// Reads and writes the gauge itself, past Gauges.Add and Gauges.Fill, so whatever those do
    /// besides changing the points does not happen here.
    /// </summary>
    public int battlePoint4 { get => Gauges.Chosen.Points; set => Gauges.Chosen.Points = value; }
    [FixedName] public int maxBattlePoint3 => Gauges.Fixed.Most;
    [FixedName] public int maxBattlePoint4 => Gauges.Chosen.Most;
    [FixedName] public void SetBattlePoint() => Gauges.Show();
    [FixedName] public void ChangeBattlePoint() => Gauges.Show();
    /// <summary>
    /// The limit depends on which skill is chosen. LowHealthSkill calls the same Measure right
    /// after it changes AdditionalSkillIndex, and any other code that switches the skill needs it
    /// as well.
    /// </summary>
    public void ChangeMaxBattlePoint() => Gauges.Measure();
    public void initBattlePoint(bool isFix) => Gauges.Empty(isFix);
    /// <summary>
    /// Names no gauge. The overload with an index picks one: SkillSlot.Fixed means the fixed gauge
    /// and every other index the chosen one, so slot 5 and slot 4 fill the same gauge.
    /// </summary>
    public void addBattlePoint() => Gauges.Add(1);
    /// <param name="index">The skill's slot: 3, or 4 and above.</param>
    public void addBattlePoint(int index, int value) => Gauges.Add(index == SkillSlot.Fixed, value);
    /// <inheritdoc cref="addBattlePoint(int, int)"/>
    public void SetBattlePointMax(int index) => Gauges.Fill(index == SkillSlot.Fixed);
    /// <summary>
    /// Names no gauge, unlike initBattlePoint. LowHealthSkill empties this way first and fills the
    /// chosen gauge with SetBattlePointMax afterwards; keep that order when both are needed.
    /// </summary>
    public void playCountReset() => Gauges.Empty();
    public void playCountMax() => Gauges.Fill(true, true);
    public void playGetCountFirstEnemy() => Gauges.HoldFull();
    public void removeGetCountFirstEnemy(bool isFix) => Gauges.LetGo(isFix);
    public void removeGetCountFirstEnemy() => Gauges.LetGo();

    // How far it reaches.
    public float GetSkillValue1(int slot) => AttackReach.Width(slot);
    public float GetSkillValue1(HeroSkill skill) => AttackReach.Width(skill);
    public float GetSkillValue2(int slot) => AttackReach.Length(slot);
    public float GetSkillValue2(HeroSkill skill) => AttackReach.Length(skill);
    /// <summary>
    /// With no skill under way this asks for a null skill in slot 0, because the index falls back
    /// to 0; AttackReach.Of therefore has to cope with null.
    /// </summary>
    public float getAttackDistance() => AttackReach.Of(GetCurrentSkill(), GetCurrentSkillAnimationIndex());
    public float getAttackDistance(HeroSkill? skill, int slot) => AttackReach.Of(skill, slot);
    [FixedName] public Vector3 GetAttackerPosition(Vector3 attacker, Vector3 defender, float size) => AttackReach.Front(attacker, defender, size);
    [FixedName] public Vector3 GetDefenderPosition(Collider? collider, Vector3 point) => AttackReach.Nearest(collider, point);
    /// <summary>
    /// When the way to the defender has no length, the fighter's own facing stands in, so the
    /// result points somewhere. BattleTargetManager.isFanRange measures its angle from this vector.
    /// </summary>
    public Vector3 GetDirectionVector(SceneObject defender) =>
        AttackReach.To(defender, defender.Get<Collider>()) is var way && way == Vector3.Zero ? Transform.Forward : way;
    /// <summary>
    /// Measured on the ground, so height does not count: a way of 3 across, 4 ahead and 2 up gives
    /// 5.
    /// </summary>
    public float GetDistance(StageAnimationHandler defender) => AttackReach.To(defender.Object, defender.heroCollider).OnGround().Length();
    public virtual Vector3 GetSkillDirection() => Transform.Forward;
    /// <summary>The body that the skill comes from.</summary>
    public virtual SceneObject getSkillPart() => Object;
    public virtual void SetSkillRangeImage(int slot) => AttackReach.Show(Object, slot);
    /// <summary>
    /// The range is taken away by body and not by slot, so the caller need not remember which slot
    /// it was shown for.
    /// </summary>
    public virtual void RemoveSkillRangeImage() => BattleContext.Field.skillrangemanager.RemoveRange(Object);

    // Its attacks and skills.
    [FixedName] public bool isSkillOn => Skills.IsOn;
    public bool isJoinSkill => Skills.IsJoint;
    public bool isLinkSkill { get => Skills.IsLinked; set => Skills.IsLinked = value; }
    public bool isChangeSkillWait => Skills.IsChanging;
    [FixedName] public bool isPlayLoopSkill => Skills.IsLooping;
    public bool endLoopSkill => Skills.IsLastRound;
    [FixedName] public SceneObject? savedSkillTarget => Skills.Aim;
    public SceneObject? joinTarget => Skills.JoinTarget;
    [FixedName] public SceneObject? getJoinTarget() => Skills.JoinTarget;
    [FixedName] public int attackCount => Skills.Shots;
    /// <summary>
    /// 0 means either the first slot or no skill at all. Where the difference matters, ask
    /// GetCurrentSkill, which is null when none is under way.
    /// </summary>
    public int GetCurrentSkillAnimationIndex() => Skills.Slot ?? 0;
    /// <summary>
    /// Null when no skill is under way, and also when the slot has no clip. The list must be long
    /// enough for the slot, as it is indexed without a check.
    /// </summary>
    public ClipState? GetCurrentSkillAnimation() => Skills.Slot is { } slot ? aniSkills[slot] : null;
    public HeroSkill? GetCurrentSkill() => Skills.Slot is { } slot ? script.GetSkill(slot) : null;
    public bool GetCurrentSkillBuff(out int buff1, out int buff2, out bool isLoop) => SkillBuffs.OfCurrent(out buff1, out buff2, out isLoop);
    public ClipState? GetSkillAnimation(bool isFix) => Skills.ClipOf(isFix);
    /// <summary>
    /// For skills that may start by themselves: the charged skill is looked up only once it is
    /// ready, and must then allow automatic use. enableFixSkill and enableSelectSkill leave that
    /// second test out, so a skill can pass them and still fail here.
    /// </summary>
    public bool isSkillOK(bool isFix) => Skills.IsReady(isFix) && Skills.Charged(isFix).isAutoActiveSkill();
    [FixedName] public bool enableFixSkill() => Skills.IsReady(true);
    public bool enableSelectSkill() => Skills.IsReady(false);
    public int GetRandomNormalIndex() => Skills.NextNormal();
    /// <summary>Answers how many seconds the attack takes.</summary>
    public float playSKill0(SceneObject? target) => Skills.PlayNormal(0, target);
    /// <inheritdoc cref="playSKill0"/>
    public float playSKill1(SceneObject? target) => Skills.PlayNormal(1, target);
    /// <inheritdoc cref="playSKill0"/>
    public float playSKill2(SceneObject? target) => Skills.PlayNormal(2, target);
    [FixedName] public float playSKillHard(SceneObject? target) => Skills.PlayHard(target);
    public void playActiveSKill(bool isFix) => Skills.PlayAlone(isFix);
    /// <summary>
    /// The flag picks the skill throughout this group: true is the fixed one, false the chosen one,
    /// as in playSelectSKill.
    /// </summary>
    public void playFixSKill() => Skills.Play(true);
    [FixedName] public void playSelectSKill() => Skills.Play(false);
    public void playJoinSkill(bool isFix, SceneObject leader, List<SceneObject> candidates) => Skills.Join(isFix, leader, candidates);
    [FixedName] public bool isLinkUnit(SceneObject unit, bool isFix) => Skills.BelongsTo(unit, isFix);
    [FixedName] public void playChangeSkill(bool isFix) => Skills.ChangeTo(isFix);
    [FixedName] public float PlayChainSkill(CommandParameters parameters) => Skills.PlayChainAttack(parameters);
    public void endAttack() => Skills.EndAttack();
    [FixedName] public void addAttackCount() => Skills.CountShot();
    [FixedName] public bool CheckStartEscape() => Skills.WantsEscape();
    public void CheckBuffGetCountEnemy() => Skills.FeedEnemies();
    /// <summary>
    /// Comes back as a sequence of waits, which the caller has to run.
    /// </summary>
    public IEnumerator<Wait> PlaySkillSound(bool isLoop) => Skills.Voice(isLoop);
    /// <summary>
    /// The three normal attacks differ only in the state they enter, and Begin is told that they
    /// are attacks. The fixed, chosen and hard skills below use the same path with isAttack false.
    /// </summary>
    public void commandPlaySkill0(CommandParameters parameters) => Skills.Begin(ActorState.SKILL0, parameters, isAttack: true);
    public void commandPlaySkill1(CommandParameters parameters) => Skills.Begin(ActorState.SKILL1, parameters, isAttack: true);
    public void commandPlaySkill2(CommandParameters parameters) => Skills.Begin(ActorState.SKILL2, parameters, isAttack: true);
    /// <summary>
    /// The number in the name is the slot, not the state: 3 enters SKILL_FIX and 4 enters
    /// SKILL_SELECT.
    /// </summary>
    public void commandPlaySkill3(CommandParameters parameters) => Skills.Begin(ActorState.SKILL_FIX, parameters, isAttack: false);
    public void commandPlaySkill4(CommandParameters parameters) => Skills.Begin(ActorState.SKILL_SELECT, parameters, isAttack: false);
    public void commandPlaySkillHard(CommandParameters parameters) => Skills.Begin(ActorState.SKILLHARD, parameters, isAttack: false);
    public void addBuff() => SkillBuffs.Give();
    [FixedName] public bool isEventHaveBuff() => SkillBuffs.Fly;
    [FixedName] public void CheckSkillTarget(List<SceneObject> targets) => SkillBuffs.LeaveAim(targets);
    /// <summary>
    /// Writes the same Skills.Aim that savedSkillTarget reads; null clears it.
    /// </summary>
    [FixedName] public void SetSavedSkillTarget(SceneObject? target) => Skills.Aim = target;

    // The blows that it takes, and how it heals.
    public int damage => OutgoingDamage.Share;
    public bool isCritical => OutgoingDamage.IsCritical;
    /// <summary>Works out one of the hits into which the attacker's skill is split.</summary>
    public void setDamage(SceneObject attacker) => OutgoingDamage.Measure(attacker, isWhole: false);
    /// <summary>
    /// Measures the skill as a whole instead of one of its hits. Like setDamage it leaves the
    /// result in OutgoingDamage, where damage and isCritical read it.
    /// </summary>
    [FixedName] public void setCollisionDamage(SceneObject attacker) => OutgoingDamage.Measure(attacker, isWhole: true);
    public virtual void playDamageEvent(SceneObject? attacker, int damage, bool isMelee, bool isCritical) =>
        OutgoingDamage.Strike(attacker, damage, isCritical);
    /// <summary>
    /// Strikes with what was measured last, so setDamage or setCollisionDamage has to come first
    /// for this attacker; otherwise the numbers of an earlier blow are used again.
    /// </summary>
    [FixedName] public void doDamageEvent(SceneObject? attacker, bool isMelee) => playDamageEvent(attacker, damage, isMelee, isCritical);
    public void doExplosionDamageEvent(SceneObject dyingUnit) => OutgoingDamage.Burst(dyingUnit);
    /// <summary>
    /// Does nothing for an ordinary fighter; a derived one can override it.
    /// </summary>
    public virtual void doAttackerDamageEvent() { }
    public virtual void playDamageDirection(SceneObject? attacker) => IncomingDamage.Flash(attacker);
    public void sendCommandDoDamageEvent(SceneObject target, DamageCommand command) => OutgoingDamage.Send(target, command);
    public void doTimeLimitDamage(SceneObject attacker, float damageRate, float delay) => OutgoingDamage.StrikeLater(attacker, damageRate, delay);
    [FixedName] public int GetKnockDownDamage(float value) => OutgoingDamage.DamageToLying(value);
    /// <summary>
    /// The blows of a chain attack are gathered first. GetChainAttackDamageByActor and
    /// ShowChainAttackTotalDamage work on what was kept, so they belong after the last call of
    /// this.
    /// </summary>
    [FixedName] public void SetChainAttackDamage(DamageCommand command) => OutgoingDamage.Keep(command);
    public int GetChainAttackDamageByActor(SceneObject? actor) => OutgoingDamage.KeptFrom(actor);
    public void ShowChainAttackTotalDamage() => OutgoingDamage.SendKept();
    public void commandDoDamageEvent(CommandParameters parameters) => IncomingDamage.Take(DamageCommand.Read(parameters));
    public void playRegenHP(int value) => IncomingDamage.Heal(value);
    /// <summary>
    /// A share of base health, not of what is left, cut down to a whole number: 15 percent of 1234
    /// is 185.1 and heals 185. A small unit may get nothing, as 1 percent of 50 becomes 0.
    /// </summary>
    public void playRegenHPRate(float percent) => IncomingDamage.Heal((int)(status.GetBaseHP() * percent * 0.01f));
    /// <summary>
    /// Heals the attacker and not this unit; an attacker without a StageAnimationHandler gets
    /// nothing. The share is cut down: a rate of 15 on 333 damage is 49.95 and heals 49.
    /// </summary>
    [FixedName]
    public void playHPDrain(SceneObject attacker, float rate, int damage) =>
    attacker.Get<StageAnimationHandler>()?.IncomingDamage.Heal((int)(rate * 0.01f * damage));
    /// <summary>
    /// Heals this unit, unlike playHPDrain, and passes the share on with its fraction: a rate of 15
    /// on 333 damage goes on as about 49.95.
    /// </summary>
    [FixedName] public void playHPDamageDrain(float rate, int damage) => IncomingDamage.HealOverTime(rate * 0.01f * damage);

    // What throws, pushes and drags it.
    public bool isPushing => ForcedMovement.IsPushing;
    public void SetVelocity(float x, float y, float z) => ForcedMovement.SetVelocity(x, y, z);
    public void SetVelocityZero() => ForcedMovement.Halt();
    /// <summary>
    /// Only the attacker's position travels on. The overload sends the word null where
    /// SendKnockBack sends the attacker's id, so the receiver knows from where the blow came but
    /// not from whom.
    /// </summary>
    public void SendKnockDown(SceneObject attacker, float value) => SendKnockDown(attacker.Transform.Position, value);
    /// <summary>Away from this point.</summary>
    public void SendKnockDown(Vector3 from, float value) => ForcedMovement.SendKnock(Command.Type.commandPlayKnockDown, "null", from, value);
    public void SendKnockBack(SceneObject attacker, float value) =>
        ForcedMovement.SendKnock(Command.Type.commandPlayKnockBack, CommandName.IdOf(attacker), attacker.Transform.Position, value);
    [FixedName] public void PlayLowUnitKnockDown(SceneObject attacker, float rate, float dist) => ForcedMovement.SendLowKnock(attacker, rate, dist);
    /// <summary>
    /// The typed command is read before anything moves. An override takes over the raw parameters
    /// and has to read them itself, as for the knock back and the push below.
    /// </summary>
    public virtual void commandPlayKnockDown(CommandParameters parameters) => ForcedMovement.KnockDown(KnockCommand.Read(parameters));
    public virtual void commandPlayKnockBack(CommandParameters parameters) => ForcedMovement.KnockBack(KnockCommand.Read(parameters));
    public virtual void commandPlayPush(CommandParameters parameters) => ForcedMovement.Push(Push.Read(parameters));
    [FixedName] public bool pushObject(SceneObject charger) => OutgoingDamage.Break(charger);
    public void push(SceneObject charger) => OutgoingDamage.TakeCharge(charger);
    [FixedName] public void SendPush(SceneObject charger) => ForcedMovement.SendPush(charger);
    [FixedName] public void StopPush() => ForcedMovement.StopPush();
    [FixedName] public float chargeSpeed => ChargeMovement.Speed;
    public bool isCharging => ChargeMovement.IsCharging;
    /// <param name="dist">Below 0: to the target.</param>
    public void chargeAttack(float dist) => ChargeMovement.Ahead(dist);
    /// <summary>
    /// Goes for the target as a charge does, but tells ChargeMovement not to push.
    /// </summary>
    public void chargeNoKnockBackAttack() => ChargeMovement.AtTarget(isPush: false);
    public void chargeAttackFarEnemy() => ChargeMovement.AtFarthest();
    public void CollisionAttack() => ChargeMovement.UpToTarget();
    public void pulling(SceneObject? target) => ChargeMovement.Pull(target);
    public void pulling(List<SceneObject> targets) => ChargeMovement.Pull(targets);
    public virtual void commandChargeAttack(CommandParameters parameters) => ChargeMovement.Begin(ChargeCommand.Read(parameters));
    [FixedName] public void StopCharge() => ChargeMovement.Stop();

    // Where there is room around it.
    public void teleport(float dist) => FreeSpace.Jump(dist);
    /// <summary>
    /// Looks for the place and answers it; teleport is the call for the jump itself.
    /// </summary>
    [FixedName] public Vector3 getTeleportPos(float dist) => FreeSpace.FindJump(dist);
    /// <summary>
    /// Goes through the mind's Warp, and so through its Movement, instead of writing the Transform,
    /// because the part that steers the unit has to learn of the new place. The first parameter is
    /// the place.
    /// </summary>
    public virtual void commandSetLocalPosition(CommandParameters parameters) => aihandler.Warp(parameters.Place(0));
    /// <param name="posType">A <see cref="Unit.BUFF_POSITION"/>.</param>
    public List<SceneObject> playSummon(int id, int count, int posType, SceneObject? giver) =>
        FreeSpace.Summon(id, count, (Unit.BUFF_POSITION)posType, giver);
    /// <summary>
    /// The units already set down are handed in, so whoever places several must add each to the
    /// list before asking for the next place.
    /// </summary>
    [FixedName] public Vector3 getSummonPos(int posType, SceneObject? giver, List<SceneObject> placed) =>
        FreeSpace.FindPlace((Unit.BUFF_POSITION)posType, giver, placed);
    [FixedName] public Vector3 getSummonRandomPos(List<SceneObject> placed, Vector3 centre) => FreeSpace.FindNear(centre, placed);
    [FixedName] public Quaternion getSummonRot(int posType, SceneObject? giver) => FreeSpace.Heading((Unit.BUFF_POSITION)posType, giver);

    // How it goes, or comes back.
    public virtual void checkDie(SceneObject? attacker) => DeathHandling.Check(attacker);
    /// <summary>
    /// The first parameter goes on as text, an id and not a SceneObject, whereas checkDie takes the
    /// attacker itself.
    /// </summary>
    public virtual void commandCheckDie(CommandParameters parameters) => DeathHandling.Die(parameters.Text(0));
    /// <summary>
    /// Goes straight to SetState: the command that was read becomes the argument of the REVIVAL
    /// state, which no part handles in between.
    /// </summary>
    public void commandRevival(CommandParameters parameters) => SetState(ActorState.REVIVAL, RevivalCommand.Read(parameters));
    public virtual void destroySceneObject() => DeathHandling.Leave();
    public virtual void revivalSceneObject() => DeathHandling.ResumeAfterRevival();
    public void playSlowDeath() => DeathHandling.SlowTime();
    public virtual void CheckGameEnd(bool isBlue) => DeathHandling.CheckGameEnd(isBlue);
    /// <summary>
    /// Asks about the fighter's own side: for a blue one, whether all of blue are dead. Whoever is
    /// not blue is counted with red.
    /// </summary>
    public bool checkTeamDeath() => aihandler.IsBlueTeam() ? BattleContext.Units.IsBlueTeamAllDeath() : BattleContext.Units.IsRedTeamAllDeath();
    public void StartFenceDeath() => DeathHandling.StartFence();
    public void PlayLowUnitDeath(SceneObject attacker, float value) => DeathHandling.FaceDoom(attacker, value);
    /// <summary>
    /// Not the same as destroySceneObject, though both call a method named Leave: this one belongs
    /// to CorpseRemoval, the other to DeathHandling.
    /// </summary>
    public void setDeathEffect() => CorpseRemoval.Leave();
    public void commandFadeoutMob(CommandParameters parameters) => CorpseRemoval.FadeOut();
    /// <summary>
    /// Takes the attacker's id, which may be null, and not the attacker.
    /// </summary>
    public void playObjectDeath(string? attackerId) => CorpseRemoval.BreakThing(attackerId);
    [FixedName] public void AddDropBuff(int buffId, List<SceneObject> targets) => CorpseRemoval.Give(buffId, targets);
}
