/*
 * Forwards calls on a unit's buff handler to the objects that do the work: Actives, Passives,
 * Specials, Resistance and Effects. It keeps no state of its own, so rules and changes belong in
 * those classes. Adding a buff sends a command after some checks, so a call doesn't promise that
 * the unit gets the buff. The list properties return the live lists, and changing them directly
 * would bypass the counts and sums kept beside them.
 */
using System.Diagnostics.CodeAnalysis;

namespace Fablemarch.Battle;

// Fixed names for other projects. Code in src/Battle calls the part after the arrow.
public sealed partial class StageBuffHandler
{
    /// <summary>
    /// Builds a new list on each call, with one entry per buff, so a row appears twice if two buffs
    /// use it.
    /// </summary>
    [FixedName] public List<BuffScript> getActiveBuffScripts() => Actives.List.ConvertAll(buff => buff.Script);
    [FixedName] public int getBuffCount() => Actives.List.Count;

    // Active buffs.
    [FixedName] public List<IBuff> buffList => Actives.List;
    /// <summary>
    /// An interaction buff skips the resistance check, but not CanHave or the check for a repeated
    /// loop.
    /// </summary>
    [FixedName] public void addActiveBuff(int buffId, SceneObject? giver, bool isLoop, bool isAddAllSupermonster,
        bool isInteractionBuff) =>
        Actives.Send(buffId, giver, isLoop, isAddAllSupermonster, isInteractionBuff);
    [FixedName] public bool ExistLoopSkillBuff(SceneObject? giver, BuffScript script) => Actives.HasLoop(giver, script);
    [FixedName] public void removeActiveBuff(IBuff buff) => Actives.SendRemoval(buff);
    /// <summary>
    /// Removes the buff at this index at once and runs its end actions. An index outside the list
    /// throws.
    /// </summary>
    [FixedName] public void doRemoveActiveBuff(int index, IBuff buff) => Actives.Remove(index);
    [FixedName] public void removeBuffInDamage() => Actives.Wake();
    /// <summary>
    /// The argument is the immunity just gained, not the kind to remove. BUFF_BAD_BUFF_IMMUNE
    /// clears debuffs, BUFF_GOOD_BUFF_IMMUNE clears good buffs, and other kinds do nothing.
    /// </summary>
    [FixedName] public void RemoveBuffAtImmuneBuff(Unit.BUFF_KIND kind) => Actives.RemoveRepelled(kind);
    /// <summary>
    /// Works on active buffs despite its name, and only on looped ones from this giver.
    /// </summary>
    [FixedName] public void RemoveLoopSkillPassive(SceneObject giver) => Actives.RemoveLoopsOf(giver);
    [FixedName] public void RemoveExceptionActiveBuff(SceneObject giver, Unit.BUFF_KIND kind) =>
        Actives.RemoveFrom(giver, kind);
    /// <summary>
    /// The summoning buff itself goes only when its last summon is lost.
    /// </summary>
    [FixedName] public void removeBuffInSummonDie(SceneObject summon) => Actives.RemoveSummon(summon);

    // Passive buffs, from skills and mods.
    [FixedName] public List<IBuff> passiveList => Passives.List;
    [FixedName] public void addUnitBuff(bool isFirstStart, bool isRevival) => Passives.GiveOwn(isFirstStart, isRevival);
    [FixedName]
    public void addBuff(HeroSkill? skill, int skillIndex, bool isFirstStart, bool isRevival) =>
    Passives.Give(skill, skillIndex, isFirstStart, isRevival);
    /// <summary>
    /// Takes a position in the hero's ModID array, not the ID of a mod.
    /// </summary>
    [FixedName] public void addModBuff(int modSlot, bool isFirstStart, bool isRevival) =>
        Passives.GiveMod(modSlot, isFirstStart, isRevival);
    [FixedName] public void addPassiveBuff(BuffManager.Buff buff, bool isAddAllSupermonster, bool isFirstStart,
        bool isRevival) =>
        Passives.Send(buff, isAddAllSupermonster, isFirstStart, isRevival);
    [FixedName] public void removePassiveBuff(IBuff buff) => Passives.SendRemoval(buff);
    [FixedName] public void removePassiveBuff(BuffManager.Buff buff) => Passives.SendRemoval(buff);
    [FixedName] public void removePassiveBuff(int index) => Passives.SendRemoval(index);

