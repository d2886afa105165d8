/*
 * Answers questions about a unit's buffs and passes changes on to the helpers that hold them:
 * Actives, Passives, Specials, Resistance and Effects. Questions about the unit's condition are
 * worked out here from getBuffExist, aihandler and anihandler, while the other methods forward
 * their arguments to a helper. Removing an active buff by its index takes two steps:
 * removeActiveBuff sends a command with the index, and commandRemoveActiveBuff reads it and has
 * Actives remove the buff. The aihandler is null until init has run, so methods that use it
 * without a check must be called after that.
 */
using System.Diagnostics.CodeAnalysis;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Battle;

// What others ask of a unit's buffs and tell them, and which part answers.
public sealed partial class StageBuffHandler
{
    /// <summary>
    /// Copies the list, so a caller can go through the result while buffs are added or removed.
    /// Changing the copy doesn't change the unit's buffs, but the buffs in it are the same objects
    /// as in buffList.
    /// </summary>
    public List<IBuff> getActiveBuffs() => [.. buffList];
    public List<IBuff> getPassiveBuffs() => [.. passiveList];
    /// <summary>
    /// Keeps the order of buffList, so a script's index here is also the index of its buff there,
    /// as long as the list doesn't change in between.
    /// </summary>
    [FixedName] public List<BuffScript> getActiveBuffScripts() => buffList.ConvertAll(buff => buff.Script);
    [FixedName] public int getBuffCount() => buffList.Count;
    /// <summary>
    /// A null script gives false for every kind, because a missing kind equals none.
    /// </summary>
    public bool CheckBuffKind(BuffScript? script, Unit.BUFF_KIND kind) => script?.Kind == kind;
    /// <summary>
    /// Gives 1 before init too, when there is no aihandler to ask.
    /// </summary>
    public int GetChanceAtkSpeed() => aihandler != null && aihandler.isChanceNormalAtk ? 3 : 1;
    /// <summary>What grows with time, from the unit's passives; null before <see cref="init"/>.</summary>
    public List<BuffScript>? GetBuffConditionA() =>
        aihandler == null
            ? null
            : [.. from buff in passiveList where buff.Script.Kind is >= BUFF_INCREASE_ATK and <= BUFF_INCREASE_MOVE_SPEED select buff.Script];
    /// <summary>
    /// Not the opposite of IsChainAttackCondition. This one counts a provoked unit but not one that
    /// is knocked down; the other does the reverse. A unit that is only provoked can therefore pass
    /// both.
    /// </summary>
    public bool isUnusualCondition() =>
        getBuffExist(BUFF_SLEEP) || getBuffExist(BUFF_FEAR) || getBuffExist(BUFF_STUN) || getProvokeBuffExist() || getBuffExist(BUFF_DONT_MOVE)
            || getBuffExist(BUFF_SILENCE);
    /// <summary>
    /// Looks at the buffs and at the animation state, because either can rule the unit out. A unit
    /// without any of these buffs still fails while its state is REVIVAL, for instance. The state
    /// is only read when none of the buffs is there.
    /// </summary>
    public bool IsChainAttackCondition() =>
        !(getBuffExist(BUFF_SLEEP) || getBuffExist(BUFF_FEAR) || getBuffExist(BUFF_STUN) || getBuffExist(BUFF_KNOCK_DOWN) || getBuffExist(BUFF_DONT_MOVE)
            || getBuffExist(BUFF_SILENCE))
        && anihandler.GetNowState() is not (ActorState.KNOCKDOWN or ActorState.CHAINKNOCKDOWN or ActorState.REVIVAL or ActorState.DEATH
            or ActorState.DEATH_DEALY);
    /// <summary>
    /// One of the five kinds is enough.
    /// </summary>
    public bool getConditionFBuffExist() =>
        getBuffExist(BUFF_HIT_DOWN_ATK) || getBuffExist(BUFF_HIT_DOWN_DEF) || getBuffExist(BUFF_HIT_DOWN_HP) || getBuffExist(BUFF_HIT_DOWN_ATK_SPEED)
            || getBuffExist(BUFF_HIT_DOWN_MOVE_SPEED);
    /// <summary>True when the attacker cannot make this unit its target.</summary>
    public bool CheckDontTarget(SceneObject attacker) =>
        getBuffExist(BUFF_DONT_TARGET) && attacker.Get<StageBuffHandler>()?.getBuffExist(BUFF_HIDE_DETECT) != true;
    /// <summary>
    /// Begins only the first fear buff in the list, and does nothing if there is none.
    /// </summary>
    public void DoFearRun() => buffList.Find(buff => buff.Script.Kind == BUFF_FEAR)?.DoBegin();
    public void PlayHeroIn() => BattleContext.Heroes.ChangeHero(Object, isIn: true, isCenter: false);
    /// <summary>
    /// The first parameter is the text by which CommandManager finds the target to swap with. Needs
    /// the aihandler, so init must have run.
    /// </summary>
    public void commandChangePosition(CommandParameters parameters) => aihandler.Movement.Swap(CommandManager.Instance.getTarget(parameters.Text(0)));

