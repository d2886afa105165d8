namespace Fablemarch.Lobby;

/// <summary>
/// Tutorial scene in which the lobby is dark and only a lantern can be tapped. Its light then spreads over the lobby.
/// </summary>
public sealed class LanternScene : Screen
{
    const float FadeSeconds = 0.25f; // Seconds in which the dark fades if the player skips the lantern.

    static LanternScene? now;

    bool isFading;

    public required SceneObject vr_button { get; set; }

    /// <summary>Dark overlay. It is hidden as soon as the lantern is lit.</summary>
    public required SceneObject Dark { get; set; }

    /// <summary>Animation of the light that spreads over the lobby.</summary>
    public required SceneObject Dawn { get; set; }

    /// <summary>The lantern while it can be touched, else null.</summary>
    public static SceneObject? Lamp => IsOn ? now!.vr_button : null;

    public static bool IsOn => now is { Destroyed: false, isFading: false, Dark.ActiveInScene: true };

    /// <summary>Whether the dark is just giving way to the lobby.</summary>
    public static bool IsWaning => now is { Destroyed: false } && !IsOn;

    public static void Fall()
    {
        if (IsOn) return;
        End();
        now = Resources.Load<SceneObject>("LanternNight")!.Copy(TutorialManager.Instance.Object).Get<LanternScene>()!;
        now.Object.Active = true;
    }

    public static void Light()
    {
        if (!IsOn) return;
        SoundManager.instance.PlayUISound(SoundManager.UISound.goggle_click);
        (now!.Dark.Active, now.Dawn.Active) = (false, true);
        now.Start(now.FadeOut());
    }

    /// <summary>
    /// Ends the scene, because another screen is being opened. It stays dark until that screen is ready.
    /// </summary>
    public static void Leave()
    {
        if (!IsOn) return;
        now!.isFading = true;
        now.Start(now.Uncover());
    }

    static void End()
    {
        if (now != null) now.Object.Destroy();
        now = null;
    }

    protected override void OnDestroy()
    {
        if (ReferenceEquals(now, this)) now = null;
    }

    IEnumerator<Wait> Uncover()
    {
        yield return Wait.Frame; // The screen is opened after this.
        yield return Wait.Until(static () => !UIViewManager.IsOpen || !UIViewManager.Instance.IsChangingView());
        var group = Object.GetOrAdd<Group>();
        group.Whole = true;
        yield return Wait.Over(FadeSeconds, share => group.Alpha = 1 - share);
        End();
    }

    IEnumerator<Wait> FadeOut()
    {
        var light = Dawn.Get<TweenPlayer>()!;
        yield return Wait.Until(() => light.Ended);
        End();
    }

    internal static void ResetStatics() => now = null;
}
