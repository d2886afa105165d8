namespace Fablemarch.Battle;

/// <summary>What a unit's buffs add up to, by kind. The battle asks many times a frame, while buffs change a few times a second.</summary>
sealed class BuffSums
{
    const int Kinds = (int)Unit.BUFF_KIND.BUFF_CONQUEST_SUPERMODE_APPEAR + 1; // The last one.

    readonly float[] values = new float[Kinds];
    readonly ushort[] counts = new ushort[Kinds];

    public bool Has(Unit.BUFF_KIND kind) => IsKnown(kind) && counts[(int)kind] > 0;

    public float Of(Unit.BUFF_KIND kind) => IsKnown(kind) ? values[(int)kind] : 0;

    /// <summary>Adds one kind up afresh: taking a value off a sum again would leave a trace of it.</summary>
    public void Update(Unit.BUFF_KIND kind, List<IBuff> active, List<IBuff> passive)
    {
        if (!IsKnown(kind)) return;
        (values[(int)kind], counts[(int)kind]) = (0, 0);
        Add(kind, active);
        Add(kind, passive);
    }

    /// <summary>A table may hold numbers that are no kind; nobody asks for them.</summary>
    static bool IsKnown(Unit.BUFF_KIND kind) => (uint)kind < Kinds;

    void Add(Unit.BUFF_KIND kind, List<IBuff> buffs)
    {
        foreach (var buff in buffs)
        {
            if (buff.Script.Kind != kind) continue;
            values[(int)kind] += buff.Script.Value;
            counts[(int)kind]++;
        }
    }
}
