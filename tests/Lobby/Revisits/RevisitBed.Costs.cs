namespace Fablemarch.Lobby.Tests;

// Finds buttons that cost something and appear where players have just clicked.
public abstract partial class RevisitBed
{
    /// <summary>Least distance in interface units between a clicked control and a costly button that appears.</summary>
    const float LeastDistance = 24;

    /// <summary>Width from which a control is background: the player clicks somewhere on it.</summary>
    const float BackgroundWidth = 600;

    readonly HashSet<string> tooNear = [];

    [SetUp]
    public void ForgetCosts() => tooNear.Clear();

    /// <summary>Fails if a costly button has appeared near a control that was clicked.</summary>
    protected void CheckCosts() => Assert.That(tooNear, Is.Empty, string.Join('\n', tooNear));

    /// <summary>
    /// Clicks something, and notes costly buttons that appear near the clicked control, after the click and after each
    /// of the next acts.
    /// </summary>
    private protected void Watch(Func<Control, bool> isClicked, params ReadOnlySpan<Action> acts)
    {
        var before = ScreenReader.Controls();
        var known = before.Where(IsCostly).Select(static control => control.Object).ToHashSet();
        var clicked = before.Where(control => isClicked(control) && !IsCostly(control))
            .Select(static control => (Name: $"{control}", Place: BoxOf(control.Object))).ToList();
        foreach (var act in acts)
        {
            act();
            foreach (var costly in ScreenReader.Controls().Where(one => IsCostly(one) && !known.Contains(one.Object)))
                foreach (var (name, place) in clicked)
                    if (place.Width < BackgroundWidth && !place.Inset(-LeastDistance).Cut(BoxOf(costly.Object)).Empty)
                        tooNear.Add($"{costly} appears where one has clicked {name}");
        }
    }

    /// <summary>Whether a click costs something. The yes to a question often does.</summary>
    static bool IsCostly(Control control) =>
        control.Object.Get<Button>() is { Usable: true } button
        && (button.Costs || $"{control}".EndsWith("/Answers/Yes", StringComparison.Ordinal));

    static Box BoxOf(SceneObject shown) => shown.Get<Rect>()!.ScreenBox();
}
