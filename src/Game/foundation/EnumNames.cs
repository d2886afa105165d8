namespace Fablemarch.Game;

public static class EnumNames
{
    /// <summary>
    /// Returns the same as <c>ToString </c>. PERF: <c>ToString </c> allocates, because it boxes the value and the runtime's list of names does not
    /// survive a garbage collection.
    /// </summary>
    public static string Name<T>(this T value) where T : struct, Enum => Of<T>.Names.TryGetValue(value, out string? name) ? name : value.ToString();

    static class Of<T> where T : struct, Enum
    {
        public static IReadOnlyDictionary<T, string> Names { get; } = Enum.GetValues<T>().Distinct().ToDictionary(value => value, value => value.ToString());
    }
}
