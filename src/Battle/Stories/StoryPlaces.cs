namespace Fablemarch.Battle;

/// <summary>Finds free positions for the actors of a story scene.</summary>
/// <param name="actors">Actors who have entered already.</param>
sealed class StoryPlaces(List<SceneObject> actors)
{
    /// <summary>
    /// Returns a free position near the place where the boss fell. After the battle, actors and heroes gather there.
    /// </summary>
    public Vector3 FindPlaceToRise(SceneObject actor)
    {
        const float MinDepth = 5; // Position along the z axis in front of which no actor gets up after the battle.
        const float MaxDepth = 10; // Position along the z axis behind which no actor gets up after the battle.
        var controller = BattleContext.Controller!;
        var fallen = controller.bossDiePos;
        if (BattleContext.IsOver && actors.Find(StoryDirector.IsShown) is { } partner)
            return partner.Transform.Position + new Vector3(VictoryPlaces.Between(partner, actor), 0, 0);
        // In the middle of the body, so that no hero beside it must run past it.
        if (controller.Ending.BodyOnView is { } body && VictoryPlaces.MeasureLying(body) is var (low, high))
            fallen.X = (low.X + high.X) / 2;
        float depth = BattleContext.IsOver ? Math.Clamp(fallen.Z, MinDepth, MaxDepth) : StoryDirector.SectionMiddle;
        return FindFree(fallen, actor, depth);
    }

    /// <summary>
    /// Returns a free position for an actor near the given one, at which the actor neither hides other units nor is
    /// hidden.
    /// </summary>
    /// <param name="depth">Smallest position along z.</param>
    public Vector3 FindFree(Vector3 place, SceneObject actor, float depth)
    {
        const float MaxDepth = 13; // Largest position along the z axis that is tried, in metres.
        const float Step = 0.5f; // Distance along the x axis between two positions that are tried, in metres.
        // Distance to other units that is added to the actor's half width. Before a fight, no unit should stand
        // behind the actor in a close-up.
        float gap = BattleContext.IsOver ? 0.3f : 2.2f;
        // Metres of distance that the actor accepts to avoid one metre of overlap with another unit in the picture.
        const float HiddenCost = 6;
        const float UnitAtRightCost = 1; // Metres of distance that the actor accepts to avoid one unit at its right.
        // After the battle, the heroes need room at both sides.
        var (first, last) = BattleContext.IsOver ? (7, 18) : (4, 22);
        var camera = BattleContext.Camera;
        // Before a fight, the camera still moves.
        var eye = BattleContext.IsOver
            ? camera.mainCamera.Transform.Position
            : camera.Transform.Position + camera.defaultCameraPos;
        using var others = BattleContext.Field.Loop.RentList<SceneObject>();
        // After the battle, the heroes make room, and all others are hidden.
        if (!BattleContext.IsOver) BattleContext.Units.getAll(true, others);
        var shown = others.Concat(actors).Where(one => one != actor && StoryDirector.IsShown(one));
        (Vector3 At, float Girth)[] taken =
            [.. shown.Select(one => (one.Transform.Position - eye, VisualSize.Of(one).Girth))];
        float girth = VisualSize.Of(actor).Girth + gap;
        var spots = from z in new[] { depth, (depth + MaxDepth) / 2, MaxDepth }
            from step in Enumerable.Range(0, (int)((last - first) / Step))
            select place with { X = StoryDirector.SectionStart + first + step * Step, Z = z };
        return spots.MinBy(FindCost);

        float FindCost(Vector3 spot)
        {
            float hidden = taken.Sum(one => Covered(spot - eye, one.At, one.Girth));
            int atRight = taken.Count(one => one.At.X > spot.X - eye.X);
            return HiddenCost * hidden + Vector3.Distance(spot, place) + UnitAtRightCost * atRight;
        }

        // Units that are farther away appear smaller and nearer to the centre of the picture.
        float Covered(Vector3 spot, Vector3 other, float wide)
        {
            float aside = MathF.Abs(spot.X - other.X * spot.Z / other.Z);
            return MathF.Max(0, girth + wide * spot.Z / other.Z - aside);
        }
    }
}
