namespace Fablemarch.Battle;

/// <summary>
/// Finds the places of the heroes in the picture of a victory: in a row, or at both sides of those in the centre.
/// </summary>
/// <param name="centre">See <see cref="VictoryCheer"/>.</param>
sealed class VictoryPlaces(IReadOnlyList<SceneObject> centre)
{
    /// <summary>Distance of every second hero behind the others.</summary>
    const float Behind = 1.6f;

    const float Gap = 0.15f; // Free space between a fallen boss and the nearest hero.
    const float Front = 6.5f; // Distance of the row of heroes from the section's front edge, in metres.

    /// <summary>
    /// Places beside a fallen boss. FromBody: distance of the nearest hero. Passing: distance of a hero who runs past
    /// behind the body. PerHero: estimated width that a hero needs, which tells how many have room at one side, and how
    /// far apart they run past the body. In the picture, <see cref="FindDistance"/> keeps them apart. Scenery,
    /// FromEnds: distances from the back and from both ends of the section.
    /// </summary>
    const float FromBody = 0.8f, Passing = 1.1f, PerHero = 1.1f, Scenery = 1.5f, FromEnds = 0.5f;

    /// <summary>
    /// Places before a fallen super monster. InFront: distance of the first rank from the body. Covered: share of
    /// the body's width that the heroes cover at each end. Apart: additional distance between two heroes to the side,
    /// because the camera is so low that those in front would hide the others.
    /// </summary>
    const float InFront = 2.5f, Covered = 0.2f, Apart = 0.8f;

    /// <summary>Usual distance from the camera to the first row of heroes.</summary>
    const float Distance = 18;

    /// <summary>Distance that the row of heroes keeps from both ends of the section.</summary>
    const float Edge = 5;

    /// <summary>Whether the heroes have gathered before. Each one then stays on the same side of the boss.</summary>
    readonly bool isAgain = Controller.Ending.HaveGathered;

    /// <summary>Whether the heroes gather at a fallen super monster.</summary>
    bool IsColossal => centre.Any(StageAnimationHandler.IsSuperMonster);

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>Front left corner of the section, to which all positions in this class are relative.</summary>
    public static Vector3 Corner =>
        Controller.Middle - new Vector3(Controller.waveLength, 0, StagePlayController.SectionDepth) / 2;

    /// <summary>
    /// Position along z of the first row of heroes beside a boss, if it lies at the back of the section.
    /// </summary>
    static float Back => Corner.Z + StagePlayController.SectionDepth - Scenery - Behind;

    /// <summary>Returns the nearest position along x that is far enough from both ends of the section.</summary>
    /// <param name="fromLeft">Least distance from the left end. It counts more than the other one.</param>
    public static float KeepInside(float x, float fromLeft, float fromRight)
    {
        float first = Corner.X + fromLeft, last = Corner.X + Controller.waveLength - fromRight;
        return Math.Clamp(x, first, MathF.Max(first, last));
    }

    /// <summary>Returns the places of a single row, which is as near to all heroes as the section allows.</summary>
    public static Vector3[] FindRow(SceneObject[] row)
    {
        float[] asides = new float[row.Length];
        for (int i = 1; i < row.Length; i++) asides[i] = asides[i - 1] + BetweenRanks(row[i - 1], row[i]);
        float half = asides[^1] / 2, front = Corner.Z + Front;
        float middle = KeepInside(row.Average(static hero => hero.Transform.Position.X), Edge + half, Edge + half);
        return [.. row.Select((hero, i) => PlaceInRank(middle, asides[i] - half, front, DepthOf(hero, row)))];
    }

    /// <summary>
    /// Returns the row with the largest heroes at its ends, because actors beside them would look tiny.
    /// </summary>
    public SceneObject[] PutLargeOutside(SceneObject[] row)
    {
        const float Large = 1.2f;
        var (low, high) = Measure();
        int left = CountAtLeft(row, low.X, high.X);
        return [.. row[..left].OrderByDescending(IsLarge), .. row[left..].OrderBy(IsLarge)];

        static bool IsLarge(SceneObject hero) => hero.Transform.LocalScale.Y > Large;
    }

