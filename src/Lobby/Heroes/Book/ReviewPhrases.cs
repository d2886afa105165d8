namespace Fablemarch.Lobby;

/// <summary>Prepared phrases with which the player can begin a review.</summary>
sealed class ReviewPhrases(Label shown, ReviewMacroScript.Kind kind, ReviewMacroScript.MacroKind mood)
{
    readonly List<string> all = ReviewMacroScript.GET_DESC_LIST(kind, mood);
    int now;

    public string Now => all.ElementAtOrDefault(now) ?? "";

    /// <summary>Shows another phrase, the given number of steps away. Stops at the first and at the last one.</summary>
    public void Turn(int by)
    {
        now = Math.Clamp(now + by, 0, Math.Max(0, all.Count - 1));
        shown.Text = Now;
    }
}
