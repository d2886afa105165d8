namespace Fablemarch.Server;

/// <summary>How many there are of each thing, by id.</summary>
sealed class Stock : Dictionary<int, int>
{
    const int Most = 99;

    /// <returns>False when there is no room for all of them.</returns>
    public bool Put(int id, int pieces = 1)
    {
        int count = this.GetValueOrDefault(id) + pieces;
        if (count > Most) return false;
        this[id] = count;
        return true;
    }

    /// <returns>How many of them found no room.</returns>
    public int Fill(int id, int pieces)
    {
        int fitting = Math.Clamp(Most - this.GetValueOrDefault(id), 0, pieces);
        if (fitting > 0) Put(id, fitting);
        return pieces - fitting;
    }

    /// <exception cref="Refusal">There are not so many, for the reason given.</exception>
    public void Take(int id, ErrorCode missing, int pieces = 1)
    {
        if (!TryGetValue(id, out int count) || count < pieces) throw new Refusal(missing);
        if (count > pieces) this[id] = count - pieces;
        else Remove(id);
    }
}
