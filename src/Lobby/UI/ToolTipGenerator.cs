namespace Fablemarch.Lobby;

/// <summary>Shows a tooltip while its element is held.</summary>
public sealed class ToolTipGenerator : Component, IPress
{
    Group cg = null!;
    Coroutine fade;

    /// <summary>The tooltip. It contains a label.</summary>
    public required SceneObject Tooltip { get; set; }

    /// <summary>Seconds that the tooltip takes to fade in or out, in game time.</summary>
    public float _totalTime { get; set; } = 0.2f;

    /// <summary>Seconds that a touch must last before the tooltip appears.</summary>
    public float touchTime { get; set; } = 0.05f;

    /// <summary>Text of the tooltip; null for the text in its template.</summary>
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
        fade = Start(ShowAfterHold());
    }

    void IPress.OnRelease(Pointer pointer) => FadeOut();

    IEnumerator<Wait> ShowAfterHold()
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
