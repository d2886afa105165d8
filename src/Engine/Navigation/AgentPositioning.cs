namespace Fablemarch.Engine;

/// <summary>Where agents had best stand: within reach of their foes, and so that a spectator who looks along z sees them all.</summary>
public sealed class AgentPositioning
{
    /// <summary>How many metres anybody walks lest he stand off the field, or strike from a quarter turn away from where he likes to.</summary>
    const float OutsideCost = 24, AstrayCost = 2.2f;

    /// <summary>What a new place must be better by: nobody wavers between two.</summary>
    const float Gain = 0.5f;

    const float Leeway = 0.05f;

    /// <summary>PERF: the directions of a step aside are the same for all agents.</summary>
    readonly Vector2[] stepsAside = [.. Enumerable.Range(0, 12).Select(static i => AgentNavigation.Turned(Vector2.UnitX, i * MathF.Tau / 12))];

    readonly List<Agent> agents;
    readonly List<Obstacle> obstacles;
    readonly Crowd crowd;
    readonly ClaimedPlaces near = new();
    readonly List<(Vector2 Place, float Farthest)> foes = new(8);

    internal AgentPositioning(List<Agent> agents, List<Obstacle> obstacles, Crowd crowd) =>
        (this.agents, this.obstacles, this.crowd) = (agents, obstacles, crowd);

    /// <summary>How far an agent hides those behind him, in widths of his own; 0 where nobody looks on.</summary>
    public float Depth { get; set; }

    /// <summary>How far before the middle of all agents the spectator is thought to be: at the sides he looks past them at a slant.</summary>
    public float Distance { get; set; } = float.PositiveInfinity;

    /// <summary>Whether a place belongs to the field; without it any does.</summary>
    public Func<Vector3, bool>? IsOnField { get; set; }

    /// <summary>Two who both have left the field: the better sides of each lie ahead of the other, and so they would walk on for ever.</summary>
    internal bool AreAstray(Vector2 one, Vector2 other) => IsOnField is { } isOn && !isOn(one.AtHeight(0)) && !isOn(other.AtHeight(0));

    /// <summary>From which side of its foe an agent will strike, as a direction of length 1.</summary>
    /// <param name="kept">What it has chosen before.</param>
    internal Vector2 Side(Agent agent, Vector2 foe, Vector2? kept)
    {
        const int Tries = 21;
        const float WidestTurn = MathF.PI / 10, Stride = 0.7f, Room = 0.15f; // A gap that only just fits is never got into.
        var middle = crowd.Middle();
        var away = agent.Place - foe;
        float distance = away.Length(), reach = agent.Reach, turn = MathF.Min(WidestTurn, Stride / reach);
        var straight = away / distance;
        FindNear(agent, foe, reach, agent.Radius + Room, middle);
        var (best, least) = kept is { } side ? (side, Cost(side, Way(side), float.MaxValue) - Gain) : (straight, float.MaxValue);
        for (int i = 0; i < Tries; i++)
        {
            side = AgentNavigation.Turned(straight, AgentNavigation.Fanned(i, turn));
            float way = Way(side);
            if (way >= least) break; // The rest are farther still.
            if (Cost(side, way, least) is var cost && cost < least) (best, least) = (side, cost);
        }
        return best;

        float Cost(Vector2 side, float way, float most) => way + Trouble(agent, foe + side * reach, agent.Radius + Room, middle, most);

        // Straight to what is seen of the ring from here, and along it to the rest.
        float Way(Vector2 side)
        {
            float beyond = MathF.Acos(Math.Clamp(Vector2.Dot(side, straight), -1, 1)) - MathF.Acos(reach / distance);
            return beyond <= 0 ? Vector2.Distance(away, side * reach) : MathF.Sqrt(distance * distance - reach * reach) + beyond * reach;
        }
    }

