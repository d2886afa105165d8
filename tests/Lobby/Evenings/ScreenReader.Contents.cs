using System.Globalization;

namespace Fablemarch.Lobby.Tests;

// Lists everything that a player sees.
sealed partial class ScreenReader
{
    /// <summary>Steps of a bar's length that are told apart.</summary>
    const int BarSteps = 20;

    /// <summary>White, and the colours of most texts on dark and on light panels. They aren't mentioned.</summary>
    static readonly string[] usual = ["fff", "ffe", "321"];

    /// <summary>Names of objects that move or change by themselves.</summary>
    static readonly HashSet<string> restless = ["Caret"];

    /// <summary>
    /// Describes each visible text and picture and each state of a control by the path of its object. Objects with the
    /// same path are numbered. Positions and transparency are left out, except that an object has to be in sight.
    /// </summary>
    public List<string> Describe()
    {
        Ui.LayOutNow();
        Collect(drawn);
        var all = new List<string>();
        var paths = new Dictionary<string, int>();
        foreach (var one in drawn)
        {
            if (!IsSeen(one) || IsClipped(one) || IsRestless(one.Object) || Describe(one) is not { Length: > 0 } value)
                continue;
            string path = Control.PathOf(one.Object);
            int number = paths[path] = paths.GetValueOrDefault(path) + 1;
            all.Add($"{path}{(number > 1 ? $"[{number}]" : "")}: {value}");
        }
        return all;
    }

    static string Describe(Visual one)
    {
        string value = one switch
        {
            Label { DisplayedText: not "" } label => $"\"{label.DisplayedText.ReplaceLineEndings(" ")}\"",
            Image { Sprite: { } sprite } image => sprite.Name + (image.Grey ? " grey" : "")
                + (image.Amount < 1
                    ? string.Create(CultureInfo.InvariantCulture,
                        $" {MathF.Round(image.Amount * BarSteps) / BarSteps:0.00}")
                    : ""),
            _ => "",
        };
        if (one.Object.Get<Portrait>() is { } portrait) value = portrait.Figure;
        if (value == "") return "";
        string color = $"{one.Color.R >> 4:x}{one.Color.G >> 4:x}{one.Color.B >> 4:x}";
        if (!usual.Contains(color)) value += $" #{color}";
        if (one.Object.Get<Button>() is { Usable: false }) value += " (off)";
        if (one.Object.Get<Toggle>() is { On: true }) value += " (on)";
        return value;
    }

    static bool IsRestless(SceneObject at) =>
        at.Parent.OrNull() is { } parent && (restless.Contains(at.Name) || IsRestless(parent));

    /// <summary>Whether a list or another mask hides the centre of an object.</summary>
    static bool IsClipped(Visual one)
    {
        var center = one.Rect.ScreenBox().Center;
        for (var at = one.Object.Parent; at != null; at = at.Parent)
            if (at.Get<Mask>() != null && !at.Get<Rect>()!.ScreenBox().Contains(center)) return true;
        return false;
    }
}
