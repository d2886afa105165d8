using System.Globalization;
using System.Text;

namespace Fablemarch.Rules;

/// <summary>
/// A set of characters, written as ranges of code points: one line for each, such as "20-7E" or "2605".
/// </summary>
public sealed class SignRanges
{
    readonly (int First, int Last)[] ranges;

    public SignRanges(string text) => ranges =
    [
        .. from line in text.Split('\n', StringSplitOptions.RemoveEmptyEntries)
           let ends = line.Split('-')
           select (Parse(ends[0]), Parse(ends[^1])),
    ];

    /// <summary>Writes all code points that fulfil a condition.</summary>
    public static string Write(Func<int, bool> contains)
    {
        const int LastSign = 0x3FFFF; // Later planes have no letters.
        var text = new StringBuilder();
        for (int sign = 0; sign <= LastSign; sign++)
        {
            if (!contains(sign)) continue;
            int first = sign;
            while (sign < LastSign && contains(sign + 1)) sign++;
            text.Append(CultureInfo.InvariantCulture, $"{first:X}")
                .Append(first == sign ? "" : string.Create(CultureInfo.InvariantCulture, $"-{sign:X}")).Append('\n');
        }
        return text.ToString();
    }

    public bool Contains(int sign)
    {
        int low = 0, high = ranges.Length - 1;
        while (low <= high)
        {
            int middle = (low + high) / 2;
            if (sign < ranges[middle].First) high = middle - 1;
            else if (sign > ranges[middle].Last) low = middle + 1;
            else return true;
        }
        return false;
    }

    static int Parse(string number) => int.Parse(number, NumberStyles.HexNumber, CultureInfo.InvariantCulture);
}
