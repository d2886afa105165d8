namespace Fablemarch.Lobby;

/// <summary>
/// Tutorial scene in which the lobby is dark and only a lantern can be tapped. Its light then spreads over the lobby.
/// </summary>
public sealed class LanternScene : Screen
{
    static LanternScene? now;

    public required SceneObject vr_button { get; set; }

    /// <summary>Dark overlay. It is hidden as soon as the lantern is lit.</summary>
    public required SceneObject Dark { get; set; }

    /// <summary>Animation of the light that spreads over the lobby.</summary>
    public required SceneObject Dawn { get; set; }

    /// <summary>The lantern while it can be touched, else null.</summary>
    public static SceneObject? Lamp => IsOn ? now!.vr_button : null;

    public static bool IsOn => now is { Destroyed: false, Dark.ActiveInScene: true };

    /// <summary>Whether the lantern was lit and its light is still spreading.</summary>
    public static bool IsWaning => now is { Destroyed: false, Dark.ActiveInScene: false };

    public static void Fall()
    {
        if (now != null) return;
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

    /// <summary>Ends the scene at once, because another screen is shown.</summary>
    public static void End()
    {
        if (now != null) now.Object.Destroy();
        now = null;
    }

    protected override void OnDestroy() => now = null;

    IEnumerator<Wait> FadeOut()
    {
        var light = Dawn.Get<TweenPlayer>()!;
        yield return Wait.Until(() => light.Ended);
        End();
    }

    internal static void ResetStatics() => now = null;
}
