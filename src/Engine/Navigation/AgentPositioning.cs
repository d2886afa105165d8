namespace Fablemarch.Engine;

/// <summary>
/// Chooses where agents stand: within reach of their foes, and so that a viewer who looks along z can see all of them.
/// </summary>
public sealed class AgentPositioning
{
    /// <summary>
    /// OutsideCost is the cost of a place outside the field, AstrayCost that of a place a quarter turn away from the
    /// side of the foe that the agent prefers. Both are metres of detour that an agent accepts to avoid such a place.
    /// </summary>
    const float OutsideCost = 24, AstrayCost = 2.2f;

    /// <summary>
    /// Number of metres by which a new place must be better than the current one. It keeps agents from moving back and
    /// forth between two places.
    /// </summary>
    const float LeastImprovement = 0.5f;

    // Metres by which agents may overlap, and by which they must be nearer to a foe than their reach.
    const float Tolerance = 0.05f;

    /// <summary>Directions in which an agent can step aside. PERF: computed once for all agents.</summary>
    readonly Vector2[] stepsAside = [.. Enumerable.Range(0, 12)
        .Select(static i => AgentNavigation.Turned(Vector2.UnitX, i * MathF.Tau / 12))];

    readonly List<Agent> agents;
    readonly List<Obstacle> obstacles;
    readonly Crowd crowd;
    readonly ClaimedPlaces near = new();
    readonly List<(Vector2 Place, float Farthest)> foes = new(8);

    internal AgentPositioning(List<Agent> agents, List<Obstacle> obstacles, Crowd crowd)
    {
        this.agents = agents;
        this.obstacles = obstacles;
        this.crowd = crowd;
    }

    /// <summary>
    /// Length of the area that an agent hides behind it, relative to its own width; 0 if there is no viewer.
    /// </summary>
    public float Depth { get; set; }

    /// <summary>
    /// Distance of the viewer from the centre of all agents. Agents at the sides are seen at an angle.
    /// </summary>
    public float Distance { get; set; } = float.PositiveInfinity;

    /// <summary>Whether a position is on the battlefield. Null if every position is.</summary>
    public Func<Vector3, bool>? IsOnField { get; set; }

    /// <summary>
    /// Whether two places are both outside the field. An agent and its foe there fight from any side: if each looked
    /// for a better side, both would walk on forever.
    /// </summary>
    internal bool AreAstray(Vector2 one, Vector2 other) =>
        IsOnField is { } isOn && !isOn(one.AtHeight(0)) && !isOn(other.AtHeight(0));

    /// <summary>
    /// Direction, of length 1, from the foe to the side from which an agent will attack. The side chosen before (kept)
    /// is replaced only by a clearly better one.
    /// </summary>
    /// <param name="kept">The side that it has chosen before.</param>
    internal Vector2 Side(Agent agent, Vector2 foe, Vector2? kept)
    {
        const int SideCount = 21; // Number of places around the foe that are compared.
        // Largest angle in radians between two places around the foe that are compared, as seen from the foe.
        const float MaxTurn = MathF.PI / 10;
        // Largest distance in metres between two places around the foe that are compared.
        const float PlaceDistance = 0.7f;
        // Metres that are added to the agent's radius, so that it never gets into a gap that only just fits.
        const float SpareRoom = 0.15f;
        var middle = crowd.Middle();
        var away = agent.Place - foe;
        float distance = away.Length(), reach = agent.Reach, turn = MathF.Min(MaxTurn, PlaceDistance / reach);
        var straight = away / distance;
        FindNear(agent, foe, reach, agent.Radius + SpareRoom, middle);
        var (best, least) = kept is { } side
            ? (side, Cost(side, Way(side), float.MaxValue) - LeastImprovement)
            : (straight, float.MaxValue);
        for (int i = 0; i < SideCount; i++)
        {
            side = AgentNavigation.Turned(straight, AgentNavigation.Fanned(i, turn));
            float way = Way(side);
            if (way >= least) break; // All others are farther away.
            float cost = Cost(side, way, least);
            if (cost < least) (best, least) = (side, cost);
        }
        return best;

        float Cost(Vector2 side, float way, float most) =>
            way + Trouble(agent, foe + side * reach, agent.Radius + SpareRoom, middle, most);

        // Length of the way: straight to the visible part of the circle around the foe, and along the circle to the
        // rest.
        float Way(Vector2 side)
        {
            float beyond = MathF.Acos(Math.Clamp(Vector2.Dot(side, straight), -1, 1)) - MathF.Acos(reach / distance);
            if (beyond <= 0) return Vector2.Distance(away, side * reach);
            return MathF.Sqrt(distance * distance - reach * reach) + beyond * reach;
        }
    }

