using System.Text;

namespace Fablemarch.Game;

/// <summary>
/// Sorts texts alphabetically by the rules of a language, with the same result on every machine. Accents and capital
/// letters only count if two words are equal without them. Japanese: numbers, Latin letters, kana, then kanji by their
/// usual readings. Chinese: by pronunciation. Korean: Hangul before Latin letters. Spanish: ñ after n.
/// </summary>
public sealed class LanguageComparer : IComparer<string>
{
    // Letters with accents, and below each the plain letter.
    const string Accented = "áàâäãåéèêëíìîïóòôöõúùûüçñýÿ", Plain = "aaaaaaeeeeiiiiooooouuuucnyy";

    // Small and voiced kana, and below each the plain one.
    const string Voiced = "ぁぃぅぇぉがぎぐげござじずぜぞだぢっづでどばぱびぴぶぷべぺぼぽゃゅょゎゔゕゖ", Unvoiced = "あいうえおかきくけこさしすせそたちつつてとははひひふふへへほほやゆよわうかけ";

    const int FirstLatinKey = 1 << 24; // Sort keys of Latin letters begin here, after digits and punctuation.
    // Sort keys of kana and Hangul begin here. Korean sorts Hangul before Latin letters instead.
    const int FirstKanaKey = 2 << 24;
    const int FirstKanjiKey = 3 << 24; // Sort keys of Chinese characters and all other signs begin here.

    readonly Encoding? signs;
    readonly bool spanish, hangulFirst;

    /// <param name="language">ja, ko, zh, es or en.</param>
    public LanguageComparer(string language)
    {
        // The old national character sets are already in the right order: JIS and GB sort common characters by their
        // reading.
        string? set = language switch { "ja" => "shift_jis", "zh" => "gb2312", _ => null };
        signs = set == null
            ? null
            : CodePagesEncodingProvider.Instance.GetEncoding(set, new EncoderReplacementFallback("\uFFFF"),
                DecoderFallback.ReplacementFallback);
        (spanish, hangulFirst) = (language == "es", language == "ko");
    }

    public int Compare(string? x, string? y)
    {
        if (x == null || y == null) return (x != null).CompareTo(y != null);
        int[] a = ComputeSortKeys(x), b = ComputeSortKeys(y);
        for (int i = 0; i < a.Length && i < b.Length; i++)
            if (a[i] != b[i]) return a[i].CompareTo(b[i]);
        return a.Length != b.Length ? a.Length.CompareTo(b.Length) : string.CompareOrdinal(Swapped(x), Swapped(y));
    }

    /// <summary>
    /// Swaps small and capital letters, because an ordinary comparison by character codes would sort capital letters
    /// first.
    /// </summary>
    static string Swapped(string text) =>
        string.Concat(
            text.Select(letter =>
                char.IsUpper(letter) ? char.ToLowerInvariant(letter) : char.ToUpperInvariant(letter)));

    int[] ComputeSortKeys(string text)
    {
        var keys = new List<int>(text.Length);
        foreach (var rune in text.EnumerateRunes())
        {
            // Full-width letters and digits are sorted as the normal ones.
            int sign = rune.Value is >= 0xFF01 and <= 0xFF5E ? rune.Value - 0xFEE0 : rune.Value;
            // The sign lengthens the vowel before it.
            if (sign == 'ー' && keys.Count > 0 && keys[^1] > FirstKanaKey)
                keys.Add(FirstKanaKey + VowelOf((char)(keys[^1] - FirstKanaKey)));
            else keys.Add(Key(sign));
        }
        return [.. keys];
    }

    int Key(int sign)
    {
        if (sign < 0x250)
        {
            char letter = char.ToLowerInvariant((char)sign);
            if (letter == 'ñ' && spanish) return FirstLatinKey + 'n' * 2 + 1;
            letter = ReplaceVariant(letter, Accented, Plain);
            if (char.IsLetter(letter)) return FirstLatinKey + letter * 2;
            return char.IsDigit(letter) ? 0x1000 + letter : letter;
        }
        if (sign is >= 0x30A1 and <= 0x30F6) sign -= 0x60; // Katakana are sorted as hiragana.
        if (sign is >= 0x3041 and <= 0x3096) return FirstKanaKey + ReplaceVariant((char)sign, Voiced, Unvoiced);
        if (sign is >= 0xAC00 and < 0xD7B0) return (hangulFirst ? FirstLatinKey - 0x10000 : FirstKanaKey) + sign;
        return FirstKanjiKey + National(sign);
    }

    static char ReplaceVariant(char sign, string others, string plain) =>
        others.IndexOf(sign) is >= 0 and var at ? plain[at] : sign;

    /// <summary>Returns the vowel with which a syllable ends.</summary>
    static char VowelOf(char kana)
    {
        if ("かさたなはまやらわ".Contains(kana)) return 'あ';
        if ("きしちにひみり".Contains(kana)) return 'い';
        if ("くすつぬふむゆる".Contains(kana)) return 'う';
        if ("けせてねへめれ".Contains(kana)) return 'え';
        return "こそとのほもよろを".Contains(kana) ? 'お' : kana;
    }

    /// <summary>
    /// Position of a character in the language's national character set, used as sort key. Missing characters come
    /// last.
    /// </summary>
    int National(int sign)
    {
        if (signs == null || sign > 0xFFFF) return sign + (signs == null ? 0 : 0x10000);
        Span<byte> bytes = stackalloc byte[8];
        Span<char> one = [(char)sign];
        return signs.GetBytes(one, bytes) == 2 ? bytes[0] << 8 | bytes[1] : sign + 0x10000;
    }
}
