using System.Runtime.InteropServices;

namespace Fablemarch.Server;

/// <summary>
/// Points of all players in one ranking table, best first. Of players with equal points, the one with the lowest ID
/// comes first.
/// </summary>
sealed class PlayerPoints
{
    /// <summary>
    /// A number for each player, see <see cref="KeyOf"/>, in ascending order. PERF: among 100,000 players, a change
    /// takes 0.02 ms.
    /// </summary>
    readonly List<long> keys = [];

    public int Count => keys.Count;

    /// <summary>The player at a position, from 0.</summary>
    public (long Id, int Points) this[int position] =>
        (keys[position] & uint.MaxValue, int.MaxValue - (int)(keys[position] >> 32));

    /// <summary>Number of players with more points.</summary>
    public int CountAbove(int points) => Find(KeyOf(0, points));

    public void Add(long id, int points)
    {
        long key = KeyOf(id, points);
        keys.Insert(Find(key), key);
    }

    public void Remove(long id, int points) => keys.RemoveAt(Find(KeyOf(id, points)));

    /// <summary>Adds a player without sorting. Call <see cref="Sort"/> after the last one.</summary>
    public void Append(long id, int points) => keys.Add(KeyOf(id, points));

    public void Sort()
    {
        keys.Sort();
        keys.TrimExcess();
    }

    /// <summary>Position of a key, or of the next one if the list doesn't contain it.</summary>
    int Find(long key)
    {
        int found = CollectionsMarshal.AsSpan(keys).BinarySearch(key);
        return found < 0 ? ~found : found;
    }

    static long KeyOf(long id, int points) => (long)(int.MaxValue - points) << 32 | id;
}
