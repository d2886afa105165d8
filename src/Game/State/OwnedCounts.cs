namespace Fablemarch.Game;

/// <summary>
/// Counts the player's pieces of one type of equipment, by id, from 1 to 99. Equipment that he does not own has no
/// entry.
/// </summary>
sealed class OwnedCounts
{
    readonly Dictionary<int, int> counts = [];

    /// <summary>Number of different ids that the player owns.</summary>
    public int Kinds => counts.Count;

    public IReadOnlyDictionary<int, int> Counts => counts;

    public bool Has(int id, out int count) => counts.TryGetValue(id, out count);

    /// <summary>Adds a number of pieces; a negative number removes them.</summary>
    public void Change(int id, int by)
    {
        long count = Math.Min(UIDefine.ITEM_HAVE_MAX, counts.GetValueOrDefault(id) + (long)by);
        if (count > 0) counts[id] = (int)count;
        else counts.Remove(id);
    }

    public static OwnedCounts[] CreateArray(int count) =>
        [.. Enumerable.Range(0, count).Select(_ => new OwnedCounts())];

    public static Dictionary<int, int> Merge(IEnumerable<OwnedCounts> all) => new(all.SelectMany(one => one.counts));
}
