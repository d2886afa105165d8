namespace Fablemarch.Lobby;

/// <summary>How a button or a toggle answers a tap. One without it answers like most: put it beside those that differ.</summary>
public sealed class ButtonEffector : Component
{
    public enum CLICK_EFFECT { NONE, NORMAL, HERO, TOUCH }

    const int Frames = 5; // Down, and as many up again.
    const float Shrink = 0.05f;

    Coroutine bounce;

    public CLICK_EFFECT ClickEffect { get; set; } = CLICK_EFFECT.NORMAL;

    /// <summary>From now on every button of that interface answers.</summary>
    public static void Listen(Interface ui) => ui.ButtonTapped += control => control.Object.GetOrAdd<ButtonEffector>().OnClick();

    public void OnClick()
    {
        if (ClickEffect == CLICK_EFFECT.NONE) return;
        SoundManager.instance.PlayUISound(ClickEffect switch
        {
            CLICK_EFFECT.HERO => SoundManager.UISound.button_hero,
            CLICK_EFFECT.TOUCH => SoundManager.UISound.button_touch,
            _ => SoundManager.UISound.button_normal,
        });
        if (ClickEffect == CLICK_EFFECT.TOUCH || Object.Get<Button>() is { Sinks: false }) return;
        bounce.Stop();
        bounce = Start(Bounce());
    }

    IEnumerator<Wait> Bounce()
    {
        var own = Transform.LocalScale;
        try
        {
            for (int frame = 1; frame < 2 * Frames; frame++)
            {
                float size = 1 - Shrink * Math.Min(frame, 2 * Frames - frame);
                Transform.LocalScale = own * new Vector3(size, size, 1);
                yield return Wait.Frame;
            }
        }
        finally
        {
            Transform.LocalScale = own; // Also when it is hidden on the way.
        }
    }
}
