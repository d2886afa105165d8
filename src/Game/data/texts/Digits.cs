namespace Fablemarch.Game;

/// <summary>Takes numbers apart into digits, from the right.</summary>
public static class Digits
{
    /// <summary>How many digits a number has, whatever its sign; 1 for 0.</summary>
    public static int Count(int number)
    {
        int count = 1;
        while ((number /= 10) != 0) count++;
        return count;
    }

    /// <summary>The digit at a place; 0 are the ones.</summary>
    public static int At(int number, int place)
    {
        while (place-- > 0) number /= 10;
        return number % 10;
    }

    /// <summary>Small numbers make no garbage.</summary>
    public static string Text(int number) => number.ToString(Lang.Notation);

    /// <summary>A value as it is read everywhere: 11,600, 42.5, 8.35. Nobody compares more than three digits.</summary>
    public static string Read(float value) => value.ToString(Math.Abs(value) switch { >= 100 => "#,##0", >= 10 => "0.#", _ => "0.##" }, Lang.Notation);

    /// <summary>Shows each digit on a label of its own, the ones first, and hides those that are left over.</summary>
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
