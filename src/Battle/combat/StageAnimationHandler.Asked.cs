namespace Fablemarch.Game;

// What others ask of a fighter and tell it, and which of its parts answers.
public partial class StageAnimationHandler
{
    public int getHeroNo() => heroNo;
    public virtual bool IsSuperMonster() => false;
    public virtual void SetRotation(Quaternion rotation) => Transform.Rotation = rotation;
    public virtual float GetEulerY() => Transform.Euler.Y;

    // How far one cycle of its walk carries it, and what it does.
    public float getMovingDistance() => script == null ? 1 : battleData == null ? script.hero_move_range_value : getMovingDistance(battleData.GetMovingSpeed());
    public float getMovingDistance(float speed) => script.hero_move_range_value * speed;
    public float getMovingSpeed(float distance) => distance / script.hero_move_range_value;
    public void playMove(float speed) => Bonds.Walk(speed);
    public void playDoMove(float speed) => SetState(ActorState.MOVE, [speed]);
    public float playCome(float time) => Entrances.Come(time);
    public float playComeScale(float time) => Entrances.Appear(time);
    public void playComeLoop() => Entrances.ComeOn();
    public float GetCheerTime() => Entrances.Cheer();
    public void playIdle() => SetState(ActorState.IDLE, []);
    public void playIdleBattle() => SetState(ActorState.IDLE_BATTLE, []);
    public virtual void playDamage() => SetState(ActorState.DAMAGE, []);
    public void resetAI() => playIdle();
    public bool CheckPlayingSkill() => NowActorState is >= ActorState.SKILL0 and <= ActorState.SKILL_SELECT or ActorState.SKILL_CHAIN;
    public bool CheckPlayingAttackAndSkill() => CheckPlayingSkill();
    [Named] public bool IsPlayingSkill() => CheckPlayingSkill();
    public bool CanUpateAIInState() => NowActorState is ActorState.INIT or ActorState.IDLE or ActorState.MOVE or ActorState.IDLE_BATTLE;
    public bool IsSecetionMoveableInState() =>
        CanUpateAIInState() || NowActorState is ActorState.DEATH or ActorState.DAMAGE or ActorState.CHEER or ActorState.REVIVAL;
    public bool checkCommonConditionInState() => NowActorState is not (ActorState.DEATH or ActorState.ESCAPE or ActorState.REVIVAL or ActorState.DEATH_DEALY);
    public bool IsPlayKnock() => NowActorState is ActorState.KNOCKBACK or ActorState.KNOCKDOWN or ActorState.CHAINKNOCKDOWN;
    public bool IsFixSkillState() => NowActorState == ActorState.SKILL_FIX;
    public bool IsSelectSkillState() => NowActorState == ActorState.SKILL_SELECT;
    [Named] public bool isTurn => NowActorState == ActorState.SUMMON_TURN;
    internal bool IsDown => NowActorState is ActorState.KNOCKDOWN or ActorState.CHAINKNOCKDOWN;

    /// <summary>Whether it can go on to the next section.</summary>
    public bool IsSectionMoveable() =>
        NowActorState != ActorState.REVIVAL && (status.isDie() || !isDebuffMove() && !CheckPlayingSkill() && IsSecetionMoveableInState());