    // Buffs with a limited number of uses.
    [FixedName]
    public bool IsSpecialBuffAddOK(bool isFirstStart, bool isRevival, Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType,
        int addIndex, int addBuffIndex) =>
        Specials.CanAdd(isFirstStart, isRevival, kind, addType, addIndex, addBuffIndex);
    /// <summary>
    /// True for BUFF_REVIVAL with isFirstStart false, but false for BUFF_HP_UNDER_GET, which a
    /// revival may renew.
    /// </summary>
    [FixedName] public bool IsOnceBuff(bool isFirstStart, Unit.BUFF_KIND kind) =>
        SpecialBuffs.IsOnce(isFirstStart, kind);
    /// <summary>
    /// Null if no entry is left. A kind that SpecialBuffs doesn't hold throws, and the same goes
    /// for GetSpecialBuffList.
    /// </summary>
    [FixedName] public IBuff? GetSpecialIBuff(Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType, int addIndex,
        int addBuffIndex) =>
        Specials.Find(kind, addType, addIndex, addBuffIndex);
    [FixedName] public List<SpecialBuff> GetSpecialBuffList(Unit.BUFF_KIND kind) => Specials.Of(kind);
    /// <summary>
    /// Uses up one buff that revives the unit, and returns the buff's table row. Null if the unit has no such buff.
    /// </summary>
    [FixedName] public BuffScript? GetRevivalBuffScript(bool isSupport) => Specials.SpendRevival(isSupport);
    /// <summary>
    /// Spends a use just as GetRevivalBuffScript(false) does, so calling both for one revival would
    /// cost two uses.
    /// </summary>
    [FixedName] public void UseRevival() => Specials.SpendRevival(isSupport: false);
    [FixedName] public void UseSupportRevival() => Specials.SpendRevival(isSupport: true);
    [FixedName] public StageBuffHandler? GetSupporterBuffHandler() => Specials.FindSupporter();
    /// <summary>
    /// Expects health from which the damage is already taken. With a base of 1000, 400 left and 200
    /// damage, it compares 60 percent before with 40 now.
    /// </summary>
    [FixedName] public void CheckUseHPUnderGet(int damage) => Specials.CheckHealth(damage);
    /// <summary>
    /// Drops only entries of type PASSIVE. Those from mods stay.
    /// </summary>
    [FixedName] public void RemoveAllSpecialBuff() => Specials.RemoveAll();

    // Resistance.
    [FixedName] public bool CheckAddBuffOK([NotNullWhen(true)] BuffScript? script) => Resistance.CanHave(script);
    /// <summary>
    /// True means that the buff is blocked. Each call rolls again and may show a text, so ask once
    /// per buff.
    /// </summary>
    [FixedName] public bool CheckResist(BuffScript script) => Resistance.Repel(script);
    /// <summary>
    /// Rolls without showing a text. A resistance sum of 30 beats the rolls 0 to 29, which is a
    /// chance of 30 percent.
    /// </summary>
    [FixedName] public bool CheckDebuffResist(BuffScript script) => Resistance.Roll(script);
    [FixedName] public bool CheckDebuffImmuneResist() => Resistance.RollImmunity();
    /// <summary>Sets whether a kind of weather has no effect on the unit.</summary>
    /// <param name="env">A <see cref="StageDataScript.ENV"/>.</param>
    [FixedName] public void SetEnviromentImmune(int env, bool isImmune) => Resistance.SetWeather(env, isImmune);
    /// <summary>Whether a kind of weather has no effect on the unit.</summary>
    /// <param name="env">A <see cref="StageDataScript.ENV"/>.</param>
    [FixedName] public bool IsEnviromentImmune(int env) => Resistance.IsImmuneToWeather(env);

    // Visible effects.
    [FixedName] public List<SceneObject> effectList => Effects.List;
    /// <summary>
    /// False only stops new effects. Those already shown stay until they are removed.
    /// </summary>
    [FixedName] public bool isViewEffect { get => Effects.IsOn; set => Effects.IsOn = value; }
    /// <summary>
    /// Without a window nothing is created, but the handler remembers to add lasting effects later.
    /// addEffect doesn't do this.
    /// </summary>
    [FixedName] public void playEffect(BuffScript script) => Effects.Add(script);
    [FixedName] public void addEffect(BuffScript script, string name) => Effects.Add(script, name);
    [FixedName] public bool isExistEffect(string name) => Effects.Find(name) != null;
    /// <summary>
    /// Take the buff off its list first, or it still counts as needing the effect.
    /// </summary>
    [FixedName] public void removeEffect(string name) => Effects.Remove(name);
    /// <summary>
    /// The result has to be started as a coroutine, as BuffEffects does with holder.Start.
    /// </summary>
    [FixedName] public IEnumerator<Wait> DelayRemoveEffect(string name, float seconds) =>
        Effects.RemoveLater(name, seconds);
}
