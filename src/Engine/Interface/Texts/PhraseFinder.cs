namespace Fablemarch.Engine;

/// <summary>Says where phrases of Japanese and Chinese texts meet. It reads what it needs for a language with the first text.</summary>
public sealed class PhraseFinder
{
    PhraseModel? japanese, chinese;

    /// <summary>Whether a line may end before a character without tearing a word.</summary>
    public bool IsBetween(ReadOnlySpan<char> text, int place) => IsBetween(text, place, ModelFor(text));

    internal static bool IsBetween(ReadOnlySpan<char> text, int place, PhraseModel model)
    {
        char before = text[place - 1], after = text[place];
        if (!LineBreaks.Between(before, after)) return false;
        bool isInside = LineBreaks.IsWide(before) && LineBreaks.IsWide(after) && char.IsLetter(before) && char.IsLetter(after);
        return !isInside || model.BeginsAt(text, place);
    }

    /// <summary>The model for a text. Only Japanese texts have kana.</summary>
    internal PhraseModel ModelFor(ReadOnlySpan<char> text)
    {
        foreach (char sign in text)
            if (LineBreaks.IsKana(sign)) return japanese ??= new("ja.json");
        return chinese ??= new("zh.json");
    }
}