    // What holds it.
    public bool isStun => Bonds.Has(Unit.BUFF_KIND.BUFF_STUN);
    public bool isSleep => Bonds.Has(Unit.BUFF_KIND.BUFF_SLEEP);
    public bool isFear => Bonds.Has(Unit.BUFF_KIND.BUFF_FEAR);
    public bool isDontMove => Bonds.Has(Unit.BUFF_KIND.BUFF_DONT_MOVE);
    public bool debuffMove => Bonds.IsHeld;
    public int isCantMove => Bonds.Pins;
    public bool isDebuffMove() => debuffMove || aihandler.isLineOut;
    public bool isDebuffAttack() => isSleep || isFear || isStun;
    public bool enableFearRun() => isCantMove == 0 && !isDontMove && !isStun;
    public void updateDebuff() => Bonds.Update();
    public void updateDebuffAndFearRun() => Bonds.UpdateAndFlee();
    public void PlayDebuffMove() => Bonds.Show();
    public void playFear(float time, SceneObject attacker) => Bonds.Flee(time, attacker);
    public void playProvoke(float time, SceneObject attacker) => Bonds.Provoke(attacker);
    public void resetProvokeTarget() => Bonds.Provoke(null);
    /// <summary>The unit that provoked this one.</summary>
    public SceneObject? provokeTarget => Bonds.Provoker;
    [Named] public void summonDontMove() => Bonds.Pin();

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
    [Named] public ClipState? aniChainReady => Clips.ChainReady;
    public ClipState? aniFail => Clips.Fail;
    public ClipState? aniSearch => Clips.Search;
    public List<ClipState?> aniLeftTurn => Clips.LeftTurns;
    public List<ClipState?> aniRightTurn => Clips.RightTurns;
    [Named] public string? centerBone => Clips.CenterBone;
    public float damageLength => Clips.FlinchLength;
    public int getHitCount(int slot) => Clips.HitsOf(slot);
    public int getBuffCount(int slot) => Clips.BuffsOf(slot);
    public virtual void PlayAnimation(ClipState clip, GiveWay mode) => anim.OrNull()?.Play(clip.Name, mode);
    public void ChangeAnimation(ClipState? clip, GiveWay mode, float speed) => Clips.Change(clip, mode, speed);
    [Named] public void InitAnimationState(ClipState? clip, int layer, Wrap wrap) => FighterClips.Lay(clip, layer, wrap);
    [Named] public bool CheckAnimationExist(string name) => anim != null && anim.Has(name);
    [Named] public float getMoveAniTime() => aniMove?.Length ?? 1;
    /// <summary>When the first event of that name comes in the clip "down"; 0 without one.</summary>
    public float GetDownEventTime(string functionName) => aniDown?.Clip.TimeOf(functionName) ?? 0;
    [Named] public void setSkill4State() => Clips.Calm();

    // Figures are only posed for who looks at them, and their clips run on unseen: there is nothing to switch.
    [Named] public void SetAnimationCullingType(bool isAlwaysAnimate) { }
    [Named] public void SetAnimationCullingTypeDelay() { }
    [Named] public void SetAnimationCullingTypeBase() { }
    [Named] public void SetDefaultAnimationCullingType() { }

    // How large it is.
    public Collider? heroCollider => Bulk.Collider;
    public float colliderXSize => Bulk.Width;
    public float colliderZSize => Bulk.Depth;
    public virtual void SetCollider(bool isOn) => Bulk.TurnCollider(isOn);
    [Named] public void setColliderSize() => Bulk.Measure();
    public void bodyChange() => Bulk.Change();

    // What is written over it.
    [Named] public SceneObject? ShowDamageFont(Blow blow) => Words.Damage(blow);
    public SceneObject? ShowRegenFont(int value) => Words.Healing(value);
    public void SetBuffText(int buffKind) => Words.Blocked((Unit.BUFF_KIND)buffKind);
    /// <param name="type">A <see cref="BuffTextManager.TEXT_TYPE"/>.</param>
    public void SetBuffText(int type, string text, bool isBigSize, bool isNeedCheckKind, int buffKind) =>
        Words.Say((BuffTextManager.TEXT_TYPE)type, text, isBigSize, isNeedCheckKind, buffKind);

    // How far its skills are charged: the fixed one, and the chosen one.
    public int battlePoint3 { get => Gauges.Fixed.Points; set => Gauges.Fixed.Points = value; }
    public int battlePoint4 { get => Gauges.Chosen.Points; set => Gauges.Chosen.Points = value; }
    [Named] public int maxBattlePoint3 => Gauges.Fixed.Most;
    [Named] public int maxBattlePoint4 => Gauges.Chosen.Most;
    [Named] public void SetBattlePoint() => Gauges.Show();
    [Named] public void ChangeBattlePoint() => Gauges.Show();
    public void ChangeMaxBattlePoint() => Gauges.Measure();
    public void initBattlePoint(bool isFix) => Gauges.Empty(isFix);
    public void addBattlePoint() => Gauges.Add(1);
    /// <param name="index">The skill's slot: 3, or 4 and above.</param>
    public void addBattlePoint(int index, int value) => Gauges.Add(index == SkillSlot.Fixed, value);
    /// <inheritdoc cref="addBattlePoint(int, int)"/>
    public void SetBattlePointMax(int index) => Gauges.Fill(index == SkillSlot.Fixed);
    public void playCountReset() => Gauges.Empty();
    public void playCountMax() => Gauges.Fill(true, true);
    public void playGetCountFirstEnemy() => Gauges.HoldFull();
    public void removeGetCountFirstEnemy(bool isFix) => Gauges.LetGo(isFix);
    public void removeGetCountFirstEnemy() => Gauges.LetGo();

