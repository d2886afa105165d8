namespace Fablemarch.Lobby;

/// <summary>What a lesson asks for with one touch.</summary>
/// <param name="Control">The very button that is meant, and lit; it answers null while that is not shown. None where a touch anywhere will do.</param>
/// <param name="Does">What the touch does, where that is more than a tap on the button.</param>
public sealed record TutorialAction(Func<SceneObject?>? Control, Action? Does = null)
{
    /// <summary>The same as if the player had touched the button himself.</summary>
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
