/*
 * Turns a unit's skills and mods into passive buffs and keeps the list of those it has received.
 * GiveOwn hands each buff through the private Give to the BuffManager. Send is the receiving end:
 * it checks the buff and sends a command, whose data Add then applies to the list. Removal also
 * takes two steps, as SendRemoval sends an index and Remove clears that place. Revivals and buffs
 * that wait for low health also have entries in SpecialBuffs, which is asked before such a buff is
 * given, added again or deleted.
 */
namespace Fablemarch.Battle;

/// <summary>
/// Passive buffs of a unit, from skills and mods of its own and of other units. They last as long as their source.
/// </summary>
sealed class PassiveBuffs(StageBuffHandler holder)
{
    const int NoSkillSlot = -1; // Skill slot of buffs that don't come from a skill.

    /// <summary>ID of a buff that the red team gets in matches between players while the tutorial is paused.</summary>
    const int PausedTutorialBuff = 7002;

    /// <summary>The unit's passive buffs, oldest first.</summary>
    public List<IBuff> List { get; } = [];

    HeroData Hero => holder.herodata;

    /// <summary>Gives all passive buffs of the unit's own skills and mods, to the unit itself and to others.</summary>
    public void GiveOwn(bool isFirstStart, bool isRevival)
    {
        Give(Hero.GetFixedSkill(), SkillSlot.Fixed, isFirstStart, isRevival);
        Give(Hero.GetSelectedSkill(), Hero.GetAdditionalSkillIndexWithDef(), isFirstStart, isRevival);
        Give(Hero.GetPassiveSkill(), SkillSlot.Passive, isFirstStart, isRevival);
        var unit = holder.unitScript;
        if (unit.kind == Unit.KIND.SUPERMONSTER) GiveItself(BuffScript.GET(Config.BUFF_ID_FOR_ALL_SUPERMONSTER));

        for (int slot = 0; slot < Hero.ModID.Length; slot++)
            if (Hero.ModID[slot] > 0) GiveMod(slot, isFirstStart, isRevival);

        // Units outside the red team stop here, so a buff meant for all teams must be given above
        // this line.
        if (!holder.aihandler.IsRedTeam()) return;
        if (Unit.isMobKind(unit.kind) && unit.IsHaveDropBuff()) GiveItself(BuffScript.GET(unit.drop_buff));
        if (ITutorial.Current.IsPaused && GameMaster.Instance.IsPVP()) GiveItself(BuffScript.GET(PausedTutorialBuff));

        // A null script is fine, because Give skips it. Both indexes are -1, so only the giver and
        // the table row tell these buffs apart.
        void GiveItself(BuffScript? script) =>
            Give(script, HeroSkill.TARGET.SELF, IBuff.BUFF_ADD_TYPE.PASSIVE, NoSkillSlot, NoSkillSlot, isFirstStart,
                isRevival);
    }

    public void Give(HeroSkill? skill, int slot, bool isFirstStart, bool isRevival)
    {
        if (skill == null || !skill.isCreateHeroPassiveSkill()) return;
        Give(skill.Buff1, skill.Target, IBuff.BUFF_ADD_TYPE.PASSIVE, slot, 0, isFirstStart, isRevival);
        Give(skill.Buff2, skill.Target, IBuff.BUFF_ADD_TYPE.PASSIVE, slot, 1, isFirstStart, isRevival);
        // MyBuff goes to the unit itself, even if the skill targets others.
        Give(skill.MyBuff, HeroSkill.TARGET.SELF, IBuff.BUFF_ADD_TYPE.PASSIVE, slot, BuffManager.OwnBuff, isFirstStart,
            isRevival);
    }

    public void GiveMod(int slot, bool isFirstStart, bool isRevival)
    {
        if (ModScript.GET(Hero.ModID[slot]) is not { } mod) return;
        // The type MOD keeps slot 0 of the mods apart from a skill slot with the same number when
        // buffs are compared.
        for (int i = 0; i < ModScript.BUFF_MAX; i++)
            Give(mod.GetBuff(i), HeroSkill.TARGET.SELF, IBuff.BUFF_ADD_TYPE.MOD, slot, i, isFirstStart, isRevival);
    }

