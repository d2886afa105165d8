namespace Fablemarch.Lobby;

/// <summary>Panel over a dark background. It fades in when it is shown, and fades out when it is closed.</summary>
public sealed class VariableScreen : Widget
{
    Image? Back;
    Group cg = null!;
    Coroutine? coGlow;
    bool isDone, isNew;

    /// <summary>Duration of each fade, in real seconds.</summary>
    public float _totalTime { get; set; } = 0.4f;

    public float backMaxAlpha { get; set; } = 0.7f;

    /// <summary>
    /// Opacity before the panel fades in and after it fades out. Above 0 the panel stays visible when it is done.
    /// </summary>
    public float startAlpha { get; set; }

    /// <summary>
    /// Real seconds after which the panel closes; any tap closes it earlier. 0 if it only closes when
    /// <see cref="Done"/> is called.
    /// </summary>
    public float waitTime { get; set; }

    public void Done()
    {
        if (isDone) return;
        isDone = true;
        Fade(1, startAlpha);
    }

    public void SetOff() => Object.Active = false;

    protected override void OnCreate()
    {
        cg = Object.GetOrAdd<Group>();
        Back = Object.Children.Count > 0 ? Object.Children[0].GetBelow<Image>(hiddenToo: true) : null;
    }

    protected override void OnShow()
    {
        (isDone, isNew) = (false, true);
        Fade(startAlpha, 1);
        if (waitTime != 0) Start(FinishLater());
    }

    protected override void OnHide() => cg.Alpha = 0;

    protected override void OnFrame()
    {
        // A quick tap begins and ends between two frames. The tap that has opened the panel must not close it, nor the
        // second one of a double click.
        if (waitTime != 0 && Interface.Pointer is { Pressed: true, IsIgnored: false } && !isNew) Done();
        isNew = false;
    }

    IEnumerator<Wait> FinishLater()
    {
        yield return Wait.RealSeconds(waitTime);
        Done();
    }

    void Fade(float from, float to)
    {
        coGlow?.Stop();
        coGlow = Start(Glow());

        IEnumerator<Wait> Glow()
        {
            yield return Wait.Over(_totalTime, share => Show(float.Lerp(from, to, share)), isReal: true);
            if (to == 0) SetOff();
        }
    }

    void Show(float alpha)
    {
        cg.Alpha = alpha;
        if (Back != null) Back.Color = Back.Color with { A = (byte)(alpha * backMaxAlpha * byte.MaxValue) };
    }
}
