namespace Fablemarch.Game;

/// <summary>Splits numbers into digits, from right to left.</summary>
public static class Digits
{
    /// <summary>Number of digits without sign; 1 for the number 0.</summary>
    public static int Count(int number)
    {
        int count = 1;
        while ((number /= 10) != 0) count++;
        return count;
    }

    /// <summary>The digit at a place; place 0 are the ones.</summary>
    public static int At(int number, int place)
    {
        while (place-- > 0) number /= 10;
        return number % 10;
    }

    /// <summary>PERF: small numbers allocate nothing.</summary>
    public static string Text(int number) => number.ToString(Lang.Notation);

    /// <summary>Writes a value with at most two decimals, fewer for large values: 11,600, 42.5, 8.35.</summary>
    public static string Read(float value) => value.ToString(Math.Abs(value) switch { >= 100 => "#,##0", >= 10 => "0.#", _ => "0.##" }, Lang.Notation);

    /// <summary>Shows each digit on its own label, the ones first, and hides the other labels.</summary>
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
