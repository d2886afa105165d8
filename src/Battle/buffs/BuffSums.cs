namespace Fablemarch.Battle;

/// <summary>Sums of the values of a unit's buffs, by kind. The battle reads them many times a frame, while buffs change a few times a second.</summary>
sealed class BuffSums
{
    const int Kinds = (int)Unit.BUFF_KIND.BUFF_CONQUEST_SUPERMODE_APPEAR + 1; // The last one.

    readonly Sum[] sums = new Sum[Kinds];

    public bool Has(Unit.BUFF_KIND kind) => IsKnown(kind) && sums[(int)kind].Count > 0;

    public float Of(Unit.BUFF_KIND kind) => IsKnown(kind) ? sums[(int)kind].Value : 0;

    /// <summary>Takes one buff into its sum, or out of it. Call it after the lists have changed.</summary>
    public void Update(BuffScript buff, bool isAdded, List<IBuff> active, List<IBuff> passive)
    {
        if (!IsKnown(buff.Kind)) return;
        ref var sum = ref sums[(int)buff.Kind];
        int change = isAdded ? 1 : -1;
        sum.Count += change;
        if (!float.IsInteger(buff.Value)) sum.Fractions += change;
        else if (sum.Fractions == 0)
        {
            sum.Value += change * buff.Value; // PERF: sums of whole numbers are exact, so there is no need to add them all again.
            return;
        }

        // Adding and taking off a fraction would leave a rounding error behind.
        sum.Value = 0;
        foreach (var one in active) if (one.Script.Kind == buff.Kind) sum.Value += one.Script.Value;
        foreach (var one in passive) if (one.Script.Kind == buff.Kind) sum.Value += one.Script.Value;
    }

    /// <summary>Tables may hold numbers that are no kind. They have no sum.</summary>
    static bool IsKnown(Unit.BUFF_KIND kind) => (uint)kind < Kinds;

    struct Sum
    {
        public float Value;
        public int Count;

        /// <summary>Number of buffs whose value isn't whole.</summary>
        public int Fractions;
    }
}
