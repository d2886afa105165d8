namespace Fablemarch.Game;

/// <summary>How many the player has of each thing: from 1 to 99, for what he has none of is not kept.</summary>
sealed class OwnedCounts
{
    readonly Dictionary<int, int> counts = [];

    /// <summary>How many different things there are.</summary>
    public int Kinds => counts.Count;

    public IReadOnlyDictionary<int, int> Counts => counts;

    public bool Has(int id, out int count) => counts.TryGetValue(id, out count);

    /// <summary>Adds so many, or takes them away when it is below 0.</summary>
    public void Change(int id, int by)
    {
        long count = Math.Min(UIDefine.ITEM_HAVE_MAX, counts.GetValueOrDefault(id) + (long)by);
        if (count > 0) counts[id] = (int)count;
        else counts.Remove(id);
    }

    public static OwnedCounts[] Many(int count) => [.. Enumerable.Range(0, count).Select(_ => new OwnedCounts())];

    public static Dictionary<int, int> Joined(IEnumerable<OwnedCounts> all) => new(all.SelectMany(one => one.counts));
}
