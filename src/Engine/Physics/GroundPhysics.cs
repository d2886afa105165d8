using System.Runtime.InteropServices;

namespace Fablemarch.Engine;

/// <summary>
/// Two-dimensional physics on the ground: moves bodies, reports overlapping colliders and answers queries. Results
/// don't depend on the order in which colliders were added.
/// </summary>
public sealed class GroundPhysics
{
    readonly List<Collider> colliders = new(64);
    readonly List<Body> bodies = new(64);
    readonly List<(Collider Collider, Footprint Place)> solids = new(64);
    readonly List<(Collider One, Collider Other)> touches = new(64);
    readonly int[] ignored = new int[32];

    /// <summary>Disables collisions between the colliders of two layers.</summary>
    public void Ignore(int layer, int other)
    {
        ignored[layer] |= 1 << other;
        ignored[other] |= 1 << layer;
    }

    /// <summary>Finds all colliders that overlap a circle.</summary>
    public void Overlap(Vector3 centre, float radius, List<Collider> found, int layers = Layers.All)
    {
        found.Clear();
        var place = centre.OnGround();
        foreach (var collider in colliders)
            if (IsInLayers(collider, layers) && collider.Footprint.Distance(place) <= radius) found.Add(collider);
    }

    /// <summary>
    /// Finds all colliders that a moving circle meets, nearest first. Colliders that overlap the start have distance 0.
    /// With radius 0 the circle is a ray.
    /// </summary>
    public void Sweep(Vector3 from, Vector3 direction, float radius, float length, List<Hit> found,
        int layers = Layers.All)
    {
        found.Clear();
        var way = direction.OnGround();
        way = way == Vector2.Zero ? way : Vector2.Normalize(way);
        foreach (var collider in colliders)
            if (IsInLayers(collider, layers)
                && collider.Footprint.Sweep(from.OnGround(), way, length, radius) is { } distance)
            {
                Insert(found, new Hit(collider, distance));
            }
    }

    /// <summary>
    /// Finds all colliders that a ray through space passes, nearest first. Each counts as a solid with the given
    /// height.
    /// </summary>
    public void Look(Vector3 from, Vector3 direction, float height, List<Hit> found, int layers = Layers.All)
    {
        const float SmallestSlope = 1e-5f; // Parts of a direction (length 1) that are smaller count as 0.
        const float MaxDistance = 1000; // Metres after which a ray parallel to the ground ends.
        found.Clear();
        float enter = 0, leave = MaxDistance;
        if (MathF.Abs(direction.Y) > SmallestSlope)
        {
            float foot = -from.Y / direction.Y, head = (height - from.Y) / direction.Y;
            (enter, leave) = (MathF.Max(0, MathF.Min(foot, head)), MathF.Max(foot, head));
        }
        else if (from.Y < 0 || from.Y > height) return;
        if (leave < enter) return;

        // While the line is between the ground and that height, it is a way over the ground.
        float slope = direction.OnGround().Length();
        var way = slope > SmallestSlope ? direction.OnGround() / slope : Vector2.Zero;
        var start = (from + direction * enter).OnGround();
        foreach (var collider in colliders)
            if (IsInLayers(collider, layers)
                && collider.Footprint.Sweep(start, way, (leave - enter) * slope, 0) is { } distance)
            {
                Insert(found, new Hit(collider, enter + (slope > SmallestSlope ? distance / slope : 0)));
            }
    }

    internal void Add(Collider collider) => colliders.InsertByAge(collider);
    internal void Remove(Collider collider) => colliders.RemoveByAge(collider);
    internal void Add(Body body) => bodies.InsertByAge(body);
    internal void Remove(Body body) => bodies.RemoveByAge(body);

    internal void Step(float seconds)
    {
        // All bodies see the others where they were at the start of the step, so none has the advantage of being first.
        solids.Clear();
        foreach (var collider in colliders)
            if (!collider.Trigger) solids.Add((collider, collider.Footprint));
        foreach (var body in bodies)
        {
            body.NoteMove(Vector2.Zero, 0);
            if (!body.Kinematic && body.Velocity.OnGround() != Vector2.Zero)
                Move(body, body.Velocity.OnGround() * seconds);
        }

        foreach (var one in colliders)
            if (one.Object.Wants(Callback.Touch)) FindTouches(one);
        foreach (var (one, other) in touches)
            if (one.Running && other.Running) one.Object.CallComponents(Callback.Touch, other);
        touches.Clear();
    }

    void Move(Body body, Vector2 way)
    {
        float length = way.Length();
        if (body.Object.Get<Collider>() is { Trigger: false, Running: true } own) way = Slide(own, way);
        body.Transform.Position += way.AtHeight(0);
        body.NoteMove(way, length);
    }

    // Moves in pieces no longer than the body is wide, so that a fast one doesn't jump over a wall.
    Vector2 Slide(Collider own, Vector2 way)
    {
        var start = own.Footprint.Centre;
        var extent = own.Footprint.Extent;
        float reach = MathF.Min(extent.X, extent.Y);
        int pieces = Math.Clamp((int)MathF.Ceiling(way.Length() / MathF.Max(reach, 0.01f)), 1, 100);
        var place = start;
        for (int i = 0; i < pieces; i++)
        {
            place += way / pieces;
            foreach (ref readonly var solid in CollectionsMarshal.AsSpan(solids))
            {
                var push = solid.Place.PushOut(place, reach);
                if (push != Vector2.Zero && solid.Collider != own && !Ignores(own, solid.Collider)) place += push;
            }
        }
        return place - start;
    }

    void FindTouches(Collider one)
    {
        var place = one.Footprint;
        foreach (var other in colliders)
            if (!ReferenceEquals(other, one) && !Ignores(one, other) && place.Touches(other.Footprint))
                touches.Add((one, other));
    }

    bool Ignores(Collider one, Collider other) => (ignored[one.Object.Layer] >> other.Object.Layer & 1) != 0;

    static void Insert(List<Hit> found, Hit hit)
    {
        int place = found.Count;
        while (place > 0 && found[place - 1].Distance > hit.Distance) place--;
        found.Insert(place, hit);
    }

    static bool IsInLayers(Collider collider, int layers) => (layers >> collider.Object.Layer & 1) != 0;
}
