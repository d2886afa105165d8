namespace Fablemarch.Battle;

/// <summary>Moves the heroes after a victory: they gather in a row or beside the defeated boss, and cheer.</summary>
/// <param name="centre">Those at whose sides the heroes gather: a defeated boss, or actors of the last story scene. May
/// be empty.</param>
sealed partial class VictoryCheer(List<SceneObject> cast, IReadOnlyList<SceneObject> centre)
{
    /// <summary>Distance of every second hero behind the others.</summary>
    internal const float Behind = 1.6f;

    const float Gap = 0.4f; // Free space between a fallen boss and the nearest hero.
    const float Speed = 7; // Speed in metres a second at which heroes run to their places.
    const float LongestRun = 1.1f; // Seconds after which all heroes have arrived, however far the way is.
    const float Front = 6.5f; // Distance of the row of heroes from the section's front edge, in metres.

    /// <summary>
    /// Places beside a fallen boss. FromBody: distance of the nearest hero. Closer: usual distance between two heroes
    /// to the side. Scenery, FromEnds: distances from the back and from both ends of the section.
    /// </summary>
    const float FromBody = 1.1f, Closer = 1.1f, Scenery = 1.5f, FromEnds = 0.5f;

    /// <summary>Usual distance from the camera to the first row of heroes.</summary>
    const float Distance = 18;

    /// <summary>Distance that the row of heroes keeps from both ends of the section.</summary>
    const float Edge = 5;

    /// <summary>Seconds between the moments at which two heroes start to move.</summary>
    internal const float Later = 0.13f;

    /// <summary>Whether the heroes have gathered before. Each one then stays on the same side of the boss.</summary>
    readonly bool isAgain = Controller.Ending.HaveGathered;

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>Front left corner of the section, to which all positions in this class are relative.</summary>
    internal static Vector3 Corner =>
        Controller.Middle - new Vector3(Controller.waveLength, 0, StagePlayController.SectionDepth) / 2;

    /// <summary>
    /// Position along z of the first row of heroes beside a boss, if it lies at the back of the section.
    /// </summary>
    static float Back => Corner.Z + StagePlayController.SectionDepth - Scenery - Behind;

    /// <summary>
    /// Lets the heroes run into one row, or to both sides of those in the centre. They keep their order, so that their
    /// paths don't cross.
    /// </summary>
    /// <param name="isCheering">Whether those who have arrived cheer at once. Otherwise they listen to a speech
    /// first.</param>
    public IEnumerator<Wait> Gather(bool isCheering = false)
    {
        const float Step = 0.05f; // Shortest way for which a hero runs.
        if (cast.Count == 0 || cast.Count == 1 && centre.Count == 0) yield break;
        Controller.Ending.MoveOn(EndingPhase.Gathering);
        var missing = cast.FindAll(IsMissing);
        foreach (var hero in cast.Except(missing))
        {
            // Otherwise the hero couldn't run.
            if (hero.Get<StageAnimationHandler>() is { NowActorState: ActorState.CHEER } actor) actor.playIdle();
            StandWhereDrawn(hero);
        }

        if (missing.Count > 0) PlaceOutside(missing);
        if (centre.Count > 0) ChangeSidesUnseen(Measure());
        var ways = FindWays([.. cast.OrderBy(hero => hero.Transform.Position.X)]);
        var appearing = missing.Select((hero, i) => Controller.Start(Appear(hero, i * Later / 2))).ToList();
        float longest = MathF.Min(LongestRun, ways.Max(static way => way.Seconds));
        ways.RemoveAll(way => missing.Contains(way.Hero) || way.Length <= Step);
        for (float t = 0; t < longest;)
        {
            t += Controller.Clock.Delta;
            for (int i = ways.Count - 1; i >= 0; i--)
            {
                var way = ways[i];
                float share = t / MathF.Min(longest, way.Seconds);
                if (way.Hero != null) Run(way.Hero, way.From, way.To, share, way.Detour);
                if (share < 1) continue;
                ways.RemoveAt(i);
                if (isCheering) GoOnCheering(way.Hero!);
            }
            yield return Wait.Frame;
        }
        foreach (var one in appearing) yield return one;
        if (isCheering) yield break;
        foreach (var hero in cast) Rest(hero);
    }

