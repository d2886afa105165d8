namespace Fablemarch.Lobby;

/// <summary>Shortens texts that are too long for their labels.</summary>
static class TextEllipsis
{
    const string More = "...";

    /// <summary>Shows a text, with "…" at its end if it is too long.</summary>
    /// <returns>Whether the whole text fits.</returns>
    public static bool Fit(this Label label, string text)
    {
        label.Text = text;
        if (Fits(label)) return true;
        int least = 0, most = text.Length - 1;
        while (least < most)
        {
            int middle = (least + most + 1) / 2;
            label.Text = Cut(text, middle);
            if (Fits(label)) least = middle;
            else most = middle - 1;
        }
        label.Text = Cut(text, least);
        return false;
    }

    static bool Fits(Label label) => label.Measure(label.Rect.Size.X).Y <= label.Rect.Size.Y;

    /// <summary>Cuts a text off and adds dots. Never cuts a character in half that consists of two chars.</summary>
    static string Cut(string text, int length) =>
        text[..(length > 0 && char.IsHighSurrogate(text[length - 1]) ? length - 1 : length)] + More;
}
