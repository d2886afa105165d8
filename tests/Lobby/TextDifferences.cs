namespace Fablemarch.Lobby.Tests;

/// <summary>Finds all differences between two long descriptions of an object. Commas separate their values.</summary>
static class TextDifferences
{
    /// <summary>
    /// Describes the differences by the first value and the second one, such as "Rank 3 | 4, Tech 5 | 6". Each object
    /// of a list gets a line of its own.
    /// </summary>
    public static IEnumerable<string> Find(string one, string other)
    {
        if (one == other) return [];
        string[] first = one.ReplaceLineEndings(" ").Split(','), second = other.ReplaceLineEndings(" ").Split(',');
        int begin = CountSame(first, second), end = CountSame(first[begin..].Reverse(), second[begin..].Reverse());
        if (first.Length != second.Length)
            return [$"{OwnerOf(first, begin)}{Describe(OnlyIn(first[begin..^end], second[begin..^end]), OnlyIn(second[begin..^end], first[begin..^end]))}"];
        return
        [
            .. from i in Enumerable.Range(begin, first.Length - end - begin)
               where first[i] != second[i]
               group Describe(first[i], second[i]) by OwnerOf(first, i) into changes
               select $"{changes.Key}{string.Join(", ", changes)}",
        ];
    }

    /// <summary>Leaves out the name of the second value if it is the same.</summary>
    static string Describe(string one, string other)
    {
        (one, other) = (one.Trim(), other.Trim());
        string name = one[..(one.IndexOf(' ', StringComparison.Ordinal) + 1)];
        return $"{one} | {(other.StartsWith(name, StringComparison.Ordinal) ? other[name.Length..] : other)}";
    }

    /// <summary>The values that are in one list but not, or less often, in another one.</summary>
    static string OnlyIn(string[] values, string[] others)
    {
        var left = others.ToList();
        return string.Join(',', values.Where(value => !left.Remove(value)));
    }

    static int CountSame(IEnumerable<string> first, IEnumerable<string> second) =>
        first.Zip(second).TakeWhile(pair => pair.First == pair.Second).Count();

    /// <summary>
    /// The first value of the object in a list to which a value belongs, such as the ID of a hero. Empty for other
    /// values.
    /// </summary>
    static string OwnerOf(string[] values, int index)
    {
        if (!values[0].StartsWith('[')) return "";
        int first = Array.FindLastIndex(values, Math.Min(index, values.Length - 1),
            value => value.TrimStart(' ', '[') is ['(' or '{', ..]);
        return first < 0 || first == index ? "" : $"{values[first].TrimStart(' ', '[', '(', '{')}: ";
    }
}
