namespace Fablemarch.Lobby;

/// <summary>A progress bar that fills at a constant speed. It doesn't measure any real progress.</summary>
public sealed class ProgressBar : Component
{
    const float Step = 0.02f; // Share of the bar that is filled in each step.
    const float StepSeconds = 0.05f; // Seconds between two steps.

    Coroutine filling;

    public Image? _bar { get; set; }

    /// <summary>Fills the bar from 0, also if it is not full yet.</summary>
    public void SetPercentage()
    {
        filling.Stop();
        filling = Start(Fill());
    }

    IEnumerator<Wait> Fill()
    {
        if (_bar.OrNull() is not { } bar) yield break;
        for (bar.Amount = 0; bar.Amount < 1; bar.Amount = MathF.Min(1, bar.Amount + Step))
            yield return Wait.Seconds(StepSeconds);
    }
}
