namespace Fablemarch.Engine;

/// <summary>
/// Lets a figure glide to the place to which its object has been pushed at once, for example by an obstacle that has
/// appeared there.
/// </summary>
struct PushGlide
{
    const float Seconds = 0.07f; // Time in which two thirds of the way are covered.

    Vector2 way;
    double pushed;

    /// <summary>Adds a push at a moment in real time. Short ones need no gliding.</summary>
    public void Add(Vector2 push, double now)
    {
        const float Shortest = 0.15f;
        if (push.Length() < Shortest) return;
        (way, pushed) = (FindRest(now) + push, now);
    }

    /// <summary>Returns the part of the way that the figure still has to cover.</summary>
    public readonly Vector2 FindRest(double now) =>
        way == Vector2.Zero ? way : way * MathF.Exp((float)(pushed - now) / Seconds);
}