    /// <summary>Way of a hero to a place in the picture of the victory.</summary>
    /// <param name="Detour">Distance by which the middle of the way is farther back than the straight line.</param>
    readonly record struct Way(SceneObject Hero, Vector3 From, Vector3 To, float Detour)
    {
        public float Length => Vector3.Distance(From, To);

        public float Seconds => Length / Speed;
    }

    /// <summary>Finds the ways of all heroes, who stand in order from left to right.</summary>
    List<Way> FindWays(SceneObject[] row)
    {
        if (Controller.Ending.Guests.Count > 0) row = PutLargeOutside(row);
        var places = FindRow(row);
        float[] detours = new float[row.Length];
        if (centre.Count > 0) PlaceBeside(Measure(), row, places, detours);
        var ways = new List<Way>(row.Length);
        for (int i = 0; i < row.Length; i++)
        {
            Controller.Ending.Places[row[i]] = places[i];
            bool isEntering = Controller.Loop.View.HasWindow && IsOutside(row[i]);
            var from = isEntering ? FindEntrance(row[i], places[i].Z) : row[i].Transform.Position;
            ways.Add(new(row[i], from, places[i], detours[i]));
        }
        return ways;
    }

    /// <summary>Returns the places of a single row, which is as near to all heroes as the section allows.</summary>
    static Vector3[] FindRow(SceneObject[] row)
    {
        float[] asides = new float[row.Length];
        for (int i = 1; i < row.Length; i++) asides[i] = asides[i - 1] + Between(row[i - 1], row[i]);
        float half = asides[^1] / 2, front = Corner.Z + Front;
        float first = Corner.X + Edge + half, last = first + Controller.waveLength - 2 * (Edge + half);
        float middle = row.Average(static hero => hero.Transform.Position.X);
        middle = Math.Clamp(middle, first, MathF.Max(first, last));
        return [.. row.Select((hero, i) => PlaceInRank(middle, asides[i] - half, front, DepthOf(hero, row)))];
    }

    /// <summary>
    /// Returns the row with the largest heroes at its ends, because actors beside them would look tiny.
    /// </summary>
    SceneObject[] PutLargeOutside(SceneObject[] row)
    {
        const float Large = 1.2f;
        var (low, high) = Measure();
        int left = CountAtLeft(row, low.X, high.X);
        return [.. row[..left].OrderByDescending(IsLarge), .. row[left..].OrderBy(IsLarge)];

        static bool IsLarge(SceneObject hero) => hero.Transform.LocalScale.Y > Large;
    }

    /// <summary>Lets a hero lower the weapon and listen.</summary>
    static void Rest(SceneObject hero)
    {
        const float BlendSeconds = 0.3f;
        if (hero != null) hero.Get<ClipPlayer>()?.CrossFade("listen", BlendSeconds, StopMode.All);
    }

    /// <summary>Moves missing heroes beyond those whom the player sees, to the side with fewer heroes.</summary>
    void PlaceOutside(List<SceneObject> missing)
    {
        const float Step = 0.01f; // Only the order counts.
        List<SceneObject> others = [.. cast.Except(missing)];
        float middle = FindMiddle();
        foreach (var hero in missing)
        {
            // Removes the body from where the hero has fallen.
            if (hero.ActiveInScene) BattleContext.Heroes.PlayHeroExit(hero);
            int side = others.Count(one => one.Transform.Position.X < middle) <= others.Count / 2 ? -1 : 1;
            float farthest = others.Where(static one => !IsOutside(one))
                .Select(one => (one.Transform.Position.X - middle) * side).Append(0).Max();
            hero.Transform.Position = Controller.Middle with { X = middle + side * (farthest + Step) };
            others.Add(hero);
        }

        float FindMiddle()
        {
            if (others.Count == 0 && centre.Count == 0) return Controller.Middle.X;
            if (centre.Count == 0) return others.Average(static one => one.Transform.Position.X);
            var (low, high) = Measure();
            return (low.X + high.X) / 2;
        }
    }

