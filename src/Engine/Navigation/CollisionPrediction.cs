using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>
/// The agents with which one agent could collide soon, relative to its position. PERF: compares a direction with eight
/// of them at once with vector instructions.
/// </summary>
sealed class CollisionPrediction
{
    const int Lanes = 8; // Number of agents that are compared at once.

    float[] x = new float[4 * Lanes], y = new float[4 * Lanes], reach = new float[4 * Lanes];
    float[] goesX = new float[4 * Lanes], goesY = new float[4 * Lanes];
    int count;

    public void Clear() => count = 0;

    public void Add(Vector2 offset, Vector2 velocity, float reach)
    {
        if (count + Lanes >= x.Length)
        {
            int room = 2 * x.Length;
            Array.Resize(ref x, room);
            Array.Resize(ref y, room);
            Array.Resize(ref goesX, room);
            Array.Resize(ref goesY, room);
            Array.Resize(ref this.reach, room);
        }
        x[count] = offset.X;
        y[count] = offset.Y;
        goesX[count] = velocity.X;
        goesY[count] = velocity.Y;
        this.reach[count] = reach;
        count++;
    }

    /// <summary>
    /// Risk of a collision in a direction: 0 for none, 1 if another agent is directly in front. Assumes that all others
    /// keep their velocity.
    /// </summary>
    public float Trouble(Vector2 going, float speed)
    {
        var all = Vector256.Create(AgentNavigation.ForesightSeconds);
        var free = all;
        var goX = Vector256.Create(going.X);
        var goY = Vector256.Create(going.Y);
        var along = Vector256.Create(speed * speed / 4);
        for (int i = 0; i < count; i += Lanes)
        {
            var offsetX = Vector256.LoadUnsafe(ref x[i]);
            var offsetY = Vector256.LoadUnsafe(ref y[i]);
            var width = Vector256.LoadUnsafe(ref reach[i]);
            var nearingX = goX - Vector256.LoadUnsafe(ref goesX[i]);
            var nearingY = goY - Vector256.LoadUnsafe(ref goesY[i]);
            var nearing = nearingX * nearingX + nearingY * nearingY;
            var closing = offsetX * nearingX + offsetY * nearingY;
            var distance = offsetX * offsetX + offsetY * offsetY;
            var gap = distance - width * width;
            // Others move in the same direction at the same speed, or away.
            var meets = Vector256.GreaterThanOrEqual(nearing, along)
                & Vector256.GreaterThan(closing, Vector256<float>.Zero);
            if (i + Lanes > count)
                meets &= Vector256.LessThan(Vector256<int>.Indices, Vector256.Create(count - i)).AsSingle();

            var touches = Vector256.LessThanOrEqual(gap, Vector256<float>.Zero);
            if ((meets & touches
                & Vector256.GreaterThan(closing * closing, nearing * distance / 4)).ExtractMostSignificantBits() != 0)
            {
                return 1;
            }
            var root = closing * closing - nearing * gap;
            var hits = Vector256.AndNot(meets, touches) & Vector256.GreaterThan(root, Vector256<float>.Zero);
            free =
                Vector256.Min(free, Vector256.ConditionalSelect(hits, (closing - Vector256.Sqrt(root)) / nearing, all));
        }
        float soonest = AgentNavigation.ForesightSeconds;
        for (int i = 0; i < Lanes; i++) soonest = MathF.Min(soonest, free[i]);
        float late = 1 - soonest / AgentNavigation.ForesightSeconds;
        return late * late;
    }
}
