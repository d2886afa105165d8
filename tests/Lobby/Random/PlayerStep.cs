using System.Globalization;

namespace Fablemarch.Lobby.Tests;

/// <summary>One step of a random player. Its text can be read again, so that a course can be repeated.</summary>
/// <param name="Act">What the player does.</param>
/// <param name="On">The path of the pressed control with its number among those of the same path, or other
/// details.</param>
/// <param name="Pause">Seconds of game time until the next step.</param>
/// <param name="Delay">Seconds by which the server replies late from this step on.</param>
sealed record PlayerStep(PlayerAct Act, string On, float Pause, float Delay)
{
    const string Gap = " | ";

    /// <summary>Reads a step from a line of a report. Returns null for the other lines.</summary>
    public static PlayerStep? Read(string line)
    {
        string[] parts = line.Trim().Split(Gap);
        return parts.Length == 4 && Enum.TryParse(parts[0], out PlayerAct act)
            ? new(act, parts[1], Number(2), Number(3))
            : null;

        float Number(int part) => float.Parse(parts[part], CultureInfo.InvariantCulture);
    }

    public override string ToString() =>
        string.Join(Gap, Act, On, Pause.ToString(CultureInfo.InvariantCulture),
            Delay.ToString(CultureInfo.InvariantCulture));
}

enum PlayerAct
{
    /// <summary>Presses a control.</summary>
    Tap,

    /// <summary>Presses twice at the same place.</summary>
    DoubleTap,

    /// <summary>Presses three times at the same place, as people do on a slow connection.</summary>
    TripleTap,

    Escape,

    /// <summary>Drags from one point to another.</summary>
    Drag,

    /// <summary>Turns the wheel at a point.</summary>
    Wheel,

    /// <summary>Changes the size of the window.</summary>
    Resize,

    /// <summary>Returns to the main view with Escape. In the tutorial, does what it asks for.</summary>
    Home,

    /// <summary>Leaves the open view and opens it again.</summary>
    Reopen,

    /// <summary>Lets some seconds pass.</summary>
    Wait,

    /// <summary>Writes a text into the field that has the keyboard focus.</summary>
    Type,

    /// <summary>Waits for the result of a battle.</summary>
    Watch,

    /// <summary>Closes the laptop until shortly before midnight.</summary>
    Sleep,

    /// <summary>Disturbs the next request with a <see cref="LineFault"/>, so that the game must repeat it.</summary>
    Fault,

    /// <summary>No request reaches the server for some seconds.</summary>
    Outage,

    /// <summary>Closes the game and starts it again.</summary>
    Restart,

    /// <summary>Another player does something, see <see cref="PlayerFriends"/>.</summary>
    Friend,

    /// <summary>The WebSockets of the player break, lose messages, or work again.</summary>
    Line,

    /// <summary>Closes the window while the game still reacts to something, and starts it again.</summary>
    Close,
}