    // How far it reaches.
    public float GetSkillValue1(int slot) => Reach.Width(slot);
    public float GetSkillValue1(HeroSkill skill) => Reach.Width(skill);
    public float GetSkillValue2(int slot) => Reach.Length(slot);
    public float GetSkillValue2(HeroSkill skill) => Reach.Length(skill);
    public float getAttackDistance() => Reach.Of(GetCurrentSkill(), GetCurrentSkillAnimationIndex());
    public float getAttackDistance(HeroSkill? skill, int slot) => Reach.Of(skill, slot);
    [Named] public Vector3 GetAttackerPosition(Vector3 attacker, Vector3 defender, float size) => Reach.Front(attacker, defender, size);
    [Named] public Vector3 GetDefenderPosition(Collider? collider, Vector3 point) => Reach.Nearest(collider, point);
    public Vector3 GetDirectionVector(SceneObject defender) =>
        Reach.To(defender, defender.Get<Collider>()) is var way && way == Vector3.Zero ? Transform.Forward : way;
    public float GetDistance(StageAnimationHandler defender) => Reach.To(defender.Object, defender.heroCollider).OnGround().Length();
    public virtual Vector3 GetSkillDirection() => Transform.Forward;
    /// <summary>The body that the skill comes from.</summary>
    public virtual SceneObject getSkillPart() => Object;
    public virtual void SetSkillRangeImage(int slot) => Reach.Show(Object, slot);
    public virtual void RemoveSkillRangeImage() => Battle.Field.skillrangemanager.RemoveRange(Object);

    // Its attacks and skills.
    [Named] public bool isSkillOn => Strikes.IsOn;
    public bool isJoinSkill => Strikes.IsJoint;
    public bool isLinkSkill { get => Strikes.IsLinked; set => Strikes.IsLinked = value; }
    public bool isChangeSkillWait => Strikes.IsChanging;
    [Named] public bool isPlayLoopSkill => Strikes.IsLooping;
    public bool endLoopSkill => Strikes.IsLastRound;
    [Named] public SceneObject? savedSkillTarget => Strikes.Aim;
    public SceneObject? joinTarget => Strikes.JoinTarget;
    [Named] public SceneObject? getJoinTarget() => Strikes.JoinTarget;
    [Named] public int attackCount => Strikes.Shots;
    public int GetCurrentSkillAnimationIndex() => Strikes.Slot ?? 0;
    public ClipState? GetCurrentSkillAnimation() => Strikes.Slot is { } slot ? aniSkills[slot] : null;
    public HeroSkill? GetCurrentSkill() => Strikes.Slot is { } slot ? script.GetSkill(slot) : null;
    public bool GetCurrentSkillBuff(out int buff1, out int buff2, out bool isLoop) => Blessings.OfCurrent(out buff1, out buff2, out isLoop);
    public ClipState? GetSkillAnimation(bool isFix) => Strikes.ClipOf(isFix);
    public bool isSkillOK(bool isFix) => Strikes.IsReady(isFix) && Strikes.Charged(isFix).isAutoActiveSkill();
    [Named] public bool enableFixSkill() => Strikes.IsReady(true);
    public bool enableSelectSkill() => Strikes.IsReady(false);
    public int GetRandomNormalIndex() => Strikes.NextNormal();
    /// <summary>Answers how many seconds the attack takes.</summary>
    public float playSKill0(SceneObject? target) => Strikes.PlayNormal(0, target);
    /// <inheritdoc cref="playSKill0"/>
    public float playSKill1(SceneObject? target) => Strikes.PlayNormal(1, target);
    /// <inheritdoc cref="playSKill0"/>
    public float playSKill2(SceneObject? target) => Strikes.PlayNormal(2, target);
    [Named] public float playSKillHard(SceneObject? target) => Strikes.PlayHard(target);
    public void playActiveSKill(bool isFix) => Strikes.PlayAlone(isFix);
    public void playFixSKill() => Strikes.Play(true);
    [Named] public void playSelectSKill() => Strikes.Play(false);
    public void playJoinSkill(bool isFix, SceneObject leader, List<SceneObject> candidates) => Strikes.Join(isFix, leader, candidates);
    [Named] public bool isLinkUnit(SceneObject unit, bool isFix) => Strikes.BelongsTo(unit, isFix);
    [Named] public void playChangeSkill(bool isFix) => Strikes.ChangeTo(isFix);
    [Named] public float PlayChainSkill(Parameters parameters) => Strikes.PlayEnding(parameters);
    public void endAttack() => Strikes.EndAttack();
    [Named] public void addAttackCount() => Strikes.CountShot();
    [Named] public bool CheckStartEscape() => Strikes.WantsEscape();
    public void CheckBuffGetCountEnemy() => Strikes.FeedEnemies();
    public IEnumerator<Wait> PlaySkillSound(bool isLoop) => Strikes.Voice(isLoop);
    public void commandPlaySkill0(Parameters parameters) => Strikes.Begin(ActorState.SKILL0, parameters, isAttack: true);
    public void commandPlaySkill1(Parameters parameters) => Strikes.Begin(ActorState.SKILL1, parameters, isAttack: true);
    public void commandPlaySkill2(Parameters parameters) => Strikes.Begin(ActorState.SKILL2, parameters, isAttack: true);
    public void commandPlaySkill3(Parameters parameters) => Strikes.Begin(ActorState.SKILL_FIX, parameters, isAttack: false);
    public void commandPlaySkill4(Parameters parameters) => Strikes.Begin(ActorState.SKILL_SELECT, parameters, isAttack: false);
    public void commandPlaySkillHard(Parameters parameters) => Strikes.Begin(ActorState.SKILLHARD, parameters, isAttack: false);
    public void addBuff() => Blessings.Give();
    [Named] public bool isEventHaveBuff() => Blessings.Fly;
    [Named] public void CheckSkillTarget(List<SceneObject> targets) => Blessings.LeaveAim(targets);
    [Named] public void SetSavedSkillTarget(SceneObject? target) => Strikes.Aim = target;