    // Those that pass.
    public List<IBuff> buffList => Actives.List;
    public void addActiveBuff(int buffId, SceneObject? giver, bool isLoop, bool isAddAllSupermonster, bool isInteractionBuff) =>
        Actives.Send(buffId, giver, isLoop, isAddAllSupermonster, isInteractionBuff);
    public void commandAddActiveBuff(CommandParameters parameters) => Actives.Add(AddActiveBuffCommand.Read(parameters));
    [FixedName] public bool ExistLoopSkillBuff(SceneObject? giver, BuffScript script) => Actives.HasLoop(giver, script);
    public void removeActiveBuff(IBuff buff) => Actives.SendRemoval(buff);
    /// <summary>
    /// Sends only the place in the list, not the buff. Places shift when an earlier buff goes:
    /// after the one at 0 is removed, the one that was at 3 is at 2. Take the index from the
    /// current buffList.
    /// </summary>
    public void removeActiveBuff(int index) => Command.send(Object, Command.Type.commandRemoveActiveBuff, [index]);
    public void commandRemoveActiveBuff(CommandParameters parameters) => Actives.Remove(IndexIn(buffList, parameters));
    /// <summary>
    /// Goes straight to Actives.Remove, as commandRemoveActiveBuff does, without sending a command
    /// first.
    /// </summary>
    [FixedName] public void doRemoveActiveBuff(int index, IBuff buff) => Actives.Remove(index);
    public void removeBuffInDamage() => Actives.Wake();
    public void RemoveBuffAtImmuneBuff(Unit.BUFF_KIND kind) => Actives.RemoveRepelled(kind);
    public void RemoveLoopSkillPassive(SceneObject giver) => Actives.RemoveLoopsOf(giver);
    public void RemoveExceptionActiveBuff(SceneObject giver, Unit.BUFF_KIND kind) => Actives.RemoveFrom(giver, kind);
    public void removeBuffInSummonDie(SceneObject summon) => Actives.Lose(summon);

    // Those of skills and bookmarks.
    public List<IBuff> passiveList => Passives.List;
    public void addUnitBuff(bool isFirstStart, bool isRevival) => Passives.GiveOwn(isFirstStart, isRevival);
    [FixedName]
    public void addBuff(HeroSkill? skill, int skillIndex, bool isFirstStart, bool isRevival) => Passives.Give(skill, skillIndex, isFirstStart, isRevival);
    [FixedName] public void addModBuff(int modSlot, bool isFirstStart, bool isRevival) => Passives.GiveMod(modSlot, isFirstStart, isRevival);
    public void addPassiveBuff(BuffManager.Buff buff, bool isAddAllSupermonster, bool isFirstStart, bool isRevival) =>
        Passives.Send(buff, isAddAllSupermonster, isFirstStart, isRevival);
    public void commandAddPassiveBuff(CommandParameters parameters) => Passives.Add(AddPassiveBuffCommand.Read(parameters));
    public void removePassiveBuff(IBuff buff) => Passives.SendRemoval(buff);
    public void removePassiveBuff(BuffManager.Buff buff) => Passives.SendRemoval(buff);
    public void removePassiveBuff(int index) => Passives.SendRemoval(index);
    /// <summary>
    /// The index counts in passiveList, while commandRemoveActiveBuff counts in buffList. The same
    /// number means a different buff in each, so never mix them up.
    /// </summary>
    public void commandRemovePassiveBuff(CommandParameters parameters) => Passives.Remove(IndexIn(passiveList, parameters));

