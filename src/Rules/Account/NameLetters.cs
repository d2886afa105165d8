namespace Fablemarch.Rules;

/// <summary>Checks that the letters of a name can't be confused with similar letters of other alphabets.</summary>
public static class NameLetters
{
    /// <summary>Alphabets with letters that look alike.</summary>
    enum Alphabet { Latin, Greek, Cyrillic }

    /// <summary>
    /// Whether a name has letters of only one alphabet, and none of double width. Letters of other scripts may stand
    /// beside them.
    /// </summary>
    public static bool AreUnmistakable(string name) =>
        !name.Any(IsWide) && name.Select(AlphabetOf).OfType<Alphabet>().Distinct().Count() <= 1;

    static bool IsWide(char sign) => sign is >= '！' and <= '～' && char.IsLetterOrDigit(sign);

    static Alphabet? AlphabetOf(char sign)
    {
        if (!char.IsLetter(sign)) return null;
        return sign switch
        {
            < '\u0250' or (>= '\u1E00' and <= '\u1EFF') => Alphabet.Latin,
            (>= '\u0370' and <= '\u03FF') or (>= '\u1F00' and <= '\u1FFF') => Alphabet.Greek,
            >= '\u0400' and <= '\u052F' => Alphabet.Cyrillic,
            _ => null,
        };
    }
}