    // The blows that it takes, and how it heals.
    public int damage => Blows.Share;
    public bool isCritical => Blows.IsCritical;
    /// <summary>Works out one of the hits into which the attacker's skill is split.</summary>
    public void setDamage(SceneObject attacker) => Blows.Measure(attacker, isWhole: false);
    [Named] public void setCollisionDamage(SceneObject attacker) => Blows.Measure(attacker, isWhole: true);
    public virtual void playDamageEvent(SceneObject? attacker, int damage, bool isMelee, bool isCritical) => Blows.Strike(attacker, damage, isCritical);
    [Named] public void doDamageEvent(SceneObject? attacker, bool isMelee) => playDamageEvent(attacker, damage, isMelee, isCritical);
    public void doExplosionDamageEvent(SceneObject dyingUnit) => Blows.Burst(dyingUnit);
    public virtual void doAttackerDamageEvent() { }
    public virtual void playDamageDirection(SceneObject? attacker) => Wounds.Flash(attacker);
    public void sendCommandDoDamageEvent(SceneObject target, Blow blow) => Blows.Send(target, blow);
    public void doTimeLimitDamage(SceneObject attacker, float damageRate, float delay) => Blows.StrikeLater(attacker, damageRate, delay);
    [Named] public int GetKnockDownDamage(float value) => Blows.OnTheGround(value);
    [Named] public void SetChainAttackDamage(Blow blow) => Blows.Keep(blow);
    public int GetChainAttackDamageByActor(SceneObject? actor) => Blows.KeptFrom(actor);
    public void ShowChainAttackTotalDamage() => Blows.SendKept();
    public void commandDoDamageEvent(Parameters parameters) => Wounds.Take(Blow.Read(parameters));
    public void playRegenHP(int value) => Wounds.Regain(value);
    public void playRegenHPRate(float percent) => Wounds.Regain((int)(status.GetBaseHP() * percent * 0.01f));
    [Named]
    public void playHPDrain(SceneObject attacker, float rate, int damage) => attacker.Get<StageAnimationHandler>()?.Wounds.Regain((int)(rate * 0.01f * damage));
    [Named] public void playHPDamageDrain(float rate, int damage) => Wounds.RegainSlowly(rate * 0.01f * damage);

