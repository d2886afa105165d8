using System.Globalization;

namespace Fablemarch.Battle;

/// <summary>
/// One parameter of a command. Parameters from a log are texts; reading one as a wrong type throws a
/// <see cref="FormatException"/>.
/// </summary>
public readonly struct CommandParameter
{
    internal enum Kind : byte { Text, Int, Float, Flag, Unit }

    readonly object? thing;
    readonly int bits;

    CommandParameter(Kind sort, int bits, object? thing = null)
    {
        Sort = sort;
        this.bits = bits;
        this.thing = thing;
    }

    internal Kind Sort { get; }

    public string Text => Sort switch
    {
        Kind.Int => Int.ToString(CultureInfo.InvariantCulture),
        Kind.Float => Float.ToString(CultureInfo.InvariantCulture),
        Kind.Flag => Flag.ToString(),
        _ => thing?.ToString() ?? "",
    };

    internal int Int => Sort switch
    {
        Kind.Int or Kind.Flag => bits,
        Kind.Text when int.TryParse(Text, NumberStyles.Integer, CultureInfo.InvariantCulture, out int number) => number,
        _ => (int)Float,
    };

    internal float Float => Sort switch
    {
        Kind.Float => BitConverter.Int32BitsToSingle(bits),
        Kind.Text => ParseNumber(Text),
        _ => bits,
    };

    internal bool Flag => Sort == Kind.Text && bool.TryParse(Text, out bool flag) ? flag : Int != 0;

    internal SceneObject Unit => (SceneObject)thing!;

    public static implicit operator CommandParameter(string text) => new(Kind.Text, 0, text);

    public static implicit operator CommandParameter(int number) => new(Kind.Int, number);

    public static implicit operator CommandParameter(float number) =>
        new(Kind.Float, BitConverter.SingleToInt32Bits(number));

    /// <summary>Converts a flag to a parameter that is written to the log as True or False.</summary>
    public static implicit operator CommandParameter(bool flag) => new(Kind.Flag, flag ? 1 : 0);

    /// <summary>
    /// Converts a unit to a parameter. Only for parameters of unit states, because commands contain the unit's ID
    /// instead.
    /// </summary>
    public static implicit operator CommandParameter(SceneObject unit) => new(Kind.Unit, 0, unit);

    /// <summary>Converts a flag to a parameter that is written to the log as 1 or 0.</summary>
    public static CommandParameter Bit(bool flag) => flag ? 1 : 0;

    public override string ToString() => Text;

    static float ParseNumber(string text)
    {
        float number = float.Parse(text, CultureInfo.InvariantCulture);
        return float.IsFinite(number) ? number : throw new FormatException($"'{text}' is no place, time or strength");
    }
}
