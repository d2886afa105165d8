/*
 * Splits the terms of the current language at blank lines and gives each child label one trimmed
 * paragraph; labels beyond the last paragraph are emptied.
 */
namespace Fablemarch.Lobby;

/// <summary>The promises in full, a paragraph for each label below.</summary>
public sealed class TermsSample : Component
{
    protected override void OnFirstFrame()
    {
        string language = Words.Of(Loop).Texts.Language;
        // The file is named after the enum value, so the language string is first matched back to
        // it.
        var file = Enum.GetValues<Lang.Language>().First(one => Texts.LanguageOf(one) == language);
        string[] paragraphs = Loop.Assets.Text($"raw/desc_tos_{file}.txt")!.Split("\n\n");
        for (int i = 0; i < Object.Children.Count; i++) Object.Children[i].Get<Label>()!.Text = i < paragraphs.Length ? paragraphs[i].Trim() : "";
    }
}
