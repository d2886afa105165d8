using System.Collections.Frozen;

namespace Fablemarch.Rules;

/// <summary>Checks that a name can't be confused with others, because some letters look like others.</summary>
public static class NameLetters
{
    /// <summary>Letters and digits, and those that they look like in the game's fonts.</summary>
    static readonly (string Letters, string Others)[] alike =
    [
        ("I10", "llO"),
        // Cyrillic and Greek: a name of theirs can look like a Latin one.
        ("\u0410\u0412\u0415\u041A\u041C\u041D\u041E\u0420\u0421\u0422\u0423\u0425", "ABEKMHOPCTYX"),
        ("\u0430\u0435\u043E\u0440\u0441\u0443\u0445", "aeopcyx"),
        ("\u0391\u0392\u0395\u0396\u0397\u0399\u039A\u039C\u039D\u039F\u03A1\u03A4\u03A5\u03A7", "ABEZHlKMNOPTYX"),
        ("\u03BD\u03BF", "vo"),
        // Katakana, and Kanji or Hiragana.
        ("ロエカタニハトーヘベペ", "口工力夕二八卜一へべぺ"),
    ];

    static readonly FrozenDictionary<char, char> others = alike
        .SelectMany(pair => pair.Letters.Zip(pair.Others, KeyValuePair.Create)).ToFrozenDictionary();

    /// <summary>Alphabets with letters that look alike.</summary>
    enum Alphabet { Latin, Greek, Cyrillic }

    /// <summary>
    /// Whether a name has letters of only one alphabet, and none of double width. Letters of other scripts may stand
    /// beside them.
    /// </summary>
    public static bool AreUnmistakable(string name) =>
        !name.Any(IsWide) && name.Select(AlphabetOf).OfType<Alphabet>().Distinct().Count() <= 1;

    /// <summary>
    /// Whether two names are equal or look alike, as "Sly" does with a capital i in place of the l. Capital letters
    /// don't count.
    /// </summary>
    public static bool AreAlike(string one, string other) =>
        one.Equals(other, StringComparison.OrdinalIgnoreCase) || ShapeOf(one) == ShapeOf(other);

    /// <summary>Returns a text that is the same for all names that look alike.</summary>
    public static string ShapeOf(string name) =>
        string.Concat(name.Select(letter => others.GetValueOrDefault(letter, letter))).ToUpperInvariant()
            .Replace("RN", "M", StringComparison.Ordinal).Replace("VV", "W", StringComparison.Ordinal);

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
