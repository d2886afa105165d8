namespace Fablemarch.Lobby;

/// <summary>
/// A button that has to be held, for actions that can't be undone. If the player releases it too early, its progress
/// runs back.
/// </summary>
public sealed class HoldButton : Component
{
    const float HoldSeconds = 2; // Seconds for which the button must be held.
    const float DisabledOpacity = 0.45f; // Opacity of the button while the action is impossible.

    bool isPressed;
    float pressedTime;

    public required TouchArea Hold { get; set; }
    /// <summary>Parts of the progress bar, which fill one after the other.</summary>
    public required SceneObject Gauges { get; set; }

    /// <summary>Returns whether the action is possible.</summary>
    public Func<bool> CheckExcute { get; set; } = () => false;

    public Action ExcuteAction { get; set; } = () => { };

    /// <summary>Called when the button is pressed while the action is impossible, to tell the player why.</summary>
    public Action Refused { get; set; } = () => { };

    public void Init()
    {
        (isPressed, pressedTime) = (false, 0);
        Fill();
    }

    /// <summary>Updates the button's opacity. It is faint while the action is impossible.</summary>
    public void Look() => Hold.Object.GetOrAdd<Group>().Alpha = CheckExcute() ? 1 : DisabledOpacity;

    protected override void OnCreate()
    {
        Hold.Pressed = _ =>
        {
            if (!CheckExcute())
            {
                Refused();
                return;
            }
            isPressed = true;
            SoundManager.instance.PlayUISound(SoundManager.UISound.button_touch);
        };
        Hold.Released = _ => isPressed = false;
    }

    protected override void OnHide() => Init();

    protected override void OnFrame()
    {
        if (!isPressed && pressedTime == 0) return;
        pressedTime = Math.Max(0, pressedTime + (isPressed ? Clock.Delta : -Clock.Delta));
        Fill();
        if (pressedTime < HoldSeconds) return;
        Init();
        if (CheckExcute()) ExcuteAction();
    }

    void Fill()
    {
        for (int i = 0; i < Gauges.Children.Count; i++)
            Gauges.Children[i].Get<Image>()!.Amount =
                Math.Clamp(pressedTime / HoldSeconds * Gauges.Children.Count - i, 0, 1);
    }
}
