namespace Fablemarch.Lobby;

/// <summary>Shows a tooltip for as long as its element is held.</summary>
public sealed class ToolTipGenerator : Component, IPress
{
    Group cg = null!;
    Coroutine fade;

    /// <summary>What is shown, with a label in it.</summary>
    public required SceneObject Tooltip { get; set; }

    /// <summary>How long it fades, in seconds of the game.</summary>
    public float _totalTime { get; set; } = 0.2f;

    /// <summary>A shorter touch shows nothing.</summary>
    public float touchTime { get; set; } = 0.05f;

    /// <summary>What it says; null for what its template says.</summary>
    public string? content { get; private set; }

    public void SetContent(string? text) => content = text;

    public void FadeIn() => Fade(1);

    public void FadeOut() => Fade(0);

    protected override void OnCreate()
    {
        cg = Tooltip.GetOrAdd<Group>();
        (cg.Alpha, cg.Touchable) = (0, false);
        Tooltip.Active = false;
    }

    protected override void OnHide() => Tooltip.Active = false;

    void IPress.OnPress(Pointer pointer)
    {
        if (content != null) Tooltip.GetBelow<Label>(hiddenToo: true)!.Text = content;
        fade.Stop();
        fade = Start(Hold());
    }

    void IPress.OnRelease(Pointer pointer) => FadeOut();

    IEnumerator<Wait> Hold()
    {
        yield return Wait.Seconds(touchTime);
        FadeIn();
    }

    void Fade(float to)
    {
        fade.Stop();
        fade = Start(Fading(to));
    }

    IEnumerator<Wait> Fading(float to)
    {
        if (to == 0 && !Tooltip.Active) yield break;
        Tooltip.Active = true;
        float from = cg.Alpha;
        yield return Wait.Over(_totalTime, share => cg.Alpha = float.Lerp(from, to, share));
        Tooltip.Active = to > 0;
    }
}
