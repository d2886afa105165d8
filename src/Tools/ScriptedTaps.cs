using System.Globalization;

namespace Fablemarch.Tools;

/// <summary>
/// Simulates taps on the buttons that <c>--set tap=Signs/RankList,Content/Row1</c> names, one after the other, also
/// across scenes. <c>Name=Mio</c> types into a text field, and <c>640x300</c> taps a point of the screen.
/// </summary>
public sealed class ScriptedTaps : Component
{
    const float PressSeconds = 0.1f; // Seconds for which a finger presses a point.

    Coroutine? walk;

    /// <summary>The button that hasn't appeared yet, and all buttons to be pressed after it.</summary>
    public IReadOnlyList<string> Waiting { get; private set; } = [];

    /// <summary>Starts the taps that the option asks for.</summary>
    /// <param name="pause">Seconds for which a finger must be able to reach a button before it is pressed. By then
    /// everything has stopped moving. The option "pause" replaces it.</param>
    public static void Follow(Loop loop, Settings settings, float pause = 1)
    {
        if (settings.Text("tap") == "") return;
        pause = settings.Number("pause", pause);
        var taps = loop.Scenes.Persistent.GetOrAdd<ScriptedTaps>();
        taps.walk?.Stop();
        taps.walk =
            taps.Start(taps.Press(settings.Text("tap").Split(',', StringSplitOptions.RemoveEmptyEntries), pause));
    }

    /// <summary>
    /// Presses the buttons. Like the input of a window, each tap comes before the frame in which the game reacts.
    /// </summary>
    IEnumerator<Wait> Press(string[] buttons, float pause)
    {
        var face = Interface.Get(Loop);
        Waiting = buttons;
        for (int i = 0; i < buttons.Length; Waiting = buttons[++i..])
        {
            string wish = buttons[i], button = wish.Split('=')[0];
            if (PointOf(wish) is { } point)
            {
                yield return Wait.RealSeconds(pause - PressSeconds);
                Loop.Post(() => face.Pointer.Down(point));
                yield return Wait.RealSeconds(PressSeconds - Clock.RealDelta);
                Loop.Post(() => face.Pointer.Up(point));
                yield return Wait.Frame;
                continue;
            }
            for (float reached = Clock.RealDelta; reached < pause;)
            {
                yield return Wait.Frame;
                reached = !IgnoreClicks.isOn && face.Reaches(button) ? reached + Clock.RealDelta : Clock.RealDelta;
            }
            Loop.Post(() => face.Click(button));
            yield return Wait.Frame;
            if (wish != button && face.Focus is TextInput field) field.Text = wish[(button.Length + 1)..];
        }
    }

    static Vector2? PointOf(string wish) =>
        wish.Split('x') is [var x, var y]
            && float.TryParse(x, CultureInfo.InvariantCulture, out float across)
            && float.TryParse(y, CultureInfo.InvariantCulture, out float up)
            ? new(across, up)
            : null;
}
