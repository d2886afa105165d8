namespace Fablemarch.Battle;

/// <summary>Effect that twists and darkens the screen before the film of a chain attack. Runs in real time.</summary>
public sealed class TwirlFilter : Component
{
    const float Length = 0.3f, BackLength = 0.2f, Turn = 160; // Seconds of the turn and of the turn back, and its angle in degrees.

    /// <summary>Plays the effect once.</summary>
    /// <param name="isBack">Whether it plays backwards, after the film.</param>
    public IEnumerator<Wait> Play(bool isBack = false)
    {
        var camera = Object.Get<Camera>()!;
        try
        {
            for (float t = 0; t < 1; t += Clock.RealDelta / (isBack ? BackLength : Length))
            {
                float share = isBack ? 1 - t : t;
                (camera.Twirl, camera.Grey) = (Turn * share * share, share);
                yield return Wait.Frame;
            }
        }
        finally
        {
            (camera.Twirl, camera.Grey) = (0, 0);
        }
    }
}
