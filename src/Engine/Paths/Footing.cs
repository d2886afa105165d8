namespace Fablemarch.Engine;

/// <summary>Where agents had best stand: within reach of their foes, and so that a spectator who looks along z sees them all.</summary>
public sealed class Footing
{
    /// <summary>How many metres anybody walks lest he be hidden altogether, stand off the field, stand where another
    /// does, or strike from a quarter turn away from where he likes to.</summary>
    const float HiddenCost = 18, OutsideCost = 24, TakenCost = 50, AstrayCost = 2.2f;

    /// <summary>What a new place must be better by: nobody wavers between two.</summary>
    const float Gain = 0.5f;

    const float Leeway = 0.05f;

    readonly List<Agent> agents;
    readonly List<Obstacle> obstacles;
    readonly List<(Vector2 Claim, float Radius)> near = new(32);
    readonly List<(Vector2 Place, float Reach)> foes = new(8);

    internal Footing(List<Agent> agents, List<Obstacle> obstacles) => (this.agents, this.obstacles) = (agents, obstacles);

    /// <summary>How far an agent hides those behind him, in widths of his own; 0 where nobody looks on.</summary>
    public float Depth { get; set; }

    /// <summary>How far before the middle of all agents the spectator is thought to be: at the sides he looks past them at a slant.</summary>
    public float Distance { get; set; } = float.PositiveInfinity;

    /// <summary>Whether a place belongs to the field; without it any does.</summary>
    public Func<Vector3, bool>? IsOnField { get; set; }

    /// <summary>From which side of its foe an agent will strike, as a direction of length 1.</summary>
    /// <param name="kept">What it has chosen before.</param>
    internal Vector2 Side(Agent agent, Vector2 foe, Vector2? kept)
    {
        const int Tries = 21;
        const float WidestTurn = MathF.PI / 10, Stride = 0.7f, Room = 0.15f; // A gap that only just fits is never got into.
        var middle = Middle();
        var away = agent.Place - foe;
        float distance = away.Length(), reach = agent.Reach, turn = MathF.Min(WidestTurn, Stride / reach);
        var straight = away / distance;
        FindNear(agent, foe, reach, agent.Radius + Room, middle);
        var (best, least) = kept is { } side ? (side, Cost(side) - Gain) : (straight, float.MaxValue);
        for (int i = 0; i < Tries; i++)
        {
            side = Paths.Turned(straight, Paths.Fanned(i, turn));
            if (Way(side) >= least) break; // The rest are farther still.
            if (Cost(side) is var cost && cost < least) (best, least) = (side, cost);
        }
        return best;

        float Cost(Vector2 side) => Way(side) + Trouble(agent, foe + side * reach, agent.Radius + Room, middle);

        // Straight to what is seen of the ring from here, and along it to the rest.
        float Way(Vector2 side)
        {
            float beyond = MathF.Acos(Math.Clamp(Vector2.Dot(side, straight), -1, 1)) - MathF.Acos(reach / distance);
            return beyond <= 0 ? Vector2.Distance(away, side * reach) : MathF.Sqrt(distance * distance - reach * reach) + beyond * reach;
        }
    }

    /// <summary>A place a step away where it hides less and is less hidden; none when it stands well, or as well as it can.</summary>
    internal Vector2? Aside(Agent agent)
    {
        const int Ways = 12;
        const float Effort = 0.5f, Farthest = 1.5f;
        var middle = Middle();
        Vector2? best = null;
        float radius = agent.Radius - Leeway;
        FindNear(agent, agent.Place, Farthest, radius, middle);
        float least = Trouble(agent, agent.Place, radius, middle) - Gain;
        if (least <= 0) return null;
        FindFoes(agent);
        foreach (float far in (ReadOnlySpan<float>)[0.4f, 0.9f, Farthest])
            for (int i = 0; i < Ways && far * Effort < least; i++)
            {
                var place = agent.Place + Paths.Turned(Vector2.UnitX, i * MathF.Tau / Ways) * far;
                if (!KeepsFoes(agent, place)) continue;
                if (Trouble(agent, place, radius, middle) + far * Effort is var cost && cost < least) (best, least) = (place, cost);
            }
        return best;
    }

