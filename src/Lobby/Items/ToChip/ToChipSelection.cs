using Fablemarch.Rules;

namespace Fablemarch.Lobby;

/// <summary>
/// The player's selection of equipment to take apart. He can choose to keep some pieces of each thing, and all that
/// research needs.
/// </summary>
/// <param name="offered">Things that can be taken apart, in the order in which they are shown.</param>
public sealed class ToChipSelection(ToChipYield.Kind kind, IReadOnlyList<SelectedStack> offered,
    IReadOnlyCollection<int> neededForResearch, IReadOnlyCollection<int> neededForClanResearch)
{
    public const int AllRanks = -1; // Stands for things of all ranks, instead of the only rank that is shown.

    /// <summary>Selected stacks of equipment, the latest first.</summary>
    readonly List<SelectedStack> chosen = [];

    /// <summary>Number of pieces of each thing that are kept instead of being taken apart.</summary>
    public int Keep { get; private set; }

    public bool KeepsForResearch { get; set; }

    public bool KeepsForClanResearch { get; set; }

    /// <summary>The only rank that is shown, or <see cref="AllRanks"/>.</summary>
    public int Filter { get; private set; } = AllRanks;

    /// <summary>
    /// Stacks in the list. Those that are kept for research stay in their places: if the others moved, a click could
    /// select something else than the player has seen.
    /// </summary>
    public List<SelectedStack> Shown => [.. offered.Where(stack => Filter == AllRanks || stack.Rank == Filter)];

    /// <summary>Selected things of which at least one piece will be taken apart.</summary>
    public List<SelectedStack> Ready =>
        [.. chosen.Where(stack => !IsKeptForResearch(stack) && CountSelected(stack) > 0)];

    public int Buttons => Ready.Sum(stack => CountSelected(stack) * ToChipYield.ChipsFor(kind, stack.Rank));

    public int CountSelected(SelectedStack one) => Math.Min(one.Chosen, Free(one));

    public bool IsNeededForResearch(SelectedStack one) => neededForResearch.Contains(one.Id);

    public bool IsKeptForResearch(SelectedStack one) =>
        KeepsForResearch && IsNeededForResearch(one)
        || KeepsForClanResearch && neededForClanResearch.Contains(one.Id);

    public bool IsAll(SelectedStack one) => one.Chosen > 0 && CountSelected(one) == Free(one);

    /// <summary>Returns how many pieces of a rank are taken apart, and whether these are all of this rank.</summary>
    public (int Count, bool IsAll) Of(int rank)
    {
        int going = Ready.Where(stack => stack.Rank == rank).Sum(CountSelected), free = OfferedOf(rank).Sum(Free);
        return (going, free > 0 && going == free);
    }

    /// <summary>
    /// Returns the selection after things were taken apart: nothing is selected, but order, filter and what is kept for
    /// research stay.
    /// </summary>
    /// <param name="left">Things that can still be taken apart.</param>
    public ToChipSelection Continue(IReadOnlyList<SelectedStack> left)
    {
        var order = offered.Select(stack => stack.Id).ToList();
        return new(kind, [.. left.OrderBy(PlaceOf)], neededForResearch, neededForClanResearch)
        {
            KeepsForResearch = KeepsForResearch,
            KeepsForClanResearch = KeepsForClanResearch,
            Filter = left.Any(stack => stack.Rank == Filter) ? Filter : AllRanks,
        };

        int PlaceOf(SelectedStack stack) => order.IndexOf(stack.Id) is >= 0 and var place ? place : order.Count;
    }

    public void Add(SelectedStack one)
    {
        if (!IsAll(one)) Select(one, one.Chosen + 1 == Free(one) ? one.Count : one.Chosen + 1);
    }

    public void AddAll(SelectedStack one) => Select(one, one.Count);

    public void Remove(SelectedStack one)
    {
        one.Chosen = CountSelected(one) - 1;
        Settle(one);
    }

    public void RemoveAll(SelectedStack one)
    {
        one.Chosen = 0;
        Settle(one);
    }

    /// <summary>
    /// Handles a press on the button of a rank: the first press shows only this rank, the second selects all its
    /// things, and the third undoes both.
    /// </summary>
    public void Press(int rank)
    {
        var those = OfferedOf(rank).ToList();
        if (Filter != rank)
        {
            Filter = rank;
            return;
        }
        if (those.Count > 0 && !Of(rank).IsAll)
        {
            foreach (var stack in those) AddAll(stack);
            return;
        }
        Filter = AllRanks;
        foreach (var stack in those) RemoveAll(stack);
    }

    /// <summary>Keeps one piece more of each thing, as long as at least one piece is still taken apart.</summary>
    public void KeepMore() =>
        Keep = Math.Min(Keep + 1, Math.Max(0, Ready.Select(stack => stack.Count).DefaultIfEmpty().Max() - 1));

    public void KeepLess() => Keep = Math.Max(0, Keep - 1);

    /// <summary>Returns the things of a rank that aren't kept for research.</summary>
    IEnumerable<SelectedStack> OfferedOf(int rank) =>
        offered.Where(stack => stack.Rank == rank && !IsKeptForResearch(stack));

    /// <summary>Number of pieces in a stack that the player doesn't want to keep.</summary>
    int Free(SelectedStack one) => Math.Max(0, one.Count - Keep);

    void Select(SelectedStack one, int count)
    {
        if (one.Chosen == 0) chosen.Insert(0, one);
        one.Chosen = count;
    }

    /// <summary>
    /// Cleans up after a change: removes a thing of which no piece is selected, and clears the selection if nothing
    /// would be taken apart.
    /// </summary>
    void Settle(SelectedStack one)
    {
        if (one.Chosen <= 0) chosen.Remove(one);
        if (chosen.Count == 0 || Ready.Count > 0) return;
        foreach (var left in chosen) left.Chosen = 0;
        chosen.Clear();
        Keep = 0;
    }
}
