namespace Fablemarch.Battle;

/// <summary>Icon that appears at a unit and flies to a button, to draw the player's attention to the button.</summary>
public sealed class AttentionMarker : Component
{
    // Seconds of each phase, and height of the curve on which the marker flies to the button.
    const float JumpSeconds = 0.2f, Shows = 0.55f, Flies = 0.4f, CurveHeight = 60;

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
        yield return Wait.Over(Shows + Flies, share =>
        {
            if (from != null) start = FindStart(from);
            float t = share * (Shows + Flies), sprung = EffectMath.EaseOut(t / JumpSeconds), flown = MathF.Pow(Math.Clamp((t - Shows) / Flies, 0, 1), 2);
            Transform.Position = Vector3.Lerp(start, button.Position, flown) + new Vector3(0, CurveHeight * 4 * flown * (1 - flown), 0);
            Transform.LocalScale = new(sprung * (1.25f - 0.6f * flown));
        }, isReal: true);
        Object.Active = false;
    }

    /// <summary>Returns the position on the screen over an object, or beside the head of a unit, so that its face stays visible.</summary>
    Vector3 FindStart(SceneObject from)
    {
        var (girth, height) = VisualSize.Of(from);
        bool isUnit = from.Get<ReactionPose>() != null;
        var start = BattleContext.Camera.getUICameraPos(from.Transform.Position + new Vector3(isUnit ? girth : 0, height * (isUnit ? 0.8f : 0.6f), 0));
        return isUnit ? start + new Vector3(Object.Get<Rect>()!.Size.X / 2, 0, 0) : start;
    }
}
