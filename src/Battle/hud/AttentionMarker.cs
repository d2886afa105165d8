namespace Fablemarch.Battle;

/// <summary>Icon that appears above a unit and flies to a button, to draw the player's attention to the button.</summary>
public sealed class AttentionMarker : Component
{
    // Seconds of each phase, and height of the curve on which the marker flies to the button.
    const float Springs = 0.2f, Shows = 0.55f, Flies = 0.4f, Bow = 60;

    public void FlyToButton(SceneObject from, Transform button)
    {
        if (Object.Active) return; // The sign is still flying.
        Object.Active = true;
        Start(Fly(from, button));
    }

    /// <summary>Coroutine for the icon's flight. Runs in real time, because the battle may be slowed down.</summary>
    IEnumerator<Wait> Fly(SceneObject from, Transform button)
    {
        var over = Over(from);
        yield return Wait.Over(Shows + Flies, share =>
        {
            if (from != null) over = Over(from);
            float t = share * (Shows + Flies), sprung = EffectMath.EaseOut(t / Springs), flown = MathF.Pow(Math.Clamp((t - Shows) / Flies, 0, 1), 2);
            Transform.Position = Vector3.Lerp(over, button.Position, flown) + new Vector3(0, Bow * 4 * flown * (1 - flown), 0);
            Transform.LocalScale = new(sprung * (1.25f - 0.6f * flown));
        }, isReal: true);
        Object.Active = false;
    }

    /// <summary>Returns the position above a unit on the screen.</summary>
    static Vector3 Over(SceneObject unit) => BattleContext.Camera.getUICameraPos(unit.Transform.Position + new Vector3(0, VisualSize.Of(unit).Height * 0.6f, 0));
}
