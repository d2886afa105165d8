using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>Where everybody stands, how broad he is and how fast he goes, laid side by side. PERF: whoever asks who is
/// near looks at eight in one step, and only then closely at those few.</summary>
sealed class Crowd
{
    const int Step = 8;

    /// <summary>So much farther it looks than asked for: the last word has whoever looks closely.</summary>
    const float Hair = 0.01f;

    float[] x = [], y = [], radius = [], pace = [];

    public int Count { get; private set; }

    public void Take(List<Agent> agents)
    {
        Count = agents.Count;
        if (x.Length < Count + Step)
            (x, y, radius, pace) = (new float[2 * Count + Step], new float[2 * Count + Step], new float[2 * Count + Step], new float[2 * Count + Step]);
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
}
