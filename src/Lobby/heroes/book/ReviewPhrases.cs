namespace Fablemarch.Lobby;

/// <summary>Ready words to begin a note with: one leafs through them and takes what fits.</summary>
sealed class ReviewPhrases(Label shown, ReviewMacroScript.Kind kind, ReviewMacroScript.MacroKind mood)
{
    readonly List<string> all = ReviewMacroScript.GET_DESC_LIST(kind, mood);
    int now;

    public string Now => all.ElementAtOrDefault(now) ?? "";

    /// <summary>At either end it stays.</summary>
    public void Turn(int by)
    {
        now = Math.Clamp(now + by, 0, Math.Max(0, all.Count - 1));
        shown.Text = Now;
    }
}
