namespace Fablemarch.Game;

/// <summary>What a unit's buffs add up to, by kind. The battle asks many times a frame, while buffs change a few times a second.</summary>
sealed class BuffSums
{
    readonly Dictionary<Unit.BUFF_KIND, (int Count, float Value)> sums = [];

    public bool Has(Unit.BUFF_KIND kind) => sums.ContainsKey(kind);

    public float Of(Unit.BUFF_KIND kind) => sums.TryGetValue(kind, out var sum) ? sum.Value : 0;

    /// <summary>Adds one kind up afresh: taking a value off a sum again would leave a trace of it.</summary>
    public void Update(Unit.BUFF_KIND kind, List<IBuff> active, List<IBuff> passive)
    {
        var sum = (Count: 0, Value: 0f);
        Add(active);
        Add(passive);
        if (sum.Count > 0) sums[kind] = sum;
        else sums.Remove(kind);

        void Add(List<IBuff> buffs)
        {
            foreach (var buff in buffs)
                if (buff.Script.Kind == kind) sum = (sum.Count + 1, sum.Value + buff.Script.Value);
        }
    }
}