    /// <summary>
    /// A place nearby where the agent hides others less and is less hidden. Null if there is no better one.
    /// </summary>
    internal Vector2? FindClearerPlace(Agent agent)
    {
        const float WayCost = 0.5f; // Cost of each metre that the agent steps aside.
        const float MaxStep = 1.5f; // Largest distance in metres that the agent steps aside.
        var middle = crowd.Middle();
        Vector2? best = null;
        float radius = agent.Radius - Tolerance;
        FindNear(agent, agent.Place, MaxStep, radius, middle);
        float least = Trouble(agent, agent.Place, radius, middle, float.MaxValue) - LeastImprovement;
        if (least <= 0) return null;
        FindFoes(agent);
        foreach (float far in (ReadOnlySpan<float>)[0.4f, 0.9f, MaxStep])
            for (int i = 0; i < stepsAside.Length && far * WayCost < least; i++)
            {
                var place = agent.Place + stepsAside[i] * far;
                if (!KeepsFoes(place)) continue;
                float cost = Trouble(agent, place, radius, middle, least) + far * WayCost;
                if (cost < least) (best, least) = (place, cost);
            }
        return best;
    }

    /// <summary>
    /// Whether an agent that steps aside to a place still reaches its foe, and its attackers still reach it. A step for
    /// the viewer's sake must not make a blow miss.
    /// </summary>
    internal bool KeepsReach(Agent agent, Vector2 place)
    {
        FindFoes(agent);
        return KeepsFoes(place);
    }

    /// <summary>
    /// Collects the agent's foe and its attackers, each with the greatest distance at which they can still fight.
    /// </summary>
    void FindFoes(Agent agent)
    {
        foes.Clear();
        if (agent.Foe != null) Add(agent.Foe.Transform.Position.OnGround(), agent.Reach);
        for (int i = crowd.Striking(0, agent.Object); i < agents.Count; i = crowd.Striking(i + 1, agent.Object))
            Add(agents[i].Place, agents[i].Reach);

        void Add(Vector2 foe, float reach) =>
            foes.Add((foe, MathF.Max(reach - Tolerance, Vector2.Distance(agent.Place, foe))));
    }

    /// <summary>Whether all foes of an agent can still reach it at a place.</summary>
    bool KeepsFoes(Vector2 place)
    {
        foreach (var (foe, farthest) in foes)
            if (Vector2.Distance(place, foe) > farthest) return false;
        return true;
    }

    /// <summary>
    /// Collects the other agents that can affect any of the places that are compared next. PERF: done once and not for
    /// each place.
    /// </summary>
    void FindNear(Agent agent, Vector2 place, float around, float radius, Vector2 middle)
    {
        // Slightly more than the slant at any place nearby.
        float slant = (MathF.Abs(place.X - middle.X) + around) / MathF.Max(1, Distance + place.Y - around - middle.Y);
        // The foe counts as standing still, even if it has a destination.
        int foe = agent.Foe.OrNull()?.Get<Agent>()?.Slot ?? -1;
        near.Clear();
        for (int i = Next(0); i < agents.Count; i = Next(i + 1))
            if (!ReferenceEquals(agents[i], agent) && (i == foe ? agents[i].Place : agents[i].Claim) is { } claim)
                near.Add(claim, agents[i].Radius);

        int Next(int from)
        {
            int next = crowd.Claiming(from, place, around, radius, Depth * 2, Depth * 2 * agent.Radius, slant);
            return from <= foe && foe < next ? foe : next;
        }
    }

    /// <summary>
    /// Total cost of a place, as metres of detour that an agent accepts to avoid it. Stops adding once the sum reaches
    /// <paramref name="most"/>.
    /// </summary>
    float Trouble(Agent agent, Vector2 place, float radius, Vector2 middle, float most)
    {
        float slant = (place.X - middle.X) / MathF.Max(1, Distance + place.Y - middle.Y);
        float trouble = IsOnField?.Invoke(place.AtHeight(0)) == false ? OutsideCost : 0;
        if (agent.Home != default && agent.Foe != null && place - agent.Foe.Transform.Position.OnGround() is var side
            && side != default)
        {
            trouble += AstrayCost * (agent.Home.Length() - Vector2.Dot(Vector2.Normalize(side), agent.Home));
        }
        foreach (var obstacle in obstacles)
            if (!ReferenceEquals(obstacle.Object, agent.Object) && obstacle.Footprint.Distance(place) < radius)
                trouble += ClaimedPlaces.TakenCost;
        return near.Trouble(trouble, most, place, radius, Depth * 2, Depth * 2 * agent.Radius, slant);
    }
}
