namespace Fablemarch.Server;

/// <summary>How many there are of each thing, by id.</summary>
sealed class Stock : Dictionary<int, int>
{
    const int Most = 99;

    /// <returns>How many found no room: they go by mail.</returns>
    public int Put(int id, int count = 1)
    {
        int all = this.GetValueOrDefault(id) + count;
        this[id] = Math.Min(all, Most);
        return Math.Max(0, all - Most);
    }

    /// <exception cref="Refusal">There is none, for the reason given.</exception>
    public void Take(int id, ErrorCode missing)
    {
        if (!TryGetValue(id, out int count)) throw new Refusal(missing);
        if (count > 1) this[id] = count - 1;
        else Remove(id);
    }
}