    // Those that help a few times only.
    [FixedName]
    public bool IsSpecialBuffAddOK(bool isFirstStart, bool isRevival, Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) =>
        Specials.CanAdd(isFirstStart, isRevival, kind, addType, addIndex, addBuffIndex);
    /// <summary>
    /// Asks the type and not this unit's Specials, so the answer doesn't depend on which special
    /// buffs the unit holds.
    /// </summary>
    [FixedName] public bool IsOnceBuff(bool isFirstStart, Unit.BUFF_KIND kind) => SpecialBuffs.IsOnce(isFirstStart, kind);
    [FixedName] public IBuff? GetSpecialIBuff(Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) =>
        Specials.Find(kind, addType, addIndex, addBuffIndex);
    [FixedName] public List<SpecialBuff> GetSpecialBuffList(Unit.BUFF_KIND kind) => Specials.Of(kind);
    /// <summary>
    /// The kind is fixed here and not read from the buff. IsPossibleRevival asks for the same kind,
    /// so change both together.
    /// </summary>
    public void AddRevival(IBuff buff) => Specials.Add(BUFF_REVIVAL, buff);
    public void AddSupportRevival(IBuff buff) => Specials.Add(BUFF_SUPPORT_REVIVAL, buff);
    public void AddHPUnderGet(IBuff buff) => Specials.Add(BUFF_HP_UNDER_GET, buff);
    /// <summary>
    /// Only asks whether at least one entry is left. GetRevivalBuffScript and UseRevival are the
    /// ones that spend it.
    /// </summary>
    public bool IsPossibleRevival() => Specials.Of(BUFF_REVIVAL).Count > 0;
    public bool IsPossibleSupportRevival() => Specials.Of(BUFF_SUPPORT_REVIVAL).Count > 0;
    /// <summary>Spends one revival.</summary>
    public BuffScript? GetRevivalBuffScript(bool isSupport) => Specials.SpendRevival(isSupport);
    /// <summary>
    /// Spends a revival as GetRevivalBuffScript does, but drops the script. Call one or the other
    /// for a single revival, or two are spent.
    /// </summary>
    [FixedName] public void UseRevival() => Specials.SpendRevival(isSupport: false);
    [FixedName] public void UseSupportRevival() => Specials.SpendRevival(isSupport: true);
    public StageBuffHandler? GetSupporterBuffHandler() => Specials.FindSupporter();
    [FixedName] public void CheckUseHPUnderGet(int damage) => Specials.CheckHealth(damage);
    [FixedName] public void RemoveAllSpecialBuff() => Specials.RemoveAll();
    public void playRevivalBuffText() => anihandler.CombatText.Say(BuffTextManager.TEXT_TYPE.BUFF, Lang.MSG("REVIVAL"));
    public void playOurTeamRevivalBuffText() => anihandler.CombatText.Say(BuffTextManager.TEXT_TYPE.BUFF, Lang.MSG("TEAM_REVIVAL"));

    // What it keeps off.
    public bool CheckAddBuffOK([NotNullWhen(true)] BuffScript? script) => Resistance.CanHave(script);
    public bool CheckResist(BuffScript script) => Resistance.Repel(script);
    [FixedName] public bool CheckDebuffResist(BuffScript script) => Resistance.Roll(script);
    [FixedName] public bool CheckDebuffImmuneResist() => Resistance.RollImmunity();
    /// <param name="env">A <see cref="StageDataScript.ENV"/>.</param>
    public void SetEnviromentImmune(int env, bool isImmune) => Resistance.SetWeather(env, isImmune);
    /// <param name="env">A <see cref="StageDataScript.ENV"/>.</param>
    public bool IsEnviromentImmune(int env) => Resistance.DefiesWeather(env);

    // What is shown for them.
    public List<SceneObject> effectList => Effects.List;
    /// <summary>
    /// The switch is kept in Effects alone, so there is no second value here to keep in step.
    /// </summary>
    public bool isViewEffect { get => Effects.IsOn; set => Effects.IsOn = value; }
    public void playEffect(BuffScript script) => Effects.Add(script);
    [FixedName] public void addEffect(BuffScript script, string name) => Effects.Add(script, name);
    [FixedName] public bool isExistEffect(string name) => Effects.Find(name) != null;
    public void removeEffect(string name) => Effects.Remove(name);
    /// <summary>
    /// Only returns the steps of the coroutine. The caller has to start them.
    /// </summary>
    [FixedName] public IEnumerator<Wait> DelayRemoveEffect(string name, float seconds) => Effects.RemoveLater(name, seconds);
}
