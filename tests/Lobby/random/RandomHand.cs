using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>Chooses the steps of a random player. Most are sensible, and the player prefers controls that he has rarely pressed.</summary>
/// <param name="isImpatient">Whether each click is a double or triple one.</param>
sealed class RandomHand(int seed, Vector2 screen, bool isImpatient)
{
    /// <summary>How much more often than all other places together the player visits his favourite one. There he finds what takes many steps.</summary>
    const float Preference = 0.5f;

    readonly Random dice = new(seed);
    readonly Dictionary<string, int> pressed = [];
    float delay;

    /// <param name="controls">All usable controls.</param>
    /// <param name="read">Those that the player has had time to read.</param>
    public PlayerStep Next(List<Control> controls, List<Control> read)
    {
        if (dice.Next(8) == 0) delay = dice.Next(3) switch { 0 => 0, 1 => 0.3f, _ => Round(dice.NextSingle() * 2) };
        float pause = dice.Next(10) switch { < 3 => 0.1f, < 8 => 0.6f, _ => 3 };
        switch (dice.Next(100))
        {
            case < 4: return new(PlayerAct.Escape, "", pause, delay);
            case < 6: return new(PlayerAct.Home, "", pause, delay);
            case < 8: return new(PlayerAct.Wheel, $"{Place()} {dice.Next(-3, 4)} 0", pause, delay);
            case < 10: return new(PlayerAct.Drag, $"{Place()} {Place()}", pause, delay);
            case < 30 when BattleContext.IsOpen && !controls.Exists(static control => $"{control}".StartsWith("ResultUI/", StringComparison.Ordinal)):
                return new(PlayerAct.Watch, "", pause, delay);
            case 16 or 17 when !BattleContext.IsOpen: return new(PlayerAct.Reopen, "", pause, delay);
            case 14 when dice.Next(10) == 0: return new(PlayerAct.Sleep, $"{dice.Next(10, 400)}", 3, delay);
            case 15 when dice.Next(10) == 0: return new(PlayerAct.Restart, "", pause, delay);
        }
        if (Choose(read.FindAll(static control => !LeavesGame(control))) is not { } control) return new(PlayerAct.Escape, "", pause, delay);
        int number = controls.TakeWhile(one => one != control).Count(one => $"{one}" == $"{control}");
        var act = dice.Next(16) switch
        {
            0 or 1 => PlayerAct.DoubleTap,
            2 => PlayerAct.TripleTap,
            var roll when isImpatient => roll % 3 == 0 ? PlayerAct.TripleTap : PlayerAct.DoubleTap,
            _ => PlayerAct.Tap,
        };
        return new(act, number == 0 ? $"{control}" : $"{control}[{number}]", pause, delay);
    }

    Control? Choose(List<Control> controls)
    {
        if (controls.Count == 0) return null;
        var places = controls.FindAll(static control => $"{control}".StartsWith("MainViews/", StringComparison.Ordinal));
        var favourite = places.Count > 0 ? places[seed % places.Count] : null;
        float[] weights = [.. controls.Select(control => control == favourite ? Preference * places.Count
            : (control.IsLit || control.IsMarked ? 3f : 1) / (1 + pressed.GetValueOrDefault($"{control}")))];
        float at = dice.NextSingle() * weights.Sum();
        int chosen = Array.FindIndex(weights, weight => (at -= weight) <= 0);
        var control = controls[Math.Max(0, chosen)];
        pressed[$"{control}"] = pressed.GetValueOrDefault($"{control}") + 1;
        return control;
    }

    string Place() => string.Create(CultureInfo.InvariantCulture, $"{Round(dice.NextSingle() * screen.X)} {Round(dice.NextSingle() * screen.Y)}");

    static float Round(float value) => MathF.Round(value, 1);

    /// <summary>Whether it closes the game or signs out.</summary>
    static bool LeavesGame(Control control) => control.Object.GetAbove<SettingAccount>() != null || $"{control}".EndsWith("Mid/Panel/End", StringComparison.Ordinal);
}
