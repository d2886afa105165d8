using System.Diagnostics.CodeAnalysis;
using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Game;

// What others ask of a unit's buffs and tell them, and which part answers.
public sealed partial class StageBuffHandler
{
    public List<IBuff> getActiveBuffs() => [.. buffList];
    public List<IBuff> getPassiveBuffs() => [.. passiveList];
    [Named] public List<BuffScript> getActiveBuffScripts() => buffList.ConvertAll(buff => buff.Script);
    [Named] public int getBuffCount() => buffList.Count;
    public bool CheckBuffKind(BuffScript? script, Unit.BUFF_KIND kind) => script?.Kind == kind;
    public int GetChanceAtkSpeed() => aihandler != null && aihandler.isChanceNormalAtk ? 3 : 1;
    /// <summary>What grows with time, from the unit's passives; null before <see cref="init"/>.</summary>
    public List<BuffScript>? GetBuffConditionA() =>
        aihandler == null
            ? null
            : [.. from buff in passiveList where buff.Script.Kind is >= BUFF_INCREASE_ATK and <= BUFF_INCREASE_MOVE_SPEED select buff.Script];
    public bool isUnusualCondition() =>
        getBuffExist(BUFF_SLEEP) || getBuffExist(BUFF_FEAR) || getBuffExist(BUFF_STUN) || getProvokeBuffExist() || getBuffExist(BUFF_DONT_MOVE)
            || getBuffExist(BUFF_SILENCE);
    public bool IsChainAttackCondition() =>
        !(getBuffExist(BUFF_SLEEP) || getBuffExist(BUFF_FEAR) || getBuffExist(BUFF_STUN) || getBuffExist(BUFF_KNOCK_DOWN) || getBuffExist(BUFF_DONT_MOVE)
            || getBuffExist(BUFF_SILENCE))
        && anihandler.GetNowState() is not (ActorState.KNOCKDOWN or ActorState.CHAINKNOCKDOWN or ActorState.REVIVAL or ActorState.DEATH
            or ActorState.DEATH_DEALY);
    public bool getConditionFBuffExist() =>
        getBuffExist(BUFF_HIT_DOWN_ATK) || getBuffExist(BUFF_HIT_DOWN_DEF) || getBuffExist(BUFF_HIT_DOWN_HP) || getBuffExist(BUFF_HIT_DOWN_ATK_SPEED)
            || getBuffExist(BUFF_HIT_DOWN_MOVE_SPEED);
    /// <summary>True when the attacker cannot make this unit its target.</summary>
    public bool CheckDontTarget(SceneObject attacker) =>
        getBuffExist(BUFF_DONT_TARGET) && attacker.Get<StageBuffHandler>()?.getBuffExist(BUFF_HIDE_DETECT) != true;
    public void DoFearRun() => buffList.Find(buff => buff.Script.Kind == BUFF_FEAR)?.DoBegin();
    public void PlayHeroIn() => Battle.Heroes.ChangeHero(Object, isIn: true, isCenter: false);
    public void commandChangePosition(Parameters parameters) => aihandler.Feet.Swap(CommandManager.Instance.getTarget(parameters.Text(0)));

    // Those that pass.
    public List<IBuff> buffList => Actives.List;
    public void addActiveBuff(int buffId, SceneObject? giver, bool isLoop, bool isAddAllSupermonster, bool isInteractionBuff) =>
        Actives.Send(buffId, giver, isLoop, isAddAllSupermonster, isInteractionBuff);
    public void commandAddActiveBuff(Parameters parameters) => Actives.Add(BuffGift.Read(parameters));
    [Named] public bool ExistLoopSkillBuff(SceneObject? giver, BuffScript script) => Actives.HasLoop(giver, script);
    public void removeActiveBuff(IBuff buff) => Actives.SendRemoval(buff);
    public void removeActiveBuff(int index) => Command.send(Object, Command.Type.commandRemoveActiveBuff, [index]);
    public void commandRemoveActiveBuff(Parameters parameters) => Actives.Remove(IndexIn(buffList, parameters));
    [Named] public void doRemoveActiveBuff(int index, IBuff buff) => Actives.Remove(index);
    public void removeBuffInDamage() => Actives.Wake();
    public void RemoveBuffAtImmuneBuff(Unit.BUFF_KIND kind) => Actives.RemoveRepelled(kind);
    public void RemoveLoopSkillPassive(SceneObject giver) => Actives.RemoveLoopsOf(giver);
    public void RemoveExceptionActiveBuff(SceneObject giver, Unit.BUFF_KIND kind) => Actives.RemoveFrom(giver, kind);
    public void removeBuffInSummonDie(SceneObject summon) => Actives.Lose(summon);

