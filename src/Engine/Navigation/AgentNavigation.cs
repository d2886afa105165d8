namespace Fablemarch.Engine;

/// <summary>Path finding and steering for all agents: around obstacles and past each other.</summary>
public sealed class AgentNavigation
{
    /// <summary>Seconds for which collisions with other agents are predicted.</summary>
    internal const float ForesightSeconds = 0.8f;
    const float TurnStep = MathF.PI / 12; // Angle between two directions that are tried, in radians.

    readonly List<Agent> agents = new(32);
    readonly CollisionPrediction near = new();

    /// <summary>
    /// Rotations for the angles at which agents try other directions. PERF: computed once for all agents.
    /// </summary>
    readonly Matrix3x2[] turns = [.. Enumerable.Range(0, 17)
        .Select(static i => Matrix3x2.CreateRotation(-Fanned(i, TurnStep)))];

    readonly List<Obstacle> obstacles = [];
    readonly PathFinder finder = new();
    readonly PathBlockers blockers = new();

    internal Crowd Crowd { get; } = new();

    public AgentNavigation() => Positioning = new(agents, obstacles, Crowd);

    public AgentPositioning Positioning { get; }

    /// <summary>
    /// The next corner on the shortest path to a goal. Last is true for the end of the path: the goal, or the nearest
    /// free place if an obstacle covers the goal.
    /// </summary>
    public (Vector2 Place, bool Last) Next(Agent walker, Vector2 goal)
    {
        BlockObstacles(walker);
        return finder.Next(blockers, walker.Place, goal);
    }

    /// <summary>
    /// The next corner on the path to a place beside a foe. The path stays out of the foe's reach until the end,
    /// because the agent would otherwise attack from the wrong side. It also avoids groups of standing agents, which
    /// steering alone can't pass.
    /// </summary>
    internal Vector2 NextRound(Agent walker, Vector2 place, Footprint? reach)
    {
        const float Sight = 3; // Metres within which standing agents are avoided.
        // Least distance in metres between an agent and the circle that it avoids around a standing agent.
        const float MinGap = 0.03f;
        BlockObstacles(walker);
        if (reach != null) blockers.Add(reach.Value);
        float sight = walker.Radius + Sight;
        var from = walker.Place;
        for (int i = Crowd.Near(0, from, sight, 0); i < agents.Count; i = Crowd.Near(i + 1, from, sight, 0))
        {
            var other = agents[i];
            if (ReferenceEquals(other, walker) || other.Walking) continue;
            float width = walker.Radius + other.Radius, distance = Vector2.Distance(other.Place, from);
            if (distance < width + Sight && Vector2.Distance(other.Place, place) > width)
                blockers.Add(Footprint.Circle(other.Place, MathF.Min(width, distance - MinGap)));
        }
        return finder.Next(blockers, from, place).Place;
    }

    /// <summary>
    /// Angle of the direction with a given index in a fan: 0, one step to the right, one to the left, two to the right,
    /// and so on. Turn is the angle of a step.
    /// </summary>
    internal static float Fanned(int index, float turn) => (index + 1) / 2 * ((index & 1) == 0 ? -turn : turn);

    internal static Vector2 Turned(Vector2 way, float turn) =>
        Vector2.TransformNormal(way, Matrix3x2.CreateRotation(-turn));

    internal void Add(Agent agent)
    {
        agents.InsertByAge(agent);
        Crowd.SetAgents(agents);
    }

    internal void Remove(Agent agent)
    {
        agents.RemoveByAge(agent);
        agent.Slot = -1;
        Crowd.SetAgents(agents);
    }

    internal void Add(Obstacle obstacle) => obstacles.InsertByAge(obstacle);
    internal void Remove(Obstacle obstacle) => obstacles.RemoveByAge(obstacle);

    /// <summary>
    /// Adjusts a direction so that the agent avoids others. It compares a fan of directions and chooses the one with
    /// the fewest collisions and the smallest turn. Agents that stand on the goal are ignored.
    /// </summary>
    internal Vector2 Steer(Agent agent, Vector2 heading, Vector2 goal)
    {
        Crowd.FindEncounters(agent, goal, near); // PERF: once, not for each direction.
        var best = heading;
        var least = float.MaxValue;
        var lean = 0f;
        for (int i = 0; i < turns.Length; i++)
        {
            float turn = Fanned(i, TurnStep), effort = MathF.Abs(turn) * 0.3f + MathF.Abs(turn - agent.Lean) * 0.1f;
            if (effort >= least) continue; // PERF: skipped even if nothing is in the way.
            var way = Vector2.TransformNormal(heading, turns[i]);
            float trouble = near.Trouble(way * agent.Speed, agent.Speed);
            if (i == 0 && trouble == 0) break;
            if (trouble + effort < least)
            {
                best = way;
                least = trouble + effort;
                lean = turn;
            }
        }
        agent.Lean = lean;
        return best;
    }

    /// <summary>Moves a position so that it overlaps no other agent or obstacle.</summary>
    internal Vector2 KeepApart(Agent agent, Vector2 place)
    {
        float radius = agent.Radius;
        for (int i = Crowd.Near(0, place, radius, 0); i < agents.Count; i = Crowd.Near(i + 1, place, radius, 0))
        {
            var other = agents[i];
            if (ReferenceEquals(other, agent) || other.Priority > agent.Priority) continue;
            float reach = radius + other.Radius;
            var away = place - other.Place;
            float gap = away.Length();
            if (gap >= reach) continue;
            var aside = agent.Id < other.Id ? Vector2.UnitX : -Vector2.UnitX; // For two agents at the same place.
            var way = gap > 0.001f ? away / gap : aside;
            place += way * ((reach - gap) * ShareOf(agent, other));
        }
        foreach (var obstacle in obstacles)
            if (!ReferenceEquals(obstacle.Object, agent.Object)) place += obstacle.Footprint.PushOut(place, radius);
        return place;
    }

    /// <summary>Whether another agent stands directly in front, in the given direction.</summary>
    internal bool IsBlocked(Agent agent, Vector2 way)
    {
        foreach (var other in agents)
        {
            float reach = agent.Radius + other.Radius;
            var offset = other.Place - agent.Place;
            float distance = offset.Length();
            if (distance < reach + 0.1f && Vector2.Dot(offset, way) > distance * 0.7f) return true;
        }
        return false;
    }

    void BlockObstacles(Agent walker)
    {
        blockers.Clear();
        foreach (var obstacle in obstacles)
            if (!ReferenceEquals(obstacle.Object, walker.Object)) blockers.Add(obstacle.Footprint.Grown(walker.Radius));
    }

    /// <summary>Share of a detour that an agent takes when it meets another one.</summary>
    static float ShareOf(Agent agent, Agent other)
    {
        if (other.Priority < agent.Priority) return 1;
        if (agent.Walking == other.Walking) return 0.5f;
        return agent.Walking ? 0.8f : 0.2f;
    }
}
