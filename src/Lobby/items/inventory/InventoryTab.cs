namespace Fablemarch.Lobby;

/// <summary>What lies behind one tab of a cupboard.</summary>
/// <param name="Title">The key of its name.</param>
/// <param name="Count">How many different things it holds that the player owns.</param>
/// <param name="Things">The things to show, in their order.</param>
public sealed record InventoryTab(string Title, Func<int> Count, Func<IEnumerable<int>> Things);
