using System.Text.RegularExpressions;

namespace Fablemarch.Lobby.Tests;

/// <summary>
/// Rates the controls of the game for random players. Controls that no player has pressed yet, and those that lead to
/// them, are rated higher, so that players also reach screens that are many steps away.
/// </summary>
sealed partial class PressMemory
{
    /// <summary>Part of a value that remains with each further step, and after a press that led to nothing.</summary>
    const float PerStep = 0.9f, PerDisappointment = 0.5f;

    /// <summary>
    /// 1 for a control that no player has pressed. A control that leads to one has less, by the number of steps.
    /// </summary>
    readonly Dictionary<string, float> values = [];

    HashSet<string> before = [];
    string? pressed;

    /// <summary>Chooses a control of the highest value, and learns from what the last press has led to.</summary>
    /// <param name="visible">All controls that can be pressed.</param>
    /// <param name="read">Those among which the player chooses.</param>
    public Control? Choose(List<Control> visible, List<Control> read, Random dice)
    {
        var now = visible.Select(KeyOf).ToHashSet();
        if (pressed != null)
            values[pressed] = MathF.Max(ValueOf(pressed) * PerDisappointment,
                now.Except(before).Select(ValueOf).DefaultIfEmpty().Max() * PerStep);
        (before, pressed) = (now, null);
        if (read.Count == 0) return null;
        float best = read.Max(control => ValueOf(KeyOf(control)));
        var equal = read.FindAll(control => ValueOf(KeyOf(control)) == best);
        var chosen = equal[dice.Next(equal.Count)];
        pressed = KeyOf(chosen);
        return chosen;
    }

    float ValueOf(string control) => values.GetValueOrDefault(control, 1);

    /// <summary>The path without what distinguishes rows of a list.</summary>
    static string KeyOf(Control control) => Row().Replace($"{control}", "*");

    [GeneratedRegex(@"(?<=/Content/)[^/]+|\d+")]
    private static partial Regex Row();
}
