namespace Fablemarch.Battle;

/// <summary>
/// Cache with the sums of the values of a unit's buffs, by kind of buff. It saves adding them up many times a frame.
/// </summary>
sealed class BuffSums
{
    // Number of buff kinds. The kind named here is the last one.
    const int KindCount = (int)Unit.BUFF_KIND.BUFF_CONQUEST_SUPERMODE_APPEAR + 1;

    readonly float[] values = new float[KindCount];

    /// <summary>
    /// Two counters for each kind of buff: the number of buffs, and the number of those whose value isn't a whole
    /// number.
    /// </summary>
    readonly ushort[] counts = new ushort[KindCount], fractions = new ushort[KindCount];

    public bool Has(Unit.BUFF_KIND kind) => IsKnown(kind) && counts[(int)kind] > 0;

    public float Of(Unit.BUFF_KIND kind) => IsKnown(kind) ? values[(int)kind] : 0;

    /// <summary>
    /// Adds a buff's value to the sum of its kind, or subtracts it. Call this after the lists have changed.
    /// </summary>
    public void Update(BuffScript buff, bool isAdded, List<IBuff> active, List<IBuff> passive)
    {
        if (!IsKnown(buff.Kind)) return;
        int kind = (int)buff.Kind, change = isAdded ? 1 : -1;
        counts[kind] = (ushort)(counts[kind] + change);
        if (!float.IsInteger(buff.Value)) fractions[kind] = (ushort)(fractions[kind] + change);
        else if (fractions[kind] == 0)
        {
            // PERF: sums of whole numbers are exact, so there is no need to add them all again.
            values[kind] += change * buff.Value;
            return;
        }

        // Adding and taking off a fraction would leave a rounding error behind.
        values[kind] = 0;
        foreach (var one in active)
            if (one.Script.Kind == buff.Kind) values[kind] += one.Script.Value;
        foreach (var one in passive)
            if (one.Script.Kind == buff.Kind) values[kind] += one.Script.Value;
    }

    /// <summary>Whether a number from a table is a defined kind of buff. Other numbers have no sum.</summary>
    static bool IsKnown(Unit.BUFF_KIND kind) => (uint)kind < KindCount;
}
