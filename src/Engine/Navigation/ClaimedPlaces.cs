using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>
/// The places of other agents near a place that is being judged. PERF: compares eight of them at once with vector
/// instructions.
/// </summary>
sealed class ClaimedPlaces
{
    const int Lanes = 8; // Number of places that are compared at once.

    /// <summary>
    /// Cost of a place where one agent completely hides another: metres of detour that an agent accepts to avoid such a
    /// place.
    /// </summary>
    const float HiddenCost = 18;
    /// <summary>
    /// Cost of a place that is already taken: metres of detour that an agent accepts to avoid such a place.
    /// </summary>
    public const float TakenCost = 50;

    readonly float[] hidden = new float[Lanes];
    float[] x = new float[4 * Lanes], y = new float[4 * Lanes], radius = new float[4 * Lanes];
    int count;

    public void Clear() => count = 0;

    public void Add(Vector2 claim, float radius)
    {
        if (count + Lanes >= x.Length)
        {
            int room = 2 * x.Length;
            Array.Resize(ref x, room);
            Array.Resize(ref y, room);
            Array.Resize(ref this.radius, room);
        }
        x[count] = claim.X;
        y[count] = claim.Y;
        this.radius[count] = radius;
        count++;
    }

    /// <summary>Adds the costs of a place to a sum. Stops early once the sum reaches <paramref name="most"/>.</summary>
    /// <param name="depth">How far each agent hides others, relative to its radius. <paramref name="shadow"/> is how
    /// far the new one does, in metres.</param>
    /// <param name="slant">Change of x per z along the spectator's line of sight.</param>
    public float Trouble(float trouble, float most, Vector2 place, float radius, float depth, float shadow, float slant)
    {
        for (int i = 0; i < count && trouble < most; i += Lanes)
        {
            var offsetX = Vector256.LoadUnsafe(ref x[i]) - Vector256.Create(place.X);
            var offsetY = Vector256.LoadUnsafe(ref y[i]) - Vector256.Create(place.Y);
            var other = Vector256.LoadUnsafe(ref this.radius[i]);
            var width = Vector256.Create(radius) + other;
            var aside = Vector256.Abs(offsetX - slant * offsetY) / width;
            var behind = Vector256.Abs(offsetY);
            var reach = Vector256.ConditionalSelect(Vector256.GreaterThan(offsetY, Vector256<float>.Zero),
                Vector256.Create(shadow), depth * other);

            var there = i + Lanes <= count
                ? Vector256<float>.AllBitsSet
                : Vector256.LessThan(Vector256<int>.Indices, Vector256.Create(count - i)).AsSingle();
            uint takes =
                (there
                    & Vector256.LessThan(Vector256.Sqrt(offsetX * offsetX + offsetY * offsetY),
                        width)).ExtractMostSignificantBits();
            uint hides =
                (there & Vector256.LessThan(aside, Vector256<float>.One)
                    & Vector256.LessThan(behind, reach)).ExtractMostSignificantBits();
            if ((takes | hides) == 0) continue;

            (HiddenCost * (Vector256<float>.One - aside) * (Vector256<float>.One - behind / reach)).StoreUnsafe(
                ref hidden[0]);
            // Added one by one, because otherwise rounding would depend on the order of the agents in the arrays.
            for (uint left = takes | hides; left != 0; left &= left - 1)
            {
                int at = BitOperations.TrailingZeroCount(left);
                if ((takes >> at & 1) != 0) trouble += TakenCost;
                if ((hides >> at & 1) != 0) trouble += hidden[at];
            }
        }
        return trouble;
    }
}