    /// <summary>
    /// Shows a missing hero on the knees at its place, and lets it get up. Before, waits until all others have run past
    /// this place.
    /// </summary>
    /// <param name="delay">Seconds before. Played at the same time, the sounds of several heroes would be too
    /// loud.</param>
    IEnumerator<Wait> Appear(SceneObject hero, float delay)
    {
        const float CameraSeconds = 0.3f; // Time for the camera to draw back.
        const float KneelingSeconds = 0.25f, RisingSeconds = 0.4f;
        const float Room = 1; // Distance to the side at which another hero has passed.
        var places = Controller.Ending.Places;
        var place = places[hero];
        yield return Wait.Seconds(CameraSeconds + delay);
        for (float t = 0; t < LongestRun && cast.Exists(IsPassing); t += Controller.Clock.Delta)
            yield return Wait.Frame;
        DefeatScene.AppearKneeling(hero, place, 0);
        // Stops the AI, which would look for enemies.
        if (!hero.Get<StageUnitStatus>()!.isEnd()) hero.Get<StageAIHandler>()!.setHeroEnd();
        yield return Wait.Seconds(KneelingSeconds);
        hero.Get<ClipPlayer>()?.CrossFade("idle", RisingSeconds, StopMode.All);
        yield return Wait.Seconds(RisingSeconds);

        bool IsPassing(SceneObject one) => one is { Destroyed: false, ActiveInScene: true }
            && (one.Transform.Position.X - place.X) * MathF.Sign(places[one].X - place.X) < Room;
    }

    /// <summary>Whether a hero isn't in the picture of the victory yet, or lies there.</summary>
    static bool IsMissing(SceneObject hero) =>
        !hero.ActiveInScene
        || hero.Get<StageUnitStatus>()!.isDie() && hero.Get<StageAnimationHandler>()!.Clips.Death is { On: true };

    /// <summary>
    /// Lets the heroes run into a row above the text of the last story scene, which would cover the hero of the last
    /// blow otherwise.
    /// </summary>
    public static IEnumerator<Wait> ListenTogether()
    {
        List<SceneObject> heroes = [], centre = Controller.Ending.Centre;
        BattleContext.Units.GetBlueTeam(false, heroes);
        heroes = FindParty(heroes);
        var way = Controller.Start(new VictoryCheer(heroes, centre).Gather());
        BattleContext.Camera.CloseUps.EndFall();
        BattleContext.Camera.CloseUps.ShowWinners(heroes, centre, CloseUpText.Talk);
        yield return way;
        Controller.Start(Listen(heroes));
    }

    /// <summary>Lets the heroes stand still until they cheer. Otherwise they would look around for enemies.</summary>
    static IEnumerator<Wait> Listen(List<SceneObject> heroes)
    {
        while (BattleContext.Controller is { Ending.Phase: < EndingPhase.Cheering })
        {
            foreach (var hero in heroes)
                if (hero != null && hero.Get<StageAnimationHandler>()?.Clips is { Search.On: true, Player: var player })
                    player.OrNull()?.Play("idle", StopMode.All);
            yield return Wait.Frame;
        }
    }

    /// <summary>Lets the heroes cheer whom the camera shows beside the falling boss.</summary>
    public static void CheerBesideFall()
    {
        var moments = BattleContext.Camera.CloseUps;
        if (!moments.IsWatchingFall) return;
        foreach (var hero in FindCast([.. moments.Cast]))
            if (!hero.Get<StageUnitStatus>()!.isDie())
                hero.Get<StageAnimationHandler>()?.SetState(ActorState.CHEER, []);
    }

    /// <summary>
    /// Moves a unit to the place at which it is drawn, so that those who have stood in one place don't run through each
    /// other.
    /// </summary>
    public static void StandWhereDrawn(SceneObject unit)
    {
        if (unit.Get<ReactionPose>() is not { } pose) return;
        unit.Transform.Position += new Vector3(pose.SideOffset, 0, pose.DepthOffset);
        pose.SideOffset = pose.DepthOffset = 0;
        // The camera may measure the figure before it is drawn again.
        if (unit.Get<Figure>() is { } figure) figure.PoseOffset = default;
    }