    public void Send(BuffManager.Buff buff, bool isForAllParts, bool isFirstStart, bool isRevival)
    {
        var script = buff.buffScript;
        // CanHave comes first because it also rejects a null script. A buff from the same giver,
        // row and slots is not added twice.
        if (!holder.Resistance.CanHave(script) || IndexOf(buff) >= 0) return;
        bool canAdd = holder.Specials.CanAdd(isFirstStart, isRevival, script.Kind, buff.addType, buff.addIndex,
            buff.addBuffIndex);
        if (!canAdd) return;
        if (isForAllParts && holder.GetSuperMonsterController() is { } monster)
            monster.AddPassiveBuffAtAllParts(holder.Object, buff, isFirstStart);
        buff.AddReceiver(holder);
        // The command carries IDs instead of objects. Add looks the giver and the row up again.
        Command.send(holder.Object, Command.Type.commandAddPassiveBuff,
            new AddPassiveBuffCommand(CommandName.IdOf(buff.attacker), script.ID, isFirstStart, buff.addType,
                buff.addIndex, buff.addBuffIndex));
    }

    public void Add(AddPassiveBuffCommand gift)
    {
        var (giverId, id, isFirstStart, addType, addIndex, addBuffIndex) = gift;
        var (giver, script) = (CommandManager.Instance.getTarget(giverId), StageBuffHandler.RowOf(id));

        // An unused revival is listed again as it is. Starting it anew would count it twice.
        bool isBack = SpecialBuffs.IsOnce(isFirstStart, script.Kind);
        var buff = isBack
            ? holder.Specials.Find(script.Kind, addType, addIndex, addBuffIndex)
            : IBuffManager.InitIBuff(script);
        // Find returns null once the revival's uses are spent, so nothing is listed.
        if (buff == null) return;
        if (!isBack) buff.InitBuff(giver, holder.Object, script, addType, addIndex, addBuffIndex, isLoop: true);
        // The list changes before the count, because BuffSums adds fractional values up again from
        // the lists.
        List.Add(buff);
        holder.Count(script, isAdded: true);
        if (!isBack && !holder.IsPart) buff.DoBegin();
        holder.RaiseBuffAdded(buff);
    }

    public void SendRemoval(IBuff buff) =>
        SendRemoval(IndexOf(buff.Attacker, buff.Script, buff.AddType, buff.AddIndex, buff.AddBuffIndex));

    public void SendRemoval(BuffManager.Buff buff) => SendRemoval(IndexOf(buff));

    public void SendRemoval(int index)
    {
        // A lookup without a match gives -1 and sends nothing. Otherwise the index must still
        // point to the same buff when the command runs.
        if (index >= 0) Command.send(holder.Object, Command.Type.commandRemovePassiveBuff, [index]);
    }

    public void Remove(int index)
    {
        var buff = List[index];
        // Listeners hear of the removal while the buff is still listed and not yet deleted.
        holder.RaiseBuffRemoved(buff);
        List.RemoveAt(index);
        holder.Count(buff.Script, isAdded: false);
        if (!holder.IsPart) buff.DoEnd();
        if (!holder.Specials.Keeps(buff)) buff.Delete();
    }

    public void RemoveAll()
    {
        // Going from last to first keeps the remaining indexes valid, and the second check covers
        // removals that take other buffs with them.
        for (int i = List.Count - 1; i >= 0; i--)
            if (i < List.Count) SendRemoval(i);
    }

    /// <summary>
    /// Skips empty buffs and special buffs without uses left. For example, a spent BUFF_REVIVAL
    /// with isFirstStart false fails even if isRevival is true, while BUFF_HP_UNDER_GET passes with
    /// isRevival true and so can be given anew.
    /// </summary>
    void Give(BuffScript? script, HeroSkill.TARGET targetType, IBuff.BUFF_ADD_TYPE addType, int addIndex,
        int addBuffIndex, bool isFirstStart, bool isRevival)
    {
        if (script != null
            && holder.Specials.CanAdd(isFirstStart, isRevival, script.Kind, addType, addIndex, addBuffIndex))
        {
            holder.buffManager.addPassiveBuff(holder.Object, script, targetType, addType, addIndex, addBuffIndex,
                isFirstStart, isRevival);
        }
    }

    int IndexOf(BuffManager.Buff buff) =>
        IndexOf(buff.attacker, buff.buffScript, buff.addType, buff.addIndex, buff.addBuffIndex);

    int IndexOf(SceneObject? giver, BuffScript script, IBuff.BUFF_ADD_TYPE type, int index, int buffIndex)
    {
        for (int i = 0; i < List.Count; i++)
            if (List[i].IsSameBuff(giver, script, type, index, buffIndex)) return i;
        return -1;
    }
}
