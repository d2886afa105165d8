using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Four places on the cloth, and what lies in them.</summary>
/// <param name="offered">In the order in which they are shown.</param>
/// <param name="filter">See <see cref="Filter"/>.</param>
public sealed class MixSelection(IReadOnlyList<SelectedStack> offered, int filter = MixSelection.AllRanks)
{
    public const int AllRanks = -1;

    readonly SelectedStack?[] places = new SelectedStack?[MixRules.Places];

    public IReadOnlyList<SelectedStack?> Places => places;

    public int Count => places.Count(one => one != null);

    public bool IsFull => Count == MixRules.Places;

    /// <summary>The only rarity that is shown. What lies in the places stays there.</summary>
    public int Filter { get; private set; } = filter;

    public List<SelectedStack> Shown => [.. offered.Where(one => Filter == AllRanks || one.Rank == Filter)];

    public int Of(int rank) => places.Count(one => one?.Rank == rank);

    /// <summary>Whether no more of it can be laid down.</summary>
    public bool IsAll(SelectedStack one) => one.Chosen == one.Count || IsFull && one.Chosen > 0;

    public void Add(SelectedStack one)
    {
        if (one.Chosen == one.Count || Array.IndexOf(places, null) is not (>= 0 and var free)) return;
        places[free] = one;
        one.Chosen++;
    }

    public void AddAll(SelectedStack one)
    {
        for (int i = 0; i < MixRules.Places; i++) Add(one);
    }

    public void Remove(int place)
    {
        if (places[place] is { } one) one.Chosen--;
        places[place] = null;
    }

    public void Press(int rank) => Filter = Filter == rank ? AllRanks : rank;
}
