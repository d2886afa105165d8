using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Four places on the cloth, and what lies in them.</summary>
/// <param name="offered">In the order in which they are shown.</param>
/// <param name="filter">See <see cref="Filter"/>.</param>
public sealed class MixPile(IReadOnlyList<Source> offered, int filter = MixPile.AllRanks)
{
    public const int AllRanks = -1;

    readonly Source?[] places = new Source?[Combining.Places];

    public IReadOnlyList<Source?> Places => places;

    public int Count => places.Count(one => one != null);

    public bool IsFull => Count == Combining.Places;

    /// <summary>The only rarity that is shown. What lies in the places stays there.</summary>
    public int Filter { get; private set; } = filter;

    public List<Source> Shown => [.. offered.Where(one => Filter == AllRanks || one.Rank == Filter)];

    public int Of(int rank) => places.Count(one => one?.Rank == rank);

    /// <summary>Whether no more of it can be laid down.</summary>
    public bool IsAll(Source one) => one.Chosen == one.Count || IsFull && one.Chosen > 0;

    public void Add(Source one)
    {
        if (one.Chosen == one.Count || Array.IndexOf(places, null) is not (>= 0 and var free)) return;
        places[free] = one;
        one.Chosen++;
    }

    public void AddAll(Source one)
    {
        for (int i = 0; i < Combining.Places; i++) Add(one);
    }

    public void Remove(int place)
    {
        if (places[place] is { } one) one.Chosen--;
        places[place] = null;
    }

    public void Press(int rank) => Filter = Filter == rank ? AllRanks : rank;
}
