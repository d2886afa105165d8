namespace Fablemarch.Game;

/// <summary>The order in which things of one division are shown.</summary>
static class Divisions
{
    /// <summary>Sorts the list itself: what is rarer first, then by name. Grades of one thing keep their order.</summary>
    public static List<int> Sort<T>(List<int> ids, Func<int, T?> find, Func<T, (UIDefine.RANK Rank, string Name)> by) where T : class
    {
        var sorted = ids.Select(id => (Id: id, Key: by(find(id)!))).OrderByDescending(one => one.Key.Rank)
            .ThenBy(one => one.Key.Name, InterfaceLanguage.Get(Loop.Current).Texts.Order).ToArray();
        for (int i = 0; i < sorted.Length; i++) ids[i] = sorted[i].Id;
        return ids;
    }
}
