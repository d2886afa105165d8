/*
 * Turns table cells into numbers and texts, and words the messages about faulty ones. The number
 * parsers go through Parse, which hands the text to a reader from Cell and adds table, row and
 * column to a format fault. ThrowException, despite its name, only logs a warning and returns.
 */
namespace Fablemarch.Game;

public static partial class ScriptManager
{
    // Limits, types and lengths only document a column.
    public static int ParseInt(FieldInfo fi, string s, int min = int.MinValue, int max = int.MaxValue, Type? type = null) =>
        Parse(fi, s, Cell.ToInt, ERROR_TYPE.ERROR_PARSE_INT);

    /// <summary>
    /// Gives the number as it stands; whether the enum has such a member is not checked.
    /// </summary>
    [Named] public static int ParseEnumInt(FieldInfo fi, string s, Type type) => ParseInt(fi, s, type: type);

    public static float ParseFloat(FieldInfo fi, string s, float min = float.MinValue, float max = float.MaxValue) =>
        Parse(fi, s, Cell.ToFloat, ERROR_TYPE.ERROR_PARSE_FLOAT);

    [Named] public static double ParseDouble(FieldInfo fi, string s, double min = double.MinValue, double max = double.MaxValue) =>
        Parse(fi, s, Cell.ToDouble, ERROR_TYPE.ERROR_PARSE_FLOAT);

    public static string ParseString(FieldInfo fi, string s, int byteCount = int.MaxValue) => Cell.ToText(s);

    /// <summary>Names what a column refers to; a row may name what is not there.</summary>
    [Named] public static T CheckReferenceID<T>(FieldInfo fi, T o, int id, string reference) => o;

    public static string GetErrorMsg(FieldInfo? fi, ERROR_TYPE e, params string[] ps)
    {
        // One is added to raw, so 4 reads as "RAW: 5". Without a field the place is left out.
        string place = fi == null ? "" : $"{fi.classname} RAW: {fi.raw + 1} COLUMN: {fi.GetColumnAlphabet()}",
            error = e == ERROR_TYPE.ERROR_OTHER ? "" : $" ERROR: {e}";
        return place + error + string.Concat(ps.Select(text => $" {text}"));
    }

    /// <summary>Reports what is odd about a row; the row stays.</summary>
    public static void ThrowException(FieldInfo? fi, ERROR_TYPE e, params string[] ps) => Loop.Current.Log.Warn(GetErrorMsg(fi, e, ps));

    static T Parse<T>(FieldInfo fi, string s, Func<ReadOnlySpan<char>, T> read, ERROR_TYPE error)
    {
        try
        {
            return read(s);
        }
        catch (FormatException fault)
        {
            // The type stays FormatException, so handlers for it still match, and the first fault
            // is kept inside. Other exceptions pass through without the place.
            throw new FormatException(GetErrorMsg(fi, error, fault.Message), fault);
        }
    }
}
