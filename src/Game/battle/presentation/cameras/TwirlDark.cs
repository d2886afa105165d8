namespace Fablemarch.Game;

/// <summary>Twists and dims the picture before the film of a chain attack, in real time.</summary>
public sealed class TwirlDark : Component
{
    const float Length = 0.6f, Turn = 160;

    public IEnumerator<Wait> Play()
    {
        var camera = Object.Get<Camera>()!;
        try
        {
            for (float t = 0; t < 1; t += Clock.RealDelta / Length)
            {
                (camera.Twirl, camera.Grey) = (Turn * t * t, t);
                yield return Wait.Frame;
            }
        }
        finally
        {
            (camera.Twirl, camera.Grey) = (0, 0);
        }
    }
}
