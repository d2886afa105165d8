using Fablemarch.Rules;
namespace Fablemarch.Server;

/// <summary>Number of items that a player owns, by item ID. Mods and sprays are counted in the same way.</summary>
sealed class ItemCounts : Dictionary<int, int>
{
    public bool HasRoom(int id, int pieces) => this.GetValueOrDefault(id) + pieces <= PlayerLimits.MostCopies;

    /// <summary>Adds pieces of an item, all or none.</summary>
    /// <returns>Whether there was room for all of them. If not, none is added.</returns>
    public bool Put(int id, int pieces = 1)
    {
        if (!HasRoom(id, pieces)) return false;
        this[id] = this.GetValueOrDefault(id) + pieces;
        return true;
    }

    /// <summary>Adds as many pieces of an item as fit.</summary>
    /// <returns>How many didn't fit.</returns>
    public int Fill(int id, int pieces)
    {
        int fitting = Math.Clamp(PlayerLimits.MostCopies - this.GetValueOrDefault(id), 0, pieces);
        if (fitting > 0) Put(id, fitting);
        return pieces - fitting;
    }

    /// <summary>Removes pieces of an item.</summary>
    /// <exception cref="RequestRefusedException">There are fewer than that. The code is the one given as
    /// <paramref name="missing"/>.</exception>
    public void Take(int id, ErrorCode missing, int pieces = 1)
    {
        if (!TryGetValue(id, out int count) || count < pieces) throw new RequestRefusedException(missing);
        if (count > pieces) this[id] = count - pieces;
        else Remove(id);
    }
}