    /// <summary>No blow, of its own or at it, is to miss for the sake of the picture.</summary>
    internal bool KeepsReach(Agent agent, Vector2 place)
    {
        FindFoes(agent);
        return KeepsFoes(agent, place);
    }

    /// <summary>Who strikes at it from where he stands.</summary>
    void FindFoes(Agent agent)
    {
        foes.Clear();
        foreach (var other in agents)
            if (ReferenceEquals(other.Foe, agent.Object) && !other.Walking) foes.Add((other.Place, other.Reach));
    }

    bool KeepsFoes(Agent agent, Vector2 place)
    {
        if (agent.Foe != null && Leaves(agent.Foe.Transform.Position.OnGround(), agent.Reach)) return false;
        foreach (var (stand, reach) in foes)
            if (Leaves(stand, reach)) return false;
        return true;

        bool Leaves(Vector2 other, float reach) => Vector2.Distance(place, other) > MathF.Max(reach - Leeway, Vector2.Distance(agent.Place, other));
    }

    Vector2 Middle()
    {
        Vector2 least = new(float.MaxValue), most = new(float.MinValue);
        foreach (var agent in agents) (least, most) = (Vector2.Min(least, agent.Place), Vector2.Max(most, agent.Place));
        return (least + most) / 2;
    }

    /// <summary>PERF: who could be in the way at any of the places that are compared is found once, not for each of them.</summary>
    void FindNear(Agent agent, Vector2 place, float around, float radius, Vector2 middle)
    {
        const float Hair = 0.01f;
        // A little more than the slant anywhere near that place.
        float slant = (MathF.Abs(place.X - middle.X) + around) / MathF.Max(1, Distance + place.Y - around - middle.Y);
        near.Clear();
        foreach (var other in agents)
        {
            if (ReferenceEquals(other, agent) || (ReferenceEquals(other.Object, agent.Foe) ? other.Place : other.Claim) is not { } claim) continue;
            float width = radius + other.Radius, deep = MathF.Max(width, Depth * 2 * MathF.Max(agent.Radius, other.Radius));
            if (MathF.Abs(claim.Y - place.Y) < around + deep + Hair && MathF.Abs(claim.X - place.X) < around + width + slant * deep + Hair)
                near.Add((claim, other.Radius));
        }
    }

    /// <summary>What is wrong with a place, in metres that it is worth walking.</summary>
    float Trouble(Agent agent, Vector2 place, float radius, Vector2 middle)
    {
        float slant = (place.X - middle.X) / MathF.Max(1, Distance + place.Y - middle.Y);
        float trouble = IsOnField?.Invoke(place.AtHeight(0)) == false ? OutsideCost : 0;
        if (agent.Home != default && agent.Foe != null && place - agent.Foe.Transform.Position.OnGround() is var side && side != default)
            trouble += AstrayCost * (agent.Home.Length() - Vector2.Dot(Vector2.Normalize(side), agent.Home));
        foreach (var obstacle in obstacles)
            if (!ReferenceEquals(obstacle.Object, agent.Object) && obstacle.Footprint.Distance(place) < radius) trouble += TakenCost;
        foreach (var (claim, otherRadius) in near)
        {
            var offset = claim - place;
            float width = radius + otherRadius, aside = MathF.Abs(offset.X - slant * offset.Y) / width;
            if (offset.Length() < width) trouble += TakenCost;
            if (aside >= 1) continue;
            float behind = MathF.Abs(offset.Y), shadow = Depth * 2 * (offset.Y > 0 ? agent.Radius : otherRadius);
            if (behind < shadow) trouble += HiddenCost * (1 - aside) * (1 - behind / shadow);
        }
        return trouble;
    }
}
