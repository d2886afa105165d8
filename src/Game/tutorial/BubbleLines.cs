namespace Fablemarch.Game;

/// <summary>Breaks what somebody says into the short lines of a speech bubble.</summary>
static class BubbleLines
{
    const float Widest = 120, WidestCut = 105;

    /// <param name="isAbbreviation">At most two lines; the rest becomes "...".</param>
    /// <param name="width">Of a line of letters.</param>
    public static string Break(string speech, bool isAbbreviation, Func<string, float> width)
    {
        var lines = new List<string>();
        int start = 0;
        for (int i = 1; i <= speech.Length; i++)
        {
            float wide = width(speech[start..i]);
            if (isAbbreviation && lines.Count > 0 && wide > WidestCut)
            {
                lines.Add(speech[start..(i - 1)] + "...");
                return string.Join('\n', lines);
            }
            if (wide <= Widest || i - start < 2) continue;
            int space = speech.LastIndexOf(' ', i - 1, i - start); // A word stays whole where the language has words.
            int end = space > start ? space : i - 1;
            lines.Add(speech[start..end]);
            i = start = space > start ? space + 1 : end;
        }
        if (start < speech.Length) lines.Add(speech[start..]);
        return string.Join('\n', lines);
    }
}
