namespace Fablemarch.Lobby;

/// <summary>It is dark where the stories have stopped. One lantern waits to be touched; then its light runs out over the square.</summary>
public sealed class LanternScene : Screen
{
    static LanternScene? now;

    public required SceneObject vr_button { get; set; }

    /// <summary>What is gone as soon as there is light.</summary>
    public required SceneObject Dark { get; set; }

    /// <summary>What grows over the roofs.</summary>
    public required SceneObject Dawn { get; set; }

    /// <summary>The lantern that can be touched.</summary>
    public static SceneObject? Lamp => IsOn ? now!.vr_button : null;

    public static bool IsOn => now is { Destroyed: false, Dark.ActiveInScene: true };

    /// <summary>The light is still running.</summary>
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

    /// <summary>At once: somebody has left for another place.</summary>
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
