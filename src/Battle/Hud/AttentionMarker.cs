namespace Fablemarch.Battle;

/// <summary>Icon that appears at a unit and flies to a button, to draw the player's attention to the button.</summary>
public sealed class AttentionMarker : Component
{
    const float JumpSeconds = 0.2f; // Seconds in which the marker grows to its full size.
    const float WaitSeconds = 0.55f; // Seconds for which the marker stays at the unit, including its growth.
    const float FlightSeconds = 0.4f; // Seconds for the flight to the button.
    const float CurveHeight = 60; // Height of the curve on which the marker flies, in interface units.

    public void FlyToButton(SceneObject from, Transform button)
    {
        if (Object.Active) return; // The sign is still flying.
        Object.Active = true;
        Start(Fly(from, button));
    }

    /// <summary>Coroutine for the icon's flight. Runs in real time, because the battle may be slowed down.</summary>
    IEnumerator<Wait> Fly(SceneObject from, Transform button)
    {
        var start = FindStart(from);
        yield return Wait.Over(WaitSeconds + FlightSeconds, share =>
        {
            if (from != null) start = FindStart(from);
            float t = share * (WaitSeconds + FlightSeconds), sprung = EffectMath.EaseOut(t / JumpSeconds);
            float flown = MathF.Pow(Math.Clamp((t - WaitSeconds) / FlightSeconds, 0, 1), 2);
            Transform.Position = Vector3.Lerp(start, button.Position, flown)
                + new Vector3(0, CurveHeight * 4 * flown * (1 - flown), 0);
            Transform.LocalScale = new(sprung * (1.25f - 0.6f * flown));
        }, isReal: true);
        Object.Active = false;
    }

    /// <summary>
    /// Returns the position on the screen over an object, or beside the head of a unit, so that its face stays visible.
    /// </summary>
    Vector3 FindStart(SceneObject from)
    {
        var (girth, height) = VisualSize.Of(from);
        bool isUnit = from.Get<ReactionPose>() != null;
        var offset = isUnit ? new Vector3(girth, height * 0.8f, 0) : new Vector3(0, height * 0.6f, 0);
        var start = BattleContext.Camera.getUICameraPos(from.Transform.Position + offset);
        return isUnit ? start + new Vector3(Object.Get<Rect>()!.Size.X / 2, 0, 0) : start;
    }
}
