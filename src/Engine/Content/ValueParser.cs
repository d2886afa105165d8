/*
 * Turns text into typed values through a table that maps each type to a reader delegate. The
 * constructor fills the table with the built-in readers, and RegisterReader adds a type or
 * replaces its reader. Both Read methods end in the same lookup, which falls back to the names of
 * an enum if the type has no reader.
 */
using System.Globalization;

namespace Fablemarch.Engine;

/// <summary>Reads typed values from text, always in the invariant culture.</summary>
public sealed class ValueParser
{
    readonly Dictionary<Type, Func<string, object>> readers = [];

    public ValueParser()
    {
        RegisterReader(text => text);
        RegisterReader(text =>
            text switch
            {
                "yes" or "true" => true,
                "no" or "false" => false,
                _ => throw new FormatException("it is neither yes nor no"),
            });
        RegisterReader(text => int.Parse(text, CultureInfo.InvariantCulture));
        RegisterReader(Number);
        // The pattern with var always matches and only names the array, so the default is never
        // returned; a wrong count has already thrown in Numbers.
        RegisterReader(text => Numbers(text, 2) is var n ? new Vector2(n[0], n[1]) : default);
        RegisterReader(text => Numbers(text, 3) is var n ? new Vector3(n[0], n[1], n[2]) : default);
        // Looks up the Vector3 reader at each call, so replacing that one changes rotations too.
        RegisterReader(text => Angles.ToRotation(Read<Vector3>(text)));
    }

    /// <summary>
    /// Registers the reader of a type. It throws a <see cref="FormatException"/> that says what is wrong.
    /// </summary>
    public void RegisterReader<T>(Func<string, T> read) where T : notnull => readers[typeof(T)] = text => read(text);

    public T Read<T>(string text) => (T)Read(typeof(T), text);

    public object Read(Type type, string text)
    {
        // An int? is read as an int, because the table is searched for the underlying type.
        type = Nullable.GetUnderlyingType(type) ?? type;
        if (readers.TryGetValue(type, out var read)) return read(text);
        if (!type.IsEnum) throw new FormatException($"nobody taught the templates to read a {type.Name}");
        // TryParse also accepts any number, such as 99, so IsDefined rejects values that the enum
        // doesn't have.
        return Enum.TryParse(type, text, ignoreCase: true, out object? value) && Enum.IsDefined(type, value) ? value
            : throw new FormatException($"it should be one of {string.Join(", ", Enum.GetNames(type))}");
    }

    /// <summary>
    /// This style allows no thousands separators, so 1,5 fails instead of being read as 15.
    /// </summary>
    static float Number(string text) => float.Parse(text, NumberStyles.Float, CultureInfo.InvariantCulture);

    static float[] Numbers(string text, int count)
    {
        // Repeated spaces count as one, and empty text gives no numbers, which fails the count
        // below.
        float[] numbers = [.. text.Split(' ', StringSplitOptions.RemoveEmptyEntries).Select(Number)];
        return numbers.Length == count
            ? numbers
            : throw new FormatException($"it should be {count} numbers with spaces between");
    }
}
