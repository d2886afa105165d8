using System.Runtime.Intrinsics;

namespace Fablemarch.Engine;

/// <summary>
/// Positions, claimed places, widths and speeds of all agents, in arrays. PERF: searches eight agents at once with
/// vector instructions; callers then check the few found ones exactly.
/// </summary>
sealed class Crowd
{
    const int Lanes = 8; // Number of agents that are compared at once.

    /// <summary>Small tolerance that is added to each distance, so that rounding never leaves out an agent.</summary>
    const float Tolerance = 0.01f;

    float[] x = [], y = [], radius = [], goesX = [], goesY = [], pace = [], claimX = [], claimY = [];

    /// <summary>The foe of each agent that stands still; null while the agent walks.</summary>
    SceneObject?[] fought = [];

    public int Count { get; private set; }

    public void SetAgents(List<Agent> agents)
    {
        Count = agents.Count;
        if (x.Length < Count + Lanes)
        {
            int room = 2 * Count + Lanes;
            x = new float[room];
            y = new float[room];
            radius = new float[room];
            goesX = new float[room];
            goesY = new float[room];
            pace = new float[room];
            claimX = new float[room];
            claimY = new float[room];
            fought = new SceneObject?[room];
        }
        Array.Clear(fought, Count, fought.Length - Count); // Otherwise the array would keep removed objects in memory.
        for (int i = 0; i < Count; i++)
        {
            agents[i].Slot = i;
            Update(agents[i]);
        }
    }

    public void Update(Agent agent)
    {
        int slot = agent.Slot;
        var velocity = agent.Velocity.OnGround();
        x[slot] = agent.Place.X;
        y[slot] = agent.Place.Y;
        radius[slot] = agent.Radius;
        goesX[slot] = velocity.X;
        goesY[slot] = velocity.Y;
        pace[slot] = velocity.Length();
        fought[slot] = agent.Walking ? null : agent.Foe;
        // NaN is near nothing.
        (claimX[slot], claimY[slot]) = agent.Claim is { } claim ? (claim.X, claim.Y) : (float.NaN, float.NaN);
    }

    /// <summary>
    /// Finds the next agent, from an index on, that may be within a distance of a place now or after the given seconds.
    /// Returns <see cref="Count"/> if there is none.
    /// </summary>
    public int Near(int from, Vector2 place, float distance, float seconds)
    {
        var (atX, atY) = (Vector256.Create(place.X), Vector256.Create(place.Y));
        var (around, ahead) = (Vector256.Create(distance + Tolerance), Vector256.Create(seconds));
        for (int i = from; i < Count; i += Lanes)
        {
            var (aside, away) = (Vector256.LoadUnsafe(ref x[i]) - atX, Vector256.LoadUnsafe(ref y[i]) - atY);
            var reach = around + Vector256.LoadUnsafe(ref radius[i]) + ahead * Vector256.LoadUnsafe(ref pace[i]);
            uint near = Vector256.LessThan(aside * aside + away * away, reach * reach).ExtractMostSignificantBits();
            if (near != 0) return Math.Min(Count, i + BitOperations.TrailingZeroCount(near));
        }
        return Count;
    }

    /// <summary>
    /// Finds the next agent, from an index on, that stands still and fights the given object. Returns
    /// <see cref="Count"/> if there is none.
    /// </summary>
    public int Striking(int from, SceneObject foe)
    {
        var all = fought;
        for (int i = from; i < Count; i++)
            if (ReferenceEquals(all[i], foe)) return i;
        return Count;
    }

    /// <summary>The centre of the smallest rectangle around all agents.</summary>
    public Vector2 Middle()
    {
        Vector2 least = new(float.MaxValue), most = new(float.MinValue);
        for (int i = 0; i < Count; i++)
        {
            var place = new Vector2(x[i], y[i]);
            (least, most) = (Vector2.Min(least, place), Vector2.Max(most, place));
        }
        return (least + most) / 2;
    }

    /// <summary>
    /// Collects all agents that one agent could touch within <see cref="AgentNavigation.ForesightSeconds"/> in any
    /// direction. Agents that stand on its goal are ignored.
    /// </summary>
    public void FindEncounters(Agent agent, Vector2 goal, CollisionPrediction found)
    {
        found.Clear();
        var atX = Vector256.Create(agent.Place.X);
        var atY = Vector256.Create(agent.Place.Y);
        var goalX = Vector256.Create(goal.X);
        var goalY = Vector256.Create(goal.Y);
        var own = Vector256.Create(agent.Radius);
        var speed = Vector256.Create(agent.Speed);
        var ahead = Vector256.Create(AgentNavigation.ForesightSeconds);
        var hair = Vector256.Create(Tolerance);
        for (int i = 0; i < Count; i += Lanes)
        {
            var (otherX, otherY) = (Vector256.LoadUnsafe(ref x[i]), Vector256.LoadUnsafe(ref y[i]));
            var offsetX = otherX - atX;
            var offsetY = otherY - atY;
            var awayX = otherX - goalX;
            var awayY = otherY - goalY;
            var reach = own + Vector256.LoadUnsafe(ref radius[i]);
            var meets = reach + ahead * (speed + Vector256.LoadUnsafe(ref pace[i])) + hair;
            var isMet = Vector256.LessThan(offsetX * offsetX + offsetY * offsetY, meets * meets);
            var isOffGoal = Vector256.GreaterThanOrEqual(awayX * awayX + awayY * awayY, reach * reach);
            uint near = (isMet & isOffGoal).ExtractMostSignificantBits();
            if (i + Lanes > Count) near &= (1u << Count - i) - 1;
            if (agent.Slot - i is >= 0 and < Lanes and var self) near &= ~(1u << self);
            for (; near != 0; near &= near - 1)
            {
                int other = i + BitOperations.TrailingZeroCount(near);
                found.Add(new(x[other] - agent.Place.X, y[other] - agent.Place.Y), new(goesX[other], goesY[other]),
                    agent.Radius + radius[other]);
            }
        }
    }

    /// <summary>
    /// Finds the next agent, from an index on, whose claimed place could hide or touch an agent near the given place.
    /// Returns <see cref="Count"/> if there is none.
    /// </summary>
    /// <param name="depth">How far each agent hides others, relative to its radius. <paramref name="shadow"/> is how
    /// far the new one does, in metres.</param>
    /// <param name="slant">Change of x per z along the spectator's line of sight.</param>
    public int Claiming(int from, Vector2 place, float around, float radius, float depth, float shadow, float slant)
    {
        var atX = Vector256.Create(place.X);
        var atY = Vector256.Create(place.Y);
        var reach = Vector256.Create(around + Tolerance);
        for (int i = from; i < Count; i += Lanes)
        {
            var other = Vector256.LoadUnsafe(ref this.radius[i]);
            var width = other + Vector256.Create(radius);
            var deep = Vector256.Max(width, Vector256.Max(Vector256.Create(shadow), other * depth));
            var aside = Vector256.Abs(Vector256.LoadUnsafe(ref claimX[i]) - atX);
            var away = Vector256.Abs(Vector256.LoadUnsafe(ref claimY[i]) - atY);
            var overlaps = Vector256.LessThan(aside, reach + width + deep * slant)
                & Vector256.LessThan(away, reach + deep);
            uint near = overlaps.ExtractMostSignificantBits();
            if (near != 0) return Math.Min(Count, i + BitOperations.TrailingZeroCount(near));
        }
        return Count;
    }
}