    /// <summary>A place a step away where it hides less and is less hidden; none when it stands well, or as well as it can.</summary>
    internal Vector2? FindClearerPlace(Agent agent)
    {
        const float Effort = 0.5f, Farthest = 1.5f;
        var middle = crowd.Middle();
        Vector2? best = null;
        float radius = agent.Radius - Leeway;
        FindNear(agent, agent.Place, Farthest, radius, middle);
        float least = Trouble(agent, agent.Place, radius, middle, float.MaxValue) - Gain;
        if (least <= 0) return null;
        FindFoes(agent);
        foreach (float far in (ReadOnlySpan<float>)[0.4f, 0.9f, Farthest])
            for (int i = 0; i < stepsAside.Length && far * Effort < least; i++)
            {
                var place = agent.Place + stepsAside[i] * far;
                if (KeepsFoes(place) && Trouble(agent, place, radius, middle, least) + far * Effort is var cost && cost < least) (best, least) = (place, cost);
            }
        return best;
    }

    /// <summary>No blow, of its own or at it, is to miss for the sake of the picture.</summary>
    internal bool KeepsReach(Agent agent, Vector2 place)
    {
        FindFoes(agent);
        return KeepsFoes(place);
    }

    /// <summary>Whom it strikes at, who strikes at it from where he stands, and how far it may be from each.</summary>
    void FindFoes(Agent agent)
    {
        foes.Clear();
        if (agent.Foe != null) Add(agent.Foe.Transform.Position.OnGround(), agent.Reach);
        for (int i = crowd.Striking(0, agent.Object); i < agents.Count; i = crowd.Striking(i + 1, agent.Object)) Add(agents[i].Place, agents[i].Reach);

        void Add(Vector2 foe, float reach) => foes.Add((foe, MathF.Max(reach - Leeway, Vector2.Distance(agent.Place, foe))));
    }

    bool KeepsFoes(Vector2 place)
    {
        foreach (var (foe, farthest) in foes)
            if (Vector2.Distance(place, foe) > farthest) return false;
        return true;
    }

    /// <summary>PERF: who could be in the way at any of the places that are compared is found once, not for each of them.</summary>
    void FindNear(Agent agent, Vector2 place, float around, float radius, Vector2 middle)
    {
        // A little more than the slant anywhere near that place.
        float slant = (MathF.Abs(place.X - middle.X) + around) / MathF.Max(1, Distance + place.Y - around - middle.Y);
        int foe = agent.Foe.OrNull()?.Get<Agent>()?.Slot ?? -1; // It will stand where it is, wherever it is going.
        near.Clear();
        for (int i = Next(0); i < agents.Count; i = Next(i + 1))
            if (!ReferenceEquals(agents[i], agent) && (i == foe ? agents[i].Place : agents[i].Claim) is { } claim) near.Add(claim, agents[i].Radius);

        int Next(int from)
        {
            int next = crowd.Claiming(from, place, around, radius, Depth * 2, Depth * 2 * agent.Radius, slant);
            return from <= foe && foe < next ? foe : next;
        }
    }

    /// <summary>What is wrong with a place, in metres that it is worth walking; if that is no less than the most, it may be more still.</summary>
    float Trouble(Agent agent, Vector2 place, float radius, Vector2 middle, float most)
    {
        float slant = (place.X - middle.X) / MathF.Max(1, Distance + place.Y - middle.Y);
        float trouble = IsOnField?.Invoke(place.AtHeight(0)) == false ? OutsideCost : 0;
        if (agent.Home != default && agent.Foe != null && place - agent.Foe.Transform.Position.OnGround() is var side && side != default)
            trouble += AstrayCost * (agent.Home.Length() - Vector2.Dot(Vector2.Normalize(side), agent.Home));
        foreach (var obstacle in obstacles)
            if (!ReferenceEquals(obstacle.Object, agent.Object) && obstacle.Footprint.Distance(place) < radius) trouble += ClaimedPlaces.TakenCost;
        return near.Trouble(trouble, most, place, radius, Depth * 2, Depth * 2 * agent.Radius, slant);
    }
}
