using static Fablemarch.Game.Unit.BUFF_KIND;

namespace Fablemarch.Battle;

/// <summary>
/// Buffs with a limited number of uses, which stay after their unit's death: revivals, and buffs that start when health
/// falls below a limit.
/// </summary>
sealed class SpecialBuffs
{
    readonly StageBuffHandler holder;
    readonly Action<int> checkingHealth;
    readonly Dictionary<Unit.BUFF_KIND, List<StageBuffHandler.SpecialBuff>> all = new()
    {
        [BUFF_REVIVAL] = [], [BUFF_SUPPORT_REVIVAL] = [], [BUFF_HP_UNDER_GET] = []
    };

    public SpecialBuffs(StageBuffHandler holder) => (this.holder, checkingHealth) = (holder, CheckHealth);

    /// <summary>
    /// Whether this is a revival buff and the unit has started to fight before. Such a buff gets no new uses.
    /// </summary>
    public static bool IsOnce(bool isFirstStart, Unit.BUFF_KIND kind) =>
        !isFirstStart && kind is BUFF_REVIVAL or BUFF_SUPPORT_REVIVAL;

    public List<StageBuffHandler.SpecialBuff> Of(Unit.BUFF_KIND kind) => all[kind];

    public bool CanAdd(bool isFirstStart, bool isRevival, Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType,
        int addIndex, int addBuffIndex) =>
        isFirstStart || isRevival && !IsOnce(isFirstStart, kind) || !all.ContainsKey(kind)
        || Find(kind, addType, addIndex, addBuffIndex) != null;

    public IBuff? Find(Unit.BUFF_KIND kind, IBuff.BUFF_ADD_TYPE addType, int addIndex, int addBuffIndex) =>
        all[kind].Find(entry => entry.IsSameSpecialBuff(addType, addIndex, addBuffIndex))?.ibuff;

    public void Add(Unit.BUFF_KIND kind, IBuff buff)
    {
        if (kind == BUFF_HP_UNDER_GET && all[kind].Count == 0) holder.status.DamageHPEvent += checkingHealth;
        all[kind].Add(new(buff));
    }

    public BuffScript? SpendRevival(bool isSupport)
    {
        var entries = all[isSupport ? BUFF_SUPPORT_REVIVAL : BUFF_REVIVAL];
        if (entries.Count == 0) return null;
        var script = entries[0].script;
        Use(entries, entries[0]);
        return script;
    }

    /// <summary>A teammate that can revive this unit. Null for none.</summary>
    public StageBuffHandler? FindSupporter()
    {
        using var team = holder.Loop.RentList<SceneObject>();
        BattleContext.Targets.getOurTeam(holder.Object, team);
        foreach (var unit in team)
            if (unit != holder.Object && unit.Get<StageBuffHandler>() is { } other && other.IsPossibleSupportRevival())
                return other;
        return null;
    }

    /// <summary>Starts the buffs whose health limit was crossed by this damage.</summary>
    public void CheckHealth(int damage)
    {
        var entries = all[BUFF_HP_UNDER_GET];
        float most = holder.status.GetBaseHP(), now = holder.status.GetCurrentHP() * 100 / most,
            before = damage * 100 / most + now;
        foreach (var entry in entries)
        {
            if (!entry.IsCrossed(before, now)) continue;
            Grant(entries, before, now);
            return;
        }
    }

    public void RemoveAll()
    {
        foreach (var entries in all.Values)
            for (int i = entries.Count - 1; i >= 0; i--)
                if (entries[i].ibuff.AddType == IBuff.BUFF_ADD_TYPE.PASSIVE) Drop(entries, entries[i]);
    }

    /// <summary>
    /// Whether an entry with remaining uses still refers to this buff, which therefore must not return to the pool.
    /// </summary>
    public bool Keeps(IBuff buff)
    {
        if (!all.TryGetValue(buff.Script.Kind, out var entries)) return false;
        foreach (var entry in entries)
            if (entry.ibuff == buff) return true;
        return false;
    }

    /// <summary>Gives the buffs whose limit of health was crossed.</summary>
    void Grant(List<StageBuffHandler.SpecialBuff> entries, float before, float now)
    {
        using var crossed = holder.Loop.RentList<StageBuffHandler.SpecialBuff>();
        foreach (var entry in entries)
        {
            if (!entry.IsCrossed(before, now)) continue;
            int place = crossed.Count;
            while (place > 0 && crossed[place - 1].hpRate < entry.hpRate) place--;
            crossed.Insert(place, entry); // The highest limit was crossed first.
        }
        for (int i = 0; i < crossed.Count; i++)
        {
            if (HasHad(crossed, i)) continue;
            holder.Actives.Send(GrantOf(crossed[i]), null);
            Use(entries, crossed[i]);
        }
        if (entries.Count == 0) holder.status.DamageHPEvent -= checkingHealth;
    }

    /// <summary>
    /// ID of the buff that starts when health falls below the limit. The table row stores it in its timer column.
    /// </summary>
    static int GrantOf(StageBuffHandler.SpecialBuff entry) => Mathfx.ROUND(entry.script.Timer);

    /// <summary>Whether an earlier entry of the list, crossed by the same hit, gives a buff of the same kind.</summary>
    static bool HasHad(List<StageBuffHandler.SpecialBuff> crossed, int place)
    {
        if (BuffScript.GET(GrantOf(crossed[place])) is not { } grant) return false;
        for (int i = 0; i < place; i++)
            if (BuffScript.GET(GrantOf(crossed[i]))?.Kind == grant.Kind) return true;
        return false;
    }

    void Use(List<StageBuffHandler.SpecialBuff> entries, StageBuffHandler.SpecialBuff entry)
    {
        if (!entry.UseBuff()) return;
        holder.Passives.SendRemoval(entry.ibuff);
        Drop(entries, entry);
    }

    void Drop(List<StageBuffHandler.SpecialBuff> entries, StageBuffHandler.SpecialBuff entry)
    {
        entries.Remove(entry);
        if (!holder.Passives.List.Contains(entry.ibuff)) entry.ibuff.Delete();
    }
}
