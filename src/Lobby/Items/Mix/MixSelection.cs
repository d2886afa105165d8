using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>Selection of the four mods, items or heroes that are combined into one.</summary>
/// <param name="offered">Things that the player can combine, in the order in which they are shown.</param>
/// <param name="filter">See <see cref="Filter"/>.</param>
public sealed class MixSelection(IReadOnlyList<SelectedStack> offered, int filter = MixSelection.AllRanks)
{
    public const int AllRanks = -1; // Stands for things of all ranks, instead of the only rank that is shown.

    readonly SelectedStack?[] places = new SelectedStack?[MixRules.ThingsPerMix];

    public IReadOnlyList<SelectedStack?> Places => places;

    public int Count => places.Count(stack => stack != null);

    public bool IsFull => Count == MixRules.ThingsPerMix;

    /// <summary>
    /// The only rank that is shown, or <see cref="AllRanks"/>. Things of other ranks stay in their places.
    /// </summary>
    public int Filter { get; private set; } = filter;

    public List<SelectedStack> Shown => [.. offered.Where(stack => Filter == AllRanks || stack.Rank == Filter)];

    public int CountOfRank(int rank) => places.Count(stack => stack?.Rank == rank);

    /// <summary>Whether the player has chosen all pieces of a thing, or as many as there is room for.</summary>
    public bool IsAll(SelectedStack one) => one.Chosen == one.Count || IsFull && one.Chosen > 0;

    public void Add(SelectedStack one)
    {
        if (one.Chosen == one.Count || Array.IndexOf(places, null) is not (>= 0 and var free)) return;
        places[free] = one;
        one.Chosen++;
    }

    public void AddAll(SelectedStack one)
    {
        for (int i = 0; i < MixRules.ThingsPerMix; i++) Add(one);
    }

    public void Remove(int place)
    {
        if (places[place] is { } stack) stack.Chosen--;
        places[place] = null;
    }

    public void ToggleFilter(int rank) => Filter = Filter == rank ? AllRanks : rank;
}
