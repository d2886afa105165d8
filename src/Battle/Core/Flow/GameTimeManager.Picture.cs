namespace Fablemarch.Battle;

// Keeps the picture of a match in motion after a knockout, while the battle itself almost stands still.
public sealed partial class GameTimeManager
{
    float knockoutSeconds; // Real seconds since the slow motion of a knockout has begun.

    /// <summary>
    /// Seconds of game time by which figures are drawn ahead of the battle. They grow after a knockout in a match. When
    /// the slow motion has ended, the figures move more slowly until the battle has caught up.
    /// </summary>
    public float Ahead { get; private set; }

    /// <summary>Seconds by which <see cref="Ahead"/> has changed in this frame.</summary>
    public float AheadChange { get; private set; }

    /// <summary>Whether a match goes on after the knockout that is shown in slow motion.</summary>
    bool IsKnockout => isDeath && Clock.Scale == DEATH_VALUE && BattleMode.Current.IsDuel
        && BattleContext.Controller is { isOver: false, Ending.IsMatchDecided: false };

    /// <summary>Lets the picture stand still for a moment after a knockout, and then go on in slow motion.</summary>
    void ShowKnockout()
    {
        const float StopSeconds = 0.2f, StartSeconds = 0.15f; // Real seconds of the stop, and of gathering speed.
        const float Speed = 0.35f; // Speed of the slow motion, relative to real time.
        const float Farthest = 0.5f; // Seconds by which figures can be ahead after many knockouts.
        const float CatchUp = 0.3f; // Share of the usual speed by which figures are slower afterwards.
        float before = Ahead;
        if (IsKnockout)
        {
            knockoutSeconds += Clock.RealDelta;
            Clock.LeastShownSpeed = Speed * Ease.Soft.At(
                Math.Clamp((knockoutSeconds - StopSeconds) / StartSeconds, 0, 1));
            Ahead += (Clock.ShownDelta - Clock.Delta) * (1 - Ahead / Farthest);
        }
        else
        {
            knockoutSeconds = Clock.LeastShownSpeed = 0;
            Ahead = MathF.Max(0, Ahead - Clock.Delta * CatchUp);
        }
        AheadChange = Ahead - before;
    }
}
