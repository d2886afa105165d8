namespace Fablemarch.Lobby;

/// <summary>
/// Plays the sound and the bounce of a tapped button or toggle. Controls without this component get the default effect:
/// add it only where the effect differs.
/// </summary>
public sealed class ButtonEffector : Component
{
    public enum CLICK_EFFECT { NONE, NORMAL, HERO, TOUCH }

    const int ShrinkFrames = 5; // The button shrinks for so many frames, and takes as many to grow back.
    const float ShrinkShare = 0.05f; // Share of its size by which the button shrinks in each frame.

    Coroutine bounce;

    public CLICK_EFFECT ClickEffect { get; set; } = CLICK_EFFECT.NORMAL;

    /// <summary>
    /// Whether the button bounces. Turn this off for a button that contains a panel, which would shrink with it.
    /// </summary>
    public bool Bounces { get; set; } = true;

    /// <summary>
    /// Adds the default sound and bounce to every button and toggle of an interface when it is tapped.
    /// </summary>
    public static void Listen(Interface ui) =>
        ui.ButtonTapped += control => control.Object.GetOrAdd<ButtonEffector>().OnClick();

    public void OnClick()
    {
        if (ClickEffect == CLICK_EFFECT.NONE) return;
        SoundManager.instance.PlayUISound(ClickEffect switch
        {
            CLICK_EFFECT.HERO => SoundManager.UISound.button_hero,
            CLICK_EFFECT.TOUCH => SoundManager.UISound.button_touch,
            _ => SoundManager.UISound.button_normal,
        });
        if (!Bounces || ClickEffect == CLICK_EFFECT.TOUCH || Object.Get<Button>() is { Sinks: false }) return;
        bounce.Stop();
        bounce = Start(Bounce());
    }

    IEnumerator<Wait> Bounce()
    {
        Vector3 own = Transform.LocalScale, shown = own;
        try
        {
            for (int frame = 1; frame < 2 * ShrinkFrames; frame++)
            {
                float size = 1 - ShrinkShare * Math.Min(frame, 2 * ShrinkFrames - frame);
                if (Transform.LocalScale != shown) own = Transform.LocalScale; // An animation has changed the size.
                Transform.LocalScale = shown = own * new Vector3(size, size, 1);
                yield return Wait.Frame;
            }
        }
        finally
        {
            // Restores the size even if the button is hidden during the bounce.
            if (Transform.LocalScale == shown) Transform.LocalScale = own;
        }
    }
}
