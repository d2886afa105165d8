/*
 * Draws random shapes, points and directions and holds the results of Sweep, PushOut, Closest and
 * Touches against what Distance tells. The tests thus rely on Distance being right, and on it
 * being 0 inside a shape. Any and Point make the input from one shared dice, so an added or
 * removed draw changes the rounds after it.
 */
namespace Fablemarch.Engine.Tests;

/// <summary>Compares the exact calculations with slow ones that use only the distance to a point.</summary>
public sealed class FootprintTests
{
    readonly VisualDice dice = new(11);

    [Test]
    public void Sweep_stops_at_the_edge_of_the_shape()
    {
        for (int round = 0; round < 2000; round++)
        {
            var shape = Any();
            var from = Point(6);
            // The small offset keeps a drawn point of (0, 0) from being normalized to NaN.
            var way = Vector2.Normalize(Point(1) + new Vector2(1e-3f, 0));
            float width = dice.Between(0, 1), length = dice.Between(0, 10);

            // Moving on by the free distance never crosses the edge and ends at it.
            float walked = 0;
            // If the start already lies within the width of the shape, nothing is added and walked
            // stays 0, which is then the distance expected of Sweep.
            for (int i = 0; i < 500 && walked <= length; i++)
                walked += shape.Distance(from + way * walked) - width is > 0 and var free ? free : 0;

            float? swept = shape.Sweep(from, way, length, width);
            if (swept is { } distance) Assert.That(distance, Is.EqualTo(walked).Within(0.02f), $"round {round}");
            else Assert.That(walked, Is.GreaterThan(length - 0.02f), $"round {round}");
        }
    }

    [Test]
    public void Push_out_leads_to_the_edge_and_the_closest_point_lies_on_it()
    {
        for (int round = 0; round < 2000; round++)
        {
            var shape = Any();
            var point = Point(3);
            var free = point + shape.PushOut(point, 0);
            if (shape.Distance(point) > 0) Assert.That(free, Is.EqualTo(point));
            // Shrinking the shape leaves 0.01 for rounding. That works because Any draws a radius
            // of at least 0.1.
            Assert.That(shape.Grown(-0.01f).Distance(free), Is.GreaterThan(0), $"round {round}: outside");
            Assert.That(shape.Closest(point), Is.EqualTo(point).Or.Matches<Vector2>(closest =>
                MathF.Abs(Vector2.Distance(closest, point) - shape.Distance(point)) < 1e-3f
                && shape.Distance(closest) < 1e-3f), $"round {round}");
        }
    }

    [Test]
    public void Two_shapes_touch_when_a_point_of_one_lies_in_the_other()
    {
        int touching = 0;
        for (int round = 0; round < 500; round++)
        {
            var (one, other) = (Any(), Any());
            float gap = float.MaxValue; // Determined by testing points on a grid.
            for (float x = -6; x <= 6; x += 0.1f)
                for (float y = -6; y <= 6; y += 0.1f)
                    gap = MathF.Min(gap, MathF.Max(one.Distance(new(x, y)), other.Distance(new(x, y))));
            // Within the grid, no point is farther than √(0.05² + 0.05²) ≈ 0.071 from a tested
            // one, so shapes that share a point there give a gap of at most that. Above 0.08 they
            // are apart; in between the grid cannot tell, and nothing is checked.
            if (gap == 0) Assert.That(one.Touches(other) && other.Touches(one), $"round {round}");
            else if (gap > 0.08f) Assert.That(!one.Touches(other) && !other.Touches(one), $"round {round}");
            touching += gap == 0 ? 1 : 0;
        }
        Assert.That(touching, Is.InRange(100, 400), "both results occurred");
    }

    Footprint Any()
    {
        float turn = dice.Between(0, 7);
        // Zero extents give a circle, one extent a line with round ends, and two a box with round
        // corners.
        var half = dice.Below(3) switch
        {
            0 => Vector2.Zero,
            1 => new Vector2(dice.Between(0.1f, 2), 0),
            _ => new Vector2(dice.Between(0.1f, 2), dice.Between(0.1f, 2))
        };
        return new Footprint(Point(3), new Vector2(MathF.Cos(turn), MathF.Sin(turn)), half, dice.Between(0.1f, 1));
    }

    Vector2 Point(float reach) => new(dice.Between(-reach, reach), dice.Between(-reach, reach));
}
