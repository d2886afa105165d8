using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>Where everybody stands and is about to, how broad he is and how fast he goes, laid side by side. PERF: whoever
/// asks who is near looks at eight in one step, and only then closely at those few.</summary>
sealed class Crowd
{
    const int Step = 8;

    /// <summary>So much farther it looks than asked for: the last word has whoever looks closely.</summary>
    const float Hair = 0.01f;

    float[] x = [], y = [], radius = [], pace = [], claimX = [], claimY = [];

    public int Count { get; private set; }

    public void Take(List<Agent> agents)
    {
        Count = agents.Count;
        if (x.Length < Count + Step)
        {
            int room = 2 * Count + Step;
            (x, y, radius, pace, claimX, claimY) = (new float[room], new float[room], new float[room], new float[room], new float[room], new float[room]);
        }
        for (int i = 0; i < Count; i++)
        {
            agents[i].Slot = i;
            Note(agents[i]);
        }
    }

    public void Note(Agent agent)
    {
        int slot = agent.Slot;
        (x[slot], y[slot], radius[slot], pace[slot]) = (agent.Place.X, agent.Place.Y, agent.Radius, agent.Velocity.OnGround().Length());
        (claimX[slot], claimY[slot]) = agent.Claim is { } claim ? (claim.X, claim.Y) : (float.NaN, float.NaN); // Which is near nothing.
    }

    /// <summary>The first from a number on who may be within that distance of a place: from his edge, and from
    /// where he could be after some seconds. None: as many as there are.</summary>
    public int Near(int from, Vector2 place, float distance, float seconds)
    {
        var (atX, atY, around, ahead) = (Vector256.Create(place.X), Vector256.Create(place.Y), Vector256.Create(distance + Hair), Vector256.Create(seconds));
        for (int i = from; i < Count; i += Step)
        {
            var (aside, away) = (Vector256.LoadUnsafe(ref x[i]) - atX, Vector256.LoadUnsafe(ref y[i]) - atY);
            var reach = around + Vector256.LoadUnsafe(ref radius[i]) + ahead * Vector256.LoadUnsafe(ref pace[i]);
            uint near = Vector256.LessThan(aside * aside + away * away, reach * reach).ExtractMostSignificantBits();
            if (near != 0) return Math.Min(Count, i + BitOperations.TrailingZeroCount(near));
        }
        return Count;
    }

    /// <summary>The first from a number on whose claim could hide or crowd a newcomer to some place around this one. None: as many as there are.</summary>
    /// <param name="depth">How far everybody hides others, in his own radius; <paramref name="shadow"/> is how far the newcomer does.</param>
    /// <param name="slant">Of the spectator's look.</param>
    public int Claiming(int from, Vector2 place, float around, float radius, float depth, float shadow, float slant)
    {
        var (atX, atY, reach) = (Vector256.Create(place.X), Vector256.Create(place.Y), Vector256.Create(around + Hair));
        for (int i = from; i < Count; i += Step)
        {
            var other = Vector256.LoadUnsafe(ref this.radius[i]);
            var width = other + Vector256.Create(radius);
            var deep = Vector256.Max(width, Vector256.Max(Vector256.Create(shadow), other * depth));
            uint near = (Vector256.LessThan(Vector256.Abs(Vector256.LoadUnsafe(ref claimX[i]) - atX), reach + width + deep * slant)
                & Vector256.LessThan(Vector256.Abs(Vector256.LoadUnsafe(ref claimY[i]) - atY), reach + deep)).ExtractMostSignificantBits();
            if (near != 0) return Math.Min(Count, i + BitOperations.TrailingZeroCount(near));
        }
        return Count;
    }
}
