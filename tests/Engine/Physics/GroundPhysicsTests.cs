/*
 * Checks sweeps, lines of sight, moving bodies and triggers on colliders that lie in the plane of
 * x and z. Circle and Put build the scene; queries then fill a list of hits, while the tests of
 * motion run the loop for a second and look at positions or at the names that Toucher noted.
 * Circles have a radius of 0.5, from which the expected distances follow.
 */
namespace Fablemarch.Engine.Tests;

public sealed class GroundPhysicsTests : Bed
{
    [Test]
    public void Sweep_finds_colliders_nearest_first()
    {
        var far = Circle("Far", 5, 0);
        var box = Put(New<Collider>("Box"), 3, 0.9f);
        box.Size = new Vector2(1, 1);
        var self = Circle("Self", 0, 0);
        var off = Circle("Off", 2, 0);
        off.Enabled = false;
        Circle("Beside", 3, -1.5f);
        Circle("Behind", -2, 0);

        var hits = new List<Hit>();
        Loop.Physics.Sweep(new Vector3(0, 1, 0), new Vector3(9, 0, 0), radius: 0.5f, length: 4.5f, hits);
        Assert.That(hits.Select(hit => hit.Owner.Name), Is.EqualTo(new[] { "Self", "Box", "Far" }));
        // The swept circle meets the box at its corner (2.5, 0.4), when its centre is √(0.5² −
        // 0.4²) = 0.3 short of it in x, at 2.2. Far follows at 5 − 0.5 − 0.5 = 4, and Self
        // overlaps the start.
        Assert.That(hits.Select(hit => hit.Distance),
            Is.EqualTo(new[] { 0, 2.5f - MathF.Sqrt(0.25f - 0.16f), 4 }).Within(1e-4f));

        self.Object.Layer = Loop.Layers.Add("hero");
        // The list still holds three hits here; Single passes only because Sweep drops them.
        Loop.Physics.Sweep(default, Vector3.UnitX, 0.5f, 9, hits, Loop.Layers.Mask("hero"));
        Assert.That(hits.Single().Collider == self);
        Assert.That(far != null);
    }

    [Test]
    public void Line_of_sight_passes_over_objects_lower_than_it()
    {
        Circle("Near", 0, 0);
        Circle("Tall", 0, 4);
        Circle("Beside", 3, 2);
        var hits = new List<Hit>();
        string Seen(Vector3 from, Vector3 to, float height)
        {
            Loop.Physics.Look(from, Vector3.Normalize(to - from), height, hits);
            return string.Join(" ", hits.Select(hit => hit.Owner.Name));
        }
        // The line falls 5 over 9 units of z. Where it leaves Near, at z = 0.5, it is still 1.94
        // high and so above 1.8; where it enters, it is 2.5 high and so below 3.
        Assert.That(Seen(new(0, 5, -5), new(0, 0, 4), 1.8f), Is.EqualTo("Tall"),
            "the line passes above the first collider");
        Assert.That(Seen(new(0, 5, -5), new(0, 0, 4), 3), Is.EqualTo("Near Tall"));
        Assert.That(Seen(new(3, 9, 2), new(3, 0, 2), 2), Is.EqualTo("Beside"), "from straight above");
        Assert.That(hits[0].Distance, Is.EqualTo(7).Within(1e-3f));
        Assert.That(Seen(new(0, 5, -5), new(0, 9, 4), 2), Is.Empty, "the line points upwards");
    }

    [Test]
    public void Collider_follows_scale_and_rotation()
    {
        var box = Put(New<Collider>("Box"), 0, 0);
        box.Size = new Vector2(4, 1);
        box.Transform.LocalEuler = new Vector3(0, 90, 0);
        box.Transform.LocalScale = new Vector3(2, 1, 3);
        // The size is scaled first, to 8 by 3, and the quarter turn then swaps the two. Y of the
        // bounds is the extent along z.
        Assert.That(box.Bounds.X, Is.EqualTo(3).Within(1e-4f));
        Assert.That(box.Bounds.Y, Is.EqualTo(8).Within(1e-4f));
        Assert.That(box.Footprint.Closest(new Vector2(0, 9)).Y, Is.EqualTo(4).Within(1e-4f));

        box.Transform.LocalScale = new Vector3(0.001f);
        Assert.That(box.Footprint.Distance(new Vector2(1, 0)), Is.EqualTo(0.9995f).Within(1e-6f));
    }

    [Test]
    public void Fast_body_stops_at_a_wall_and_slides_along_it()
    {
        var wall = Put(New<Collider>("Wall"), 2, 0);
        wall.Size = new Vector2(0, 50);
        var body = Circle("Charger", 0, 0).Object.Add<Body>();
        // At this speed the body covers 2 units in a step of 0.02 s and the wall has no thickness,
        // so a test at the end of each step alone would miss it.
        body.Velocity = new Vector3(100, 0, 5);
        Seconds(1);
        Assert.That(body.Transform.Position.X, Is.EqualTo(1.5f).Within(0.01f));
        Assert.That(body.Transform.Position.Z, Is.EqualTo(5).Within(0.1f));

        body.Kinematic = true;
        var stood = body.Transform.Position;
        Seconds(1);
        Assert.That(body.Transform.Position, Is.EqualTo(stood));
    }

    [Test]
    public void Trigger_reports_each_contact_and_may_destroy_itself_at_the_first()
    {
        var shot = Circle("Shot", 0, 0);
        shot.Trigger = true;
        shot.Object.Add<Body>().Velocity = new Vector3(10, 0, 0);
        var toucher = shot.Object.Add<Toucher>();
        toucher.Said = Calls;
        Circle("One", 3, 0);
        Circle("Two", 3, 0.1f);
        Circle("Three", 6, 0);
        Seconds(1);
        Assert.That(Calls.Distinct(), Is.EqualTo(new[] { "One", "Two", "Three" }));
        Assert.That(Calls.Count(name => name == "Three"), Is.EqualTo(10).Within(1), "2 m at 10 m/s are 10 steps");

        Calls.Clear();
        toucher.Once = true;
        shot.Transform.Position = Vector3.Zero;
        Seconds(1);
        // Contact with Two begins only about 0.005 units after that with One and can fall into the
        // same step, yet the destroyed shot must not report it.
        Assert.That(JoinCalls(), Is.EqualTo("One"));
        // The variable still holds its reference; the comparison is true because a destroyed
        // component counts as equal to null.
        Assert.That(shot == null);
    }

    public sealed class Toucher : Component
    {
        public bool Once;
        public List<string>? Said;

        protected override void OnTouch(Collider other)
        {
            Said!.Add(other.Object.Name);
            if (Once) Object.DestroyNow();
        }
    }

    static Collider Circle(string name, float x, float z)
    {
        var circle = Put(New<Collider>(name), x, z);
        circle.Radius = 0.5f;
        return circle;
    }

    static Collider Put(Collider collider, float x, float z)
    {
        collider.Transform.Position = new Vector3(x, 0, z);
        return collider;
    }
}
