using System.Globalization;

namespace Fablemarch.Game;

/// <summary>Numbers that the server writes as texts. What is missing or no number is 0.</summary>
public static class ServerNumbers
{
    /// <summary>A time in Unix seconds.</summary>
    public static long Seconds(string? text) => long.TryParse(text, CultureInfo.InvariantCulture, out long seconds) ? seconds : 0;

    /// <summary>Exactly so many, from a list with commas.</summary>
    public static int[] Numbers(string? text, int count)
    {
        string[] parts = (text ?? "").Split(',');
        int[] numbers = new int[count];
        for (int i = 0; i < Math.Min(count, parts.Length); i++) _ = int.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]);
        return numbers;
    }
}
