namespace Fablemarch.Lobby.Tests;

// Finds buttons that cost something and appear where players have just clicked.
public abstract partial class EveningBed
{
    /// <summary>Least distance in interface units between a clicked control and a costly button that appears.</summary>
    const float LeastDistance = 24;

    /// <summary>Width from which a control is background: the player clicks somewhere on it.</summary>
    const float BackgroundWidth = 600;

    readonly HashSet<string> tooNear = [];

    static bool IsCostly(Control control) => control.Object.Get<Button>() is { Usable: true, Costs: true };

    /// <summary>Acts, and notes costly buttons that appear near the control that the player has clicked.</summary>
    void Watch(Action act, Func<Control, bool> isClicked)
    {
        var before = ScreenReader.Controls();
        var known = before.Where(IsCostly).Select(static control => control.Object).ToHashSet();
        var clicked = before.Where(control => isClicked(control) && !IsCostly(control))
            .Select(static control => (Name: $"{control}", Place: BoxOf(control.Object))).ToList();
        act();
        foreach (var costly in ScreenReader.Controls().Where(one => IsCostly(one) && !known.Contains(one.Object)))
            foreach (var (name, place) in clicked)
                if (place.Width < BackgroundWidth && !place.Inset(-LeastDistance).Cut(BoxOf(costly.Object)).Empty)
                    tooNear.Add($"{costly} appears where one has clicked {name}");
    }

    static Box BoxOf(SceneObject shown) => shown.Get<Rect>()!.ScreenBox();
}
