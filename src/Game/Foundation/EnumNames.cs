namespace Fablemarch.Game;

public static class EnumNames
{
    /// <summary>
    /// Name of an enumeration member. PERF: unlike <c>ToString</c>, it allocates nothing, because the names are cached.
    /// </summary>
    public static string Name<T>(this T value)
        where T : struct, Enum => Of<T>.Names.TryGetValue(value, out string? name) ? name : value.ToString();

    static class Of<T> where T : struct, Enum
    {
        public static IReadOnlyDictionary<T, string> Names { get; } = Enum.GetValues<T>().Distinct()
            .ToDictionary(value => value, value => value.ToString());
    }
}
