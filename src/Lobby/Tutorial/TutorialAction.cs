namespace Fablemarch.Lobby;

/// <summary>
/// Action that a tutorial step asks of the player: the button to highlight, and what happens after the tap.
/// </summary>
/// <param name="Control">Returns the button to highlight, or null while it is not shown. Null if a touch anywhere is
/// enough.</param>
/// <param name="Does">Runs instead of a tap on the button, where more than that is needed.</param>
public sealed record TutorialAction(Func<SceneObject?>? Control, Action? Does = null)
{
    /// <summary>Acts as if the player had touched the button. Returns false if the button can't be touched.</summary>
    public bool Do()
    {
        if (Does != null)
        {
            Does();
            return true;
        }
        var control = Control?.Invoke();
        var button = control == null ? null : control.Get<Button>();
        if (button == null || !button.Usable) return false;
        button.Tap();
        return true;
    }
}
