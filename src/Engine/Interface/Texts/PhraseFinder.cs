namespace Fablemarch.Engine;

/// <summary>
/// Finds the boundaries between phrases in Japanese and Chinese texts, where lines should end. The model for a language
/// is loaded with its first text.
/// </summary>
sealed class PhraseFinder
{
    PhraseModel? japanese, chinese;

    /// <summary>Whether a line may end before the character with the given index, without splitting a word.</summary>
    public static bool CanBreakAt(ReadOnlySpan<char> text, int place, PhraseModel model)
    {
        char before = text[place - 1], after = text[place];
        if (!LineBreaks.CanBreakBetween(before, after)) return false;
        bool isInside = LineBreaks.IsWide(before) && LineBreaks.IsWide(after) && char.IsLetter(before)
            && char.IsLetter(after);
        return !isInside || (!IsWithinDoubledWord(text, place) && model.BeginsAt(text, place));
    }

    /// <summary>Whether a place is in the middle of a Japanese word that repeats itself, such as ほかほか.</summary>
    static bool IsWithinDoubledWord(ReadOnlySpan<char> text, int place)
    {
        if (place < 2 || place + 2 > text.Length || !LineBreaks.IsKana(text[place])) return false;
        return text.Slice(place - 2, 2).SequenceEqual(text.Slice(place, 2));
    }

    /// <summary>Returns the model for the language of a text. A text with kana is Japanese.</summary>
    public PhraseModel ModelFor(ReadOnlySpan<char> text)
    {
        foreach (char sign in text)
            if (LineBreaks.IsKana(sign)) return japanese ??= new("ja.json");
        return chinese ??= new("zh.json");
    }
}
