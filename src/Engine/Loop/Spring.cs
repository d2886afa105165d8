namespace Fablemarch.Engine;

/// <summary>
/// Moves a value to a goal that may jump. The movement begins and ends softly, and never goes beyond the goal if this
/// stands still: a critically damped spring.
/// </summary>
public static class Spring
{
    /// <summary>Returns the value after some seconds.</summary>
    /// <param name="speed">Speed of the value per second, which is updated. 0 at the beginning.</param>
    /// <param name="quickness">Per second. The value needs about five times the reciprocal for nearly the whole
    /// way.</param>
    public static Vector3 Follow(Vector3 value, Vector3 goal, ref Vector3 speed, float quickness, float seconds)
    {
        float share = MathF.Exp(-quickness * seconds);
        var left = value - goal;
        var pull = (speed + quickness * left) * seconds;
        speed = (speed - quickness * pull) * share;
        return goal + (left + pull) * share;
    }

    /// <inheritdoc cref="Follow(Vector3, Vector3, ref Vector3, float, float)"/>
    public static float Follow(float value, float goal, ref float speed, float quickness, float seconds)
    {
        var along = new Vector3(speed, 0, 0);
        float next = Follow(new(value, 0, 0), new(goal, 0, 0), ref along, quickness, seconds).X;
        speed = along.X;
        return next;
    }
}