    // Those of skills and bookmarks.
    public List<IBuff> passiveList => Passives.List;
    public void addUnitBuff(bool isFirstStart, bool isRevival) => Passives.GiveOwn(isFirstStart, isRevival);
    [Named]
    public void addBuff(HeroSkill? skill, int skillIndex, bool isFirstStart, bool isRevival) => Passives.Give(skill, skillIndex, isFirstStart, isRevival);
    [Named] public void addModBuff(int modSlot, bool isFirstStart, bool isRevival) => Passives.GiveMod(modSlot, isFirstStart, isRevival);
    public void addPassiveBuff(BuffManager.Buff buff, bool isAddAllSupermonster, bool isFirstStart, bool isRevival) =>
        Passives.Send(buff, isAddAllSupermonster, isFirstStart, isRevival);
    public void commandAddPassiveBuff(Parameters parameters) => Passives.Add(PassiveGift.Read(parameters));
    public void removePassiveBuff(IBuff buff) => Passives.SendRemoval(buff);
    public void removePassiveBuff(BuffManager.Buff buff) => Passives.SendRemoval(buff);
    public void removePassiveBuff(int index) => Passives.SendRemoval(index);
    public void commandRemovePassiveBuff(Parameters parameters) => Passives.Remove(IndexIn(passiveList, parameters));

    // Those that help a few times only.
    [Named]
    public bool IsSpecialBuffAddOK(bool isFirstStart, bool isRevival, Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) =>
        Specials.CanAdd(isFirstStart, isRevival, kind, addType, addIndex, addBuffIndex);
    [Named] public bool IsOnceBuff(bool isFirstStart, Unit.BUFF_KIND kind) => SpecialBuffs.IsOnce(isFirstStart, kind);
    [Named] public IBuff? GetSpecialIBuff(Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) =>
        Specials.Find(kind, addType, addIndex, addBuffIndex);
    [Named] public List<SpecialBuff> GetSpecialBuffList(Unit.BUFF_KIND kind) => Specials.Of(kind);
    public void AddRevival(IBuff buff) => Specials.Add(BUFF_REVIVAL, buff);
    public void AddSupportRevival(IBuff buff) => Specials.Add(BUFF_SUPPORT_REVIVAL, buff);
    public void AddHPUnderGet(IBuff buff) => Specials.Add(BUFF_HP_UNDER_GET, buff);
    public bool IsPossibleRevival() => Specials.Of(BUFF_REVIVAL).Count > 0;
    public bool IsPossibleSupportRevival() => Specials.Of(BUFF_SUPPORT_REVIVAL).Count > 0;
    /// <summary>Spends one revival.</summary>
    public BuffScript? GetRevivalBuffScript(bool isSupport) => Specials.SpendRevival(isSupport);
    [Named] public void UseRevival() => Specials.SpendRevival(isSupport: false);
    [Named] public void UseSupportRevival() => Specials.SpendRevival(isSupport: true);
    public StageBuffHandler? GetSupporterBuffHandler() => Specials.FindSupporter();
    [Named] public void CheckUseHPUnderGet(int damage) => Specials.CheckHealth(damage);
    [Named] public void RemoveAllSpecialBuff() => Specials.RemoveAll();
    public void playRevivalBuffText() => anihandler.Words.Say(BuffTextManager.TEXT_TYPE.BUFF, Lang.MSG("REVIVAL"));
    public void playOurTeamRevivalBuffText() => anihandler.Words.Say(BuffTextManager.TEXT_TYPE.BUFF, Lang.MSG("TEAM_REVIVAL"));

    // What it keeps off.
    public bool CheckAddBuffOK([NotNullWhen(true)] BuffScript? script) => Resistance.CanHave(script);
    public bool CheckResist(BuffScript script) => Resistance.Repel(script);
    [Named] public bool CheckDebuffResist(BuffScript script) => Resistance.Roll(script);
    [Named] public bool CheckDebuffImmuneResist() => Resistance.RollImmunity();
    /// <param name="env">A <see cref="StageDataScript.ENV"/>.</param>
    public void SetEnviromentImmune(int env, bool isImmune) => Resistance.SetWeather(env, isImmune);
    /// <param name="env">A <see cref="StageDataScript.ENV"/>.</param>
    public bool IsEnviromentImmune(int env) => Resistance.DefiesWeather(env);

    // What is shown for them.
    public List<SceneObject> effectList => Effects.List;
    public bool isViewEffect { get => Effects.IsOn; set => Effects.IsOn = value; }
    public void playEffect(BuffScript script) => Effects.Add(script);
    [Named] public void addEffect(BuffScript script, string name) => Effects.Add(script, name);
    [Named] public bool isExistEffect(string name) => Effects.Find(name) != null;
    public void removeEffect(string name) => Effects.Remove(name);
    [Named] public IEnumerator<Wait> DelayRemoveEffect(string name, float seconds) => Effects.RemoveLater(name, seconds);
}
