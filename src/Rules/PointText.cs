using System.Globalization;

namespace Fablemarch.Rules;

/// <summary>Evaluates the points of a battle, which are sent as a formula of numbers, +, *, / and brackets.</summary>
public static class PointText
{
    const int MostLetters = 200; // Longest formula that is accepted, in characters.
    const int MostNestedBrackets = 8; // Deepest nesting of brackets that is accepted.

    /// <summary>Computes the result of a formula.</summary>
    /// <exception cref="FormatException">The text is no such formula, is too long, or its result is negative or too
    /// large.</exception>
    public static int Evaluate(string text)
    {
        if (text.Length > MostLetters) throw new FormatException("the formula is too long");
        int at = 0;
        double points = Sum(text, ref at, 0);
        return at == text.Length && points is >= 0 and < int.MaxValue
            ? (int)points
            : throw new FormatException($"'{text}' is not worth a number of points");
    }

    static double Sum(string text, ref int at, int depth)
    {
        double sum = Product(text, ref at, depth);
        while (TryRead(text, ref at, '+')) sum += Product(text, ref at, depth);
        return sum;
    }

    static double Product(string text, ref int at, int depth)
    {
        double product = Value(text, ref at, depth);
        while (true)
        {
            if (TryRead(text, ref at, '*')) product *= Value(text, ref at, depth);
            else if (TryRead(text, ref at, '/')) product /= Value(text, ref at, depth);
            else return product;
        }
    }

    static double Value(string text, ref int at, int depth)
    {
        if (TryRead(text, ref at, '('))
        {
            double inner = depth < MostNestedBrackets
                ? Sum(text, ref at, depth + 1)
                : throw new FormatException("the formula is too deep");
            return TryRead(text, ref at, ')') ? inner : throw new FormatException($"'{text}' lacks a bracket");
        }
        int from = at;
        while (at < text.Length
            && (char.IsAsciiDigit(text[at])
                || text[at] == '.'
                || at > from && (text[at] is 'E' or 'e' || text[at] is '+' or '-' && text[at - 1] is 'E' or 'e')))
            at++;
        return double.TryParse(text.AsSpan(from, at - from),
            NumberStyles.AllowDecimalPoint | NumberStyles.AllowExponent, CultureInfo.InvariantCulture,
            out double number)
            ? number : throw new FormatException($"'{text}' has no number at {from}");
    }

    static bool TryRead(string text, ref int at, char sign)
    {
        if (at >= text.Length || text[at] != sign) return false;
        at++;
        return true;
    }
}
