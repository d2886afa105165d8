using System.Globalization;

namespace Fablemarch.Game;

/// <summary>Parses numbers that the server writes as text. A missing or invalid number is 0.</summary>
public static class ServerNumbers
{
    /// <summary>Parses a time in Unix seconds.</summary>
    public static long Seconds(string? text) =>
        long.TryParse(text, CultureInfo.InvariantCulture, out long seconds) ? seconds : 0;

    /// <summary>
    /// Parses a comma-separated list into an array of the given length. Missing or invalid numbers become 0, and
    /// further ones are ignored.
    /// </summary>
    public static int[] Numbers(string? text, int count)
    {
        string[] parts = (text ?? "").Split(',');
        int[] numbers = new int[count];
        for (int i = 0; i < Math.Min(count, parts.Length); i++)
            _ = int.TryParse(parts[i], CultureInfo.InvariantCulture, out numbers[i]);
        return numbers;
    }
}