    /// <summary>
    /// Finds places at both sides of a box for heroes that stand in order from left to right. Half of them go to each
    /// side, unless one side has no room for so many.
    /// </summary>
    /// <param name="to">Receives the place of each hero.</param>
    /// <param name="detours">Receives for each hero the distance by which its path must curve behind the straight line
    /// to avoid the body.</param>
    public void PlaceBeside((Vector3 Low, Vector3 High) box, SceneObject[] row, Vector3[] to, float[] detours)
    {
        var (low, high) = box;
        var middle = (low + high) / 2;
        float depth = MathF.Min(middle.Z, Back);
        if (IsColossal)
        {
            // The heroes stand nearer to the camera, and cover the ends of the body.
            depth = MathF.Max(Corner.Z + InFront, low.Z - InFront);
            float covered = (high.X - low.X) * Covered;
            (low.X, high.X) = (low.X + covered, high.X - covered);
        }
        int left = CountAtLeft(row, low.X, high.X);
        PlaceSide(left - 1, -1, -1, low.X);
        PlaceSide(left, row.Length, 1, high.X);

        // Goes through the heroes from the one next to the body outwards. side: -1 for the left side, 1 for the right
        // one.
        void PlaceSide(int first, int end, int side, float x)
        {
            var group = side < 0 ? row[..left] : row[left..];
            for (int i = first; i != end; i += side)
            {
                int inner = i - side; // The neighbour nearer to the body.
                x += side * (i == first
                    ? FindGap(row[i], side)
                    : FindDistance(row[Math.Min(i, inner)], row[Math.Max(i, inner)]));
                to[i] = PlaceInRank(middle.X, x - middle.X, depth, DepthOf(row[i], group));
                var from = row[i].Transform.Position;
                bool mustPassBody = (from.X - middle.X) * side < 0;
                if (!mustPassBody) continue;
                float behindBody = high.Z + Passing + PerHero / 2 * MathF.Abs(i - first);
                detours[i] = MathF.Max(0, behindBody - (from.Z + to[i].Z) / 2);
            }
        }
    }

    /// <summary>Returns the distance to the side between two neighbours beside a body.</summary>
    float FindDistance(SceneObject left, SceneObject right) =>
        IsColossal ? Between(left, right) + Apart : BetweenRanks(left, right);

    /// <summary>
    /// Returns the distance to the side between two neighbours of whom one stands in the second rank. Their bodies
    /// don't cover each other, but the things in their hands may reach behind or before the neighbour.
    /// </summary>
    static float BetweenRanks(SceneObject left, SceneObject right)
    {
        const float Covered = 0.2f; // Largest share of the narrower one that the other one covers.
        var (first, second) = (FindReach(left), FindReach(right));
        float narrower = MathF.Min(first.Left + first.Right, second.Left + second.Right);
        float bodies = VisualSize.Of(left).Girth + VisualSize.Of(right).Girth;
        float apart = MathF.Max(bodies, first.Right + second.Left - Covered * narrower);
        return MathF.Min(apart, Between(left, right));

        static (float Left, float Right) FindReach(SceneObject hero)
        {
            var (standing, cheering) = (VisualSize.ReachOf(hero), VisualSize.ReachOf(hero, "cheer"));
            return (MathF.Max(standing.Left, cheering.Left), MathF.Max(standing.Right, cheering.Right));
        }
    }

    /// <summary>Returns the distance between a body and the hero next to it.</summary>
    static float FindGap(SceneObject hero, int side)
    {
        var (left, right) = VisualSize.ReachOf(hero);
        return MathF.Max(FromBody, (side < 0 ? right : left) + Gap);
    }

    /// <summary>
    /// Returns the distance to the side between two neighbours who look at the player. It is a little less than their
    /// widths, because one of them stands behind the other. So the row is narrower, and the camera nearer.
    /// </summary>
    public static float Between(SceneObject left, SceneObject right) =>
        (VisualSize.ReachOf(left).Right + VisualSize.ReachOf(right).Left) * 0.9f + 0.1f;

