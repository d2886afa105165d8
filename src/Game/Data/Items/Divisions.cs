namespace Fablemarch.Game;

/// <summary>Sorts equipment for lists that show one division, which is a category of items or mods.</summary>
static class Divisions
{
    /// <summary>
    /// Sorts the given list by rank, highest first, then by name. Grades of the same item keep their order.
    /// </summary>
    public static List<int> Sort<T>(List<int> ids, Func<int, T?> find, Func<T, (UIDefine.RANK Rank, string Name)> by)
        where T : class
    {
        var alphabet = InterfaceLanguage.Get(Loop.Current).Texts.Order;
        var keys = ids.Select(id => (Id: id, Key: by(find(id)!)));
        var sorted = keys.OrderByDescending(one => one.Key.Rank).ThenBy(one => one.Key.Name, alphabet).ToArray();
        for (int i = 0; i < sorted.Length; i++) ids[i] = sorted[i].Id;
        return ids;
    }
}
