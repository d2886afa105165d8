namespace Fablemarch.Battle;

/// <summary>Effect that twists and darkens the screen before the film of a chain attack. Runs in real time.</summary>
public sealed class TwirlFilter : Component
{
    const float TurnSeconds = 0.3f; // Real seconds in which the picture is twisted.
    const float BackSeconds = 0.2f; // Real seconds in which the picture returns to normal.
    const float Degrees = 160; // Largest angle by which the middle of the picture is twisted.

    /// <summary>Plays the effect once.</summary>
    /// <param name="isBack">Whether it plays backwards, after the film.</param>
    public IEnumerator<Wait> Play(bool isBack = false)
    {
        var camera = Object.Get<Camera>()!;
        try
        {
            for (float t = 0; t < 1; t += Clock.RealDelta / (isBack ? BackSeconds : TurnSeconds))
            {
                float share = isBack ? 1 - t : t;
                (camera.Twirl, camera.Grey) = (Degrees * share * share, share);
                yield return Wait.Frame;
            }
        }
        finally
        {
            (camera.Twirl, camera.Grey) = (0, 0);
        }
    }
}
