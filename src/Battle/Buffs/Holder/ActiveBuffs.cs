using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Battle;

/// <summary>
/// Active buffs of a unit: buffs that commands give and remove during the battle. They are updated ten times a second.
/// </summary>
sealed class ActiveBuffs(StageBuffHandler holder)
{
    int nextTicked;

    /// <summary>The unit's active buffs, oldest first.</summary>
    public List<IBuff> List { get; } = new(16);

    /// <summary>Number of buffs in <see cref="List"/> that are bad for the unit.</summary>
    public int Debuffs { get; private set; }

    public void Tick()
    {
        for (nextTicked = 0; nextTicked < List.Count;)
        {
            var buff = List[nextTicked++];
            if (buff.removeTime >= 0) buff.DoProcess();
        }
    }

    /// <summary>
    /// Gives the unit a buff, unless the unit resists it. <see cref="AddActiveBuffCommand"/> explains the flags.
    /// </summary>
    public void Send(int buffId, SceneObject? giver, bool isLoop = false, bool isForAllParts = true,
        bool isInteractionBuff = false)
    {
        holder.anihandler.doStart(); // A unit that has just been placed may get a buff before its first frame.
        var script = BuffScript.GET(buffId);
        if (!holder.Resistance.CanHave(script)) return;
        if (isLoop && HasLoop(giver, script)) return;
        // A unit doesn't resist debuffs that it gives to itself, for example while it charges or pulls others.
        bool isOwnDoing = giver == holder.Object && script.IsDebuff();
        if (!isInteractionBuff && !isOwnDoing && holder.Resistance.Repel(script)) return;
        if (script.Kind == BUFF_KNOCK_DOWN
            && BattleContext.Field.chainAttackManager.IsPlayingChainAttacker(holder.Object))
        {
            return;
        }
        Command.send(holder.Object, Command.Type.commandAddActiveBuff,
            new AddActiveBuffCommand(CommandName.IdOf(giver), buffId, isLoop, isForAllParts, isInteractionBuff));
    }

    public void Add(AddActiveBuffCommand gift)
    {
        var (giverId, id, isLoop, isForAllParts, isInteractionBuff) = gift;
        var (giver, script) = (CommandManager.Instance.getTarget(giverId), StageBuffHandler.RowOf(id));
        if (isForAllParts && holder.GetSuperMonsterController() is { } monster)
            monster.AddActiveBuffAtAllParts(holder.Object, giver, script, isLoop);
        var buff = IBuffManager.InitIBuff(script);
        buff.InitActiveBuff(giver, holder.Object, script, isLoop);
        List.Add(buff);
        Debuffs += script.IsBadForHolder() ? 1 : 0;
        holder.Count(script, isAdded: true);
        if (!holder.IsPart)
        {
            holder.setBuffString(script, isInteractionBuff);
            buff.DoBegin();
        }
        holder.ChechExistBuffDebuff();
        holder.RaiseBuffAdded(buff);
    }

    public bool HasLoop(SceneObject? giver, BuffScript script)
    {
        foreach (var buff in List)
            if (buff.IsLoop && buff.Script == script && ReferenceEquals(buff.Attacker, giver)) return true;
        return false;
    }

    public void SendRemoval(IBuff buff)
    {
        int index = List.IndexOf(buff);
        if (index >= 0) holder.removeActiveBuff(index);
    }

    public void Remove(int index)
    {
        var buff = List[index];
        holder.RaiseBuffRemoved(buff);
        List.RemoveAt(index);
        // The tick that is running goes on with the buff that has moved to this place.
        if (index < nextTicked) nextTicked--;
        Debuffs -= buff.Script.IsBadForHolder() ? 1 : 0;
        holder.Count(buff.Script, isAdded: false);
        buff.DoEnd();
        buff.Delete();
        holder.ChechExistBuffDebuff();
    }

    /// <summary>Removes sleep buffs, because the unit was hit.</summary>
    public void Wake()
    {
        if (holder.getBuffExist(BUFF_SLEEP)) Remove(static (buff, _) => buff.Script.Kind == BUFF_SLEEP, 0);
    }

    /// <summary>Removes the buffs or debuffs against which the unit has just become immune.</summary>
    public void RemoveRepelled(Unit.BUFF_KIND immunity)
    {
        if (immunity == BUFF_GOOD_BUFF_IMMUNE)
            Remove(static (buff, _) =>
                buff.Script is { Sort: Unit.BUFF_SORT.BUFF, Kind: not (BUFF_BAD_BUFF_IMMUNE or BUFF_SUPER_DEF) }, 0);
        else if (immunity == BUFF_BAD_BUFF_IMMUNE)
            Remove(static (buff, _) => buff.Script is { Sort: Unit.BUFF_SORT.DEBUFF, Kind: not BUFF_GOOD_BUFF_IMMUNE },
                0);
    }

    public void RemoveLoopsOf(SceneObject giver) =>
        Remove(static (buff, giver) => buff.IsLoop && ReferenceEquals(buff.Attacker, giver), giver);

    public void RemoveFrom(SceneObject giver, Unit.BUFF_KIND kind) =>
        Remove(static (buff, of) => buff.Script.Kind == of.kind && ReferenceEquals(buff.Attacker, of.giver),
            (giver, kind));

    public void RemoveAll() => Remove(static (_, _) => true, 0);

    public void RemoveSummon(SceneObject summon)
    {
        foreach (var buff in List)
        {
            if (buff is not BuffSummon summoning || !summoning.Lose(summon)) continue;
            if (summoning.summons.Count == 0) SendRemoval(summoning);
            return;
        }
    }

    /// <summary>
    /// Removes all buffs that meet a condition, from last to first, because the end of one buff may remove others.
    /// </summary>
    void Remove<T>(Func<IBuff, T, bool> goes, T by)
    {
        for (int i = List.Count - 1; i >= 0; i--)
            if (i < List.Count && goes(List[i], by)) holder.removeActiveBuff(i);
    }
}
