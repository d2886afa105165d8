namespace Fablemarch.Battle;

/// <summary>
/// Counter for a bonus that grows each time an event happens, up to ten times. Each statistic (slot) counts separately.
/// </summary>
/// <param name="heal">Kind of buff that heals the unit each time.</param>
/// <param name="kinds">Kind of buff that gives the bonus, by slot. NONE for slots without one.</param>
sealed class ConditionCounter(Unit.BUFF_KIND heal, Unit.BUFF_KIND[] kinds)
{
    const int HighestCount = 10; // Number of events (deaths or kills) after which a bonus no longer grows.

    readonly int[] counts = new int[kinds.Length];
    readonly float[] values = new float[kinds.Length];

    public float this[int slot] => values[slot];

    public void Increase(StageBuffHandler buffs)
    {
        float percent = buffs.getBuffValue(heal);
        if (percent > 0) buffs.anihandler.IncomingDamage.Heal((int)(buffs.status.GetBaseHP() * percent * 0.01f));
        for (int i = 0; i < kinds.Length; i++)
            if (kinds[i] != Unit.BUFF_KIND.NONE && buffs.getBuffExist(kinds[i]))
                counts[i] = Math.Min(HighestCount, counts[i] + 1);
        Update(buffs);
    }

    public void Decrease(int slot, StageBuffHandler buffs)
    {
        counts[slot] = Math.Max(0, counts[slot] - 1);
        Update(buffs);
    }

    public void Update(StageBuffHandler buffs)
    {
        for (int i = 0; i < kinds.Length; i++)
            values[i] = kinds[i] == Unit.BUFF_KIND.NONE ? 0 : buffs.getBuffValue(kinds[i]) * counts[i];
    }
}
