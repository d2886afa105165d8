namespace Fablemarch.Lobby;

/// <summary>
/// Tab of an <see cref="InventoryPanel"/>: its title, and functions that return the number and the IDs of its items or
/// mods.
/// </summary>
/// <param name="Title">Key of the tab's name.</param>
/// <param name="Count">Returns how many different things of this tab the player owns.</param>
/// <param name="Things">Returns the IDs to show, in their order.</param>
public sealed record InventoryTab(string Title, Func<int> Count, Func<IEnumerable<int>> Things);