    // What throws, pushes and drags it.
    public bool isPushing => Forces.IsPushing;
    public void SetVelocity(float x, float y, float z) => Forces.SetVelocity(x, y, z);
    public void SetVelocityZero() => Forces.Halt();
    public void SendKnockDown(SceneObject attacker, float value) => SendKnockDown(attacker.Transform.Position, value);
    /// <summary>Away from this point.</summary>
    public void SendKnockDown(Vector3 from, float value) => Forces.SendKnock(Command.Type.commandPlayKnockDown, "null", from, value);
    public void SendKnockBack(SceneObject attacker, float value) =>
        Forces.SendKnock(Command.Type.commandPlayKnockBack, CommandName.IdOf(attacker), attacker.Transform.Position, value);
    [Named] public void PlayLowUnitKnockDown(SceneObject attacker, float rate, float dist) => Forces.SendLowKnock(attacker, rate, dist);
    public virtual void commandPlayKnockDown(Parameters parameters) => Forces.KnockDown(Knock.Read(parameters));
    public virtual void commandPlayKnockBack(Parameters parameters) => Forces.KnockBack(Knock.Read(parameters));
    public virtual void commandPlayPush(Parameters parameters) => Forces.Push(Push.Read(parameters));
    [Named] public bool pushObject(SceneObject charger) => Blows.Break(charger);
    public void push(SceneObject charger) => Blows.BeRunInto(charger);
    [Named] public void SendPush(SceneObject charger) => Forces.SendPush(charger);
    [Named] public void StopPush() => Forces.StopPush();
    [Named] public float chargeSpeed => Charges.Speed;
    public bool isCharging => Charges.IsCharging;
    /// <param name="dist">Below 0: to the target.</param>
    public void chargeAttack(float dist) => Charges.Ahead(dist);
    public void chargeNoKnockBackAttack() => Charges.AtTarget(isPush: false);
    public void chargeAttackFarEnemy() => Charges.AtFarthest();
    public void CollisionAttack() => Charges.UpToTarget();
    public void pulling(SceneObject? target) => Charges.Pull(target);
    public void pulling(List<SceneObject> targets) => Charges.Pull(targets);
    public virtual void commandChargeAttack(Parameters parameters) => Charges.Begin(Charge.Read(parameters));
    [Named] public void StopCharge() => Charges.Stop();

    // Where there is room around it.
    public void teleport(float dist) => Surroundings.Jump(dist);
    [Named] public Vector3 getTeleportPos(float dist) => Surroundings.FindJump(dist);
    public virtual void commandSetLocalPosition(Parameters parameters) => aihandler.Warp(parameters.Place(0));
    /// <param name="posType">A <see cref="Unit.BUFF_POSITION"/>.</param>
    public List<SceneObject> playSummon(int id, int count, int posType, SceneObject? giver) =>
        Surroundings.Summon(id, count, (Unit.BUFF_POSITION)posType, giver);
    [Named] public Vector3 getSummonPos(int posType, SceneObject? giver, List<SceneObject> placed) =>
        Surroundings.FindPlace((Unit.BUFF_POSITION)posType, giver, placed);
    [Named] public Vector3 getSummonRandomPos(List<SceneObject> placed, Vector3 centre) => Surroundings.FindNear(centre, placed);
    [Named] public Quaternion getSummonRot(int posType, SceneObject? giver) => Surroundings.Heading((Unit.BUFF_POSITION)posType, giver);

    // How it goes, or comes back.
    public virtual void checkDie(SceneObject? attacker) => Farewell.Check(attacker);
    public virtual void commandCheckDie(Parameters parameters) => Farewell.Die(parameters.Text(0));
    public void commandRevival(Parameters parameters) => SetState(ActorState.REVIVAL, Return.Read(parameters));
    public virtual void destroySceneObject() => Farewell.Leave();
    public virtual void revivalSceneObject() => Farewell.Return();
    public void playSlowDeath() => Farewell.SlowTime();
    public virtual void CheckGameEnd(bool isBlue) => Farewell.CheckGameEnd(isBlue);
    public bool checkTeamDeath() => aihandler.IsBlueTeam() ? Battle.Units.IsBlueTeamAllDeath() : Battle.Units.IsRedTeamAllDeath();
    public void StartFenceDeath() => Farewell.StartFence();
    public void PlayLowUnitDeath(SceneObject attacker, float value) => Farewell.FaceDoom(attacker, value);
    public void setDeathEffect() => Remains.Leave();
    public void commandFadeoutMob(Parameters parameters) => Remains.FadeOut();
    public void playObjectDeath(string? attackerId) => Remains.BreakThing(attackerId);
    [Named] public void AddDropBuff(int buffId, List<SceneObject> targets) => Remains.Give(buffId, targets);
}
