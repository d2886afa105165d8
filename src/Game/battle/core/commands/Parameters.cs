using System.Globalization;

namespace Fablemarch.Game;

/// <summary>Reads the parameters of a command, which come as they were sent or, from a log, as texts. What does not fit is a <see cref="FormatException"/>.</summary>
public static class Parameters
{
    public static string Text(this object[] parameters, int index) => Convert.ToString(At(parameters, index), CultureInfo.InvariantCulture) ?? "";

    public static int Int(this object[] parameters, int index) => At(parameters, index) switch
    {
        int number => number,
        string text when int.TryParse(text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) => number,
        _ => (int)parameters.Float(index),
    };

    public static float Float(this object[] parameters, int index) => At(parameters, index) switch
    {
        float number => number,
        string text => float.Parse(text, CultureInfo.InvariantCulture) is var number && float.IsFinite(number) ? number : throw new FormatException($"'{text}' is no place, time or strength"),
        var other => Convert.ToSingle(other, CultureInfo.InvariantCulture),
    };

    /// <summary>Written as True or as 1.</summary>
    public static bool Flag(this object[] parameters, int index) => At(parameters, index) switch
    {
        bool flag => flag,
        string text when bool.TryParse(text, out bool flag) => flag,
        _ => parameters.Int(index) != 0,
    };

    /// <summary>Three numbers from here on.</summary>
    public static Vector3 Point(this object[] parameters, int index) => new(parameters.Float(index), parameters.Float(index + 1), parameters.Float(index + 2));

    /// <summary>A record from elsewhere may lack some.</summary>
    static object At(object[] parameters, int index) => index < parameters.Length ? parameters[index] : throw new FormatException($"parameter {index} of {parameters.Length} is missing");
}
