namespace Fablemarch.Battle;

/// <summary>Sums of the values of a unit's buffs, by kind. The battle reads them many times a frame, while buffs change much less often.</summary>
sealed class BuffSums
{
    const int Kinds = (int)Unit.BUFF_KIND.BUFF_CONQUEST_SUPERMODE_APPEAR + 1; // The last kind.

    readonly float[] values = new float[Kinds];

    /// <summary>Number of buffs, and number of buffs whose value isn't whole.</summary>
    readonly ushort[] counts = new ushort[Kinds], fractions = new ushort[Kinds];

    public bool Has(Unit.BUFF_KIND kind) => IsKnown(kind) && counts[(int)kind] > 0;

    public float Of(Unit.BUFF_KIND kind) => IsKnown(kind) ? values[(int)kind] : 0;

    /// <summary>Adds a buff to its sum or takes it out. Call it after the lists have changed.</summary>
    public void Update(BuffScript buff, bool isAdded, List<IBuff> active, List<IBuff> passive)
    {
        if (!IsKnown(buff.Kind)) return;
        int kind = (int)buff.Kind, change = isAdded ? 1 : -1;
        counts[kind] = (ushort)(counts[kind] + change);
        if (!float.IsInteger(buff.Value)) fractions[kind] = (ushort)(fractions[kind] + change);
        else if (fractions[kind] == 0)
        {
            values[kind] += change * buff.Value; // PERF: sums of whole numbers are exact, so there is no need to add them all again.
            return;
        }

        // Adding and taking off a fraction would leave a rounding error behind.
        values[kind] = 0;
        foreach (var one in active)
            if (one.Script.Kind == buff.Kind) values[kind] += one.Script.Value;
        foreach (var one in passive)
            if (one.Script.Kind == buff.Kind) values[kind] += one.Script.Value;
    }

    /// <summary>Whether the number is a kind. Tables may hold others, which have no sum.</summary>
    static bool IsKnown(Unit.BUFF_KIND kind) => (uint)kind < Kinds;
}