    /// <summary>
    /// Returns the place of a hero. Those behind the first rank stand farther outside, because perspective draws them
    /// inwards.
    /// </summary>
    public static Vector3 PlaceInRank(float middle, float aside, float front, float behind) =>
        new(middle + aside * (1 + behind / Distance), 0, front + behind);

    /// <summary>
    /// Returns the distance at which a hero stands behind the first rank. The shortest hero and every second one stand
    /// in this rank.
    /// </summary>
    public static float DepthOf(SceneObject hero, IList<SceneObject> row)
    {
        var shortest = row.MinBy(static one => VisualSize.Of(one).Height)!;
        return (row.IndexOf(hero) - row.IndexOf(shortest)) % 2 == 0 ? 0 : Behind;
    }

    /// <summary>
    /// Returns how many heroes go to the left side of a boss. Few of them must change sides, because they would run
    /// past it.
    /// </summary>
    /// <param name="low">Left end of the boss.</param>
    /// <param name="high">Right end of the boss.</param>
    public int CountAtLeft(SceneObject[] row, float low, float high)
    {
        int nearer = row.Count(hero => hero.Transform.Position.X < (low + high) / 2);
        if (isAgain) return nearer;
        int count = row.Length, half = count / 2;
        int roomAtLeft = CountPlaces(low - Corner.X),
            roomAtRight = CountPlaces(Corner.X + Controller.waveLength - high);
        int wanted = Math.Max(Math.Clamp(nearer, half, count - half), count - roomAtRight);
        return Math.Min(wanted, Math.Max(roomAtLeft, Math.Min(half, 1)));

        // Objects of the scenery stand beyond both ends of the section.
        int CountPlaces(float length) => (int)Math.Clamp((length - FromBody - FromEnds) / PerHero + 1, 0, count);
    }

    /// <summary>
    /// Returns by how much a lying boss must be moved so that the heroes have room at both of its sides.
    /// </summary>
    /// <param name="body">Corners of the box in which the boss lies.</param>
    public static Vector3 FindMissingRoom((Vector3 Low, Vector3 High) body)
    {
        const float Room = 6.5f; // Least distance between the body and both ends of the section.
        var middle = (body.Low + body.High) / 2;
        float half = middle.X - body.Low.X;
        return new(KeepInside(middle.X, Room + half, Room + half) - middle.X, 0, MathF.Min(0, Back - middle.Z));
    }

    /// <summary>Returns the corners of the box around all in the centre.</summary>
    public (Vector3 Low, Vector3 High) Measure()
    {
        var (low, high) = (new Vector3(float.MaxValue), new Vector3(float.MinValue));
        foreach (var one in centre)
        {
            var figure = one.Get<Figure>()!;
            var box = Controller.Ending.Guests.Contains(one) ? figure.MeasurePose() : MeasureLying(figure);
            (low, high) = (Vector3.Min(low, box.Low), Vector3.Max(high, box.High));
        }
        return (low, high);
    }

    /// <summary>
    /// Returns the corners of the box in which a falling boss will lie. If the boss doesn't fall, returns the box
    /// around its present pose.
    /// </summary>
    public static (Vector3 Low, Vector3 High) MeasureLying(Figure fallen)
    {
        var fall = fallen.Object.Get<StageAnimationHandler>() is { Clips.Death: { On: true } falling } ? falling
            : UnitClips.FindFallOfBoss(fallen.Object.Get<ClipPlayer>()!);
        float now = fall?.Time ?? 0;
        var offset = fallen.PoseOffset;
        var turn = fallen.Transform.Rotation;
        fallen.PoseOffset = default;
        bool isTurning = BattleContext.Controller?.Ending.LastBody == fallen
            && BattleContext.Camera.CloseUps.IsWatchingFall;
        if (isTurning) fallen.Transform.Rotation = FallCloseUp.FindDirection(fallen.Object);
        if (fall != null) fall.Time = fall.Length;
        var box = fallen.MeasurePose();
        fallen.PoseOffset = offset;
        if (isTurning) fallen.Transform.Rotation = turn;
        if (fall != null) fall.Time = now;
        return box;
    }
}
