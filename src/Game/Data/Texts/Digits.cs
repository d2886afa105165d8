namespace Fablemarch.Game;

/// <summary>Formats numbers, and splits them into digits from right to left.</summary>
public static class Digits
{
    /// <summary>Number of digits without sign; 1 for the number 0.</summary>
    public static int Count(int number)
    {
        int count = 1;
        while ((number /= 10) != 0) count++;
        return count;
    }

    /// <summary>Digit of a number at a position, counted from the right: position 0 is the last digit.</summary>
    public static int At(int number, int place)
    {
        while (place-- > 0) number /= 10;
        return number % 10;
    }

    /// <summary>Formats a number in the player's language. PERF: small numbers allocate nothing.</summary>
    public static string Text(int number) => number.ToString(Lang.Notation);

    /// <summary>
    /// Formats a value with at most two decimals, and with fewer for large values: 11,600, 42.5, 8.35.
    /// </summary>
    public static string Read(float value) =>
        value.ToString(Math.Abs(value) switch { >= 100 => "#,##0", >= 10 => "0.#", _ => "0.##" }, Lang.Notation);

    /// <summary>
    /// Shows each digit of a number on a label of its own, the last digit on the first label. Unneeded labels are
    /// hidden.
    /// </summary>
    public static void Show(Label[] labels, int number)
    {
        int count = Count(number);
        for (int i = 0; i < labels.Length; i++)
        {
            labels[i].Object.Active = i < count;
            if (i < count) labels[i].Text = Text(At(number, i));
        }
    }
}