    /// <summary>
    /// Finds places at both sides of a box for heroes that stand in order from left to right. Half of them go to each
    /// side, unless one side has no room for so many.
    /// </summary>
    /// <param name="to">Receives the place of each hero.</param>
    /// <param name="detours">Receives for each hero the distance by which its path must curve behind the straight line
    /// to avoid the body.</param>
    internal void PlaceBeside((Vector3 Low, Vector3 High) box, SceneObject[] row, Vector3[] to, float[] detours)
    {
        var (low, high) = box;
        var middle = (low + high) / 2;
        float depth = MathF.Min(middle.Z, Back);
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
                    : Between(row[Math.Min(i, inner)], row[Math.Max(i, inner)]));
                to[i] = PlaceInRank(middle.X, x - middle.X, depth, DepthOf(row[i], group));
                var from = row[i].Transform.Position;
                bool mustPassBody = (from.X - middle.X) * side < 0;
                if (!mustPassBody) continue;
                float behindBody = high.Z + FromBody + Closer / 2 * MathF.Abs(i - first);
                detours[i] = MathF.Max(0, behindBody - (from.Z + to[i].Z) / 2);
            }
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
    internal static float Between(SceneObject left, SceneObject right) =>
        (VisualSize.ReachOf(left).Right + VisualSize.ReachOf(right).Left) * 0.9f + 0.1f;

    /// <summary>
    /// Returns the place of a hero. Those behind the first rank stand farther outside, because perspective draws them
    /// inwards.
    /// </summary>
    static Vector3 PlaceInRank(float middle, float aside, float front, float behind) =>
        new(middle + aside * (1 + behind / Distance), 0, front + behind);

    /// <summary>
    /// Returns the distance at which a hero stands behind the first rank. The shortest hero and every second one stand
    /// in this rank.
    /// </summary>
    internal static float DepthOf(SceneObject hero, IList<SceneObject> row)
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
    int CountAtLeft(SceneObject[] row, float low, float high)
    {
        int nearer = row.Count(hero => hero.Transform.Position.X < (low + high) / 2);
        if (isAgain) return nearer;
        int count = row.Length, half = count / 2;
        int roomAtLeft = CountPlaces(low - Corner.X),
            roomAtRight = CountPlaces(Corner.X + Controller.waveLength - high);
        int wanted = Math.Max(Math.Clamp(nearer, half, count - half), count - roomAtRight);
        return Math.Min(wanted, Math.Max(roomAtLeft, Math.Min(half, 1)));

        // Objects of the scenery stand beyond both ends of the section.
        int CountPlaces(float length) => (int)Math.Clamp((length - FromBody - FromEnds) / Closer + 1, 0, count);
    }

    /// <summary>
    /// Coroutine that moves the lying boss inwards while the camera flies to the last enemy, if the boss has fallen
    /// earlier at an end of the section. The heroes and the last enemy move with it, so that only the background seems
    /// to move. The boss also moves beside the last enemy and its hero, so that the close-up shows all three. A boss
    /// that falls last is moved by the close-up itself.
    /// </summary>
    public static IEnumerator<Wait> MakeRoom()
    {
        const float FlightSeconds = 0.8f; // Real seconds in which the camera reaches the last enemy.
        // Distance to the side between the body of the boss and the last enemy or its hero.
        const float FromBoss = 1.5f;
        var camera = BattleContext.Camera;
        var heroes = new List<SceneObject>();
        BattleContext.Units.GetBlueTeam(true, heroes);
        for (float t = 0; t < FlightSeconds; t += Controller.Clock.RealDelta)
        {
            if (camera.CloseUps.Fallen is not { } last) yield break;
            if (Controller.Ending.LastBoss is not { } boss || boss == last) yield break;
            if (Controller.Loop.Scenes.Get<OcclusionFader>()?.LyingBoss is not { } body) yield break;
            var step = FindMissingRoom(body) * camera.Glide(0.15f);
            foreach (var one in heroes.Append(last).Append(boss))
                if (one != null) one.Transform.Position += step;
            float middle = (body.Low.X + body.High.X) / 2, side = MathF.Sign(last.Transform.Position.X - middle);
            float nearest = camera.CloseUps.Cast.Where(one => one != boss)
                .Select(one => (CameraManager.PlaceOf(one).X - middle) * side)
                .Append(MathF.Abs(last.Transform.Position.X - middle)).Min();
            float missing = FromBoss - nearest + (body.High.X - body.Low.X) / 2;
            boss.Transform.Position -= new Vector3(side * missing * camera.Glide(0.15f), 0, 0);
            yield return Wait.Frame;
        }
    }

    /// <summary>
    /// Returns by how much a lying boss must be moved so that the heroes have room at both of its sides.
    /// </summary>
    /// <param name="body">Corners of the box in which the boss lies.</param>
    public static Vector3 FindMissingRoom((Vector3 Low, Vector3 High) body)
    {
        const float Room = 6.5f; // Least distance between the body and both ends of the section.
        var middle = (body.Low + body.High) / 2;
        float first = Corner.X + Room + middle.X - body.Low.X,
            last = Corner.X + Controller.waveLength - Room + middle.X - body.High.X;
        return new(Math.Clamp(middle.X, first, MathF.Max(first, last)) - middle.X, 0, MathF.Min(0, Back - middle.Z));
    }

    /// <summary>Returns the corners of the box around all in the centre.</summary>
    (Vector3 Low, Vector3 High) Measure()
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
    internal static (Vector3 Low, Vector3 High) MeasureLying(Figure fallen)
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

    /// <summary>
    /// Returns the units that take part in the cheering: heroes, allies and monsters, including those that are still
    /// finishing an attack.
    /// </summary>
    public static List<SceneObject> FindCast(List<SceneObject> winners)
    {
        return winners.FindAll(IsTakingPart);

        static bool IsTakingPart(SceneObject winner)
        {
            if (winner is not { Destroyed: false, ActiveInScene: true }) return false;
            if (winner.Get<StageUnitStatus>() is not { } status) return false;
            var kind = status.getUnit().kind;
            return Unit.isHeroDirectionKind(kind) || kind == Unit.KIND.MOB;
        }
    }

    /// <summary>
    /// Returns all who take part in the picture of the victory. With a window, these include the heroes of a tale who
    /// have fallen, or whom a skill has sent away. They appear when the others gather.
    /// </summary>
    public static List<SceneObject> FindParty(List<SceneObject> winners)
    {
        var party = FindCast(winners);
        if (Controller.Loop.View.HasWindow && BattleMode.Current.HasStory)
            party.AddRange(BattleContext.Heroes.heros.OfType<SceneObject>().Except(party));
        return party;
    }

    /// <summary>Moves a unit on its way, or lets it stand still at the end.</summary>
    /// <param name="share">Completed share of the way. From 1 on, the unit has arrived.</param>
    /// <param name="detour">Distance by which the middle of the way is farther back than the straight line.</param>
    internal static void Run(SceneObject hero, Vector3 from, Vector3 to, float share, float detour = 0)
    {
        var actor = hero.Get<StageAnimationHandler>()!;
        if (share < 1)
            hero.Transform.Rotation =
                Quaternion.CreateFromAxisAngle(Vector3.UnitY, MathF.Atan2(to.X - from.X, to.Z - from.Z));
        // A dead hero who stands only in this picture can't change his state, so the clip is played directly.
        if (actor.status.isDie()) hero.Get<ClipPlayer>()?.Play(share < 1 ? "move" : "idle", StopMode.All);
        else if (share < 1) actor.playDoMove(actor.getMovingSpeed(Speed));
        else actor.playIdle();
        share = MathF.Min(1, share);
        var place = Vector3.Lerp(from, to, share) + new Vector3(0, 0, detour * MathF.Sin(share * MathF.PI));
        // Moves sideways mostly in the middle of the detour, while the hero is behind the body.
        if (detour > 0) place.X = float.Lerp(from.X, to.X, share * share * (3 - 2 * share));
        hero.Transform.Position = place;
        hero.Get<Agent>()?.Warp(hero.Transform.Position);
    }
}
