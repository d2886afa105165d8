namespace Fablemarch.Battle;

/// <summary>Moves the heroes after a victory: they gather in a row or beside the defeated boss, and cheer.</summary>
/// <param name="centre">Those at whose sides the heroes gather: a defeated boss, or actors of the last story scene. May
/// be empty.</param>
sealed partial class VictoryCheer(List<SceneObject> cast, IReadOnlyList<SceneObject> centre)
{
    const float Speed = 7; // Speed in metres a second at which heroes run to their places.
    const float LongestRun = 1.1f; // Seconds after which all heroes have arrived, however far the way is.
    /// <summary>Seconds between the moments at which two heroes start to move.</summary>
    internal const float Later = 0.13f;

    readonly VictoryPlaces arrangement = new(centre);

    /// <summary>Places for all heroes from left to right. Null for those of <see cref="VictoryPlaces"/>.</summary>
    public Vector3[]? Row { get; init; }

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>
    /// Lets the heroes run into one row, or to both sides of those in the centre. They keep their order, so that their
    /// paths don't cross.
    /// </summary>
    /// <param name="isCheering">Whether those who have arrived cheer at once. Otherwise they listen to a speech
    /// first.</param>
    public IEnumerator<Wait> Gather(bool isCheering = false)
    {
        const float Step = 0.05f; // Shortest way for which a hero runs.
        if (cast.Count == 0 || cast.Count == 1 && centre.Count == 0 && Row == null) yield break;
        BringLesserBoss(Controller.Ending);
        Controller.Ending.MoveOn(EndingPhase.Gathering);
        var missing = cast.FindAll(IsMissing);
        foreach (var hero in cast.Except(missing))
        {
            // Otherwise the hero couldn't run.
            if (hero.Get<StageAnimationHandler>() is { NowActorState: ActorState.CHEER } actor) actor.playIdle();
            StandWhereDrawn(hero);
        }

        if (missing.Count > 0) PlaceOutside(missing);
        if (centre.Count > 0) ChangeSidesUnseen(arrangement.Measure());
        var ways = ChooseWays([.. cast.OrderBy(hero => hero.Transform.Position.X)]);
        var appearing = missing.Select((hero, i) => Controller.Start(Appear(hero, i * Later / 2))).ToList();
        float longest = MathF.Min(LongestRun, ways.Max(static way => way.Delay + way.Seconds));
        ways.RemoveAll(way => missing.Contains(way.Hero) || way.Length <= Step);
        for (float t = 0; t < longest;)
        {
            t += Controller.Clock.Delta;
            for (int i = ways.Count - 1; i >= 0; i--)
            {
                var way = ways[i];
                if (t < way.Delay) continue;
                float share = (t - way.Delay) / MathF.Min(longest - way.Delay, way.Seconds);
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

    /// <summary>Moves the body of the lesser boss beside the last enemy, where it unfolds.</summary>
    static void BringLesserBoss(BattleEnding ending)
    {
        const float Gap = 0.3f, UnfoldingSeconds = 0.25f;
        if (ending.HaveGathered) return;
        if (ending.Boss?.Get<Figure>() is not { } last || ending.LesserBoss?.Get<Figure>() is not { } lesser) return;
        var (low, high) = VictoryPlaces.MeasureLying(last);
        var (left, right) = VictoryPlaces.MeasureLying(lesser);
        // The hero of the last blow stands at the other side.
        float step = BattleContext.Camera.CloseUps.IsWinnerAtRight ? low.X - Gap - right.X : high.X + Gap - left.X;
        var place = lesser.Transform.Position;
        lesser.Transform.Position = place with { X = place.X + step, Z = last.Transform.Position.Z };
        // Without this, the body would appear in the picture in a single frame.
        lesser.Object.Get<ReactionPose>()?.Unfold(UnfoldingSeconds);
    }

    /// <summary>Way of a hero to a place in the picture of the victory.</summary>
    /// <param name="Detour">Distance by which the middle of the way is farther back than the straight line.</param>
    /// <param name="Delay">Seconds before the hero starts to run.</param>
    readonly record struct Way(SceneObject Hero, Vector3 From, Vector3 To, float Detour, float Delay = 0)
    {
        public float Length => Vector3.Distance(From, To);

        public float Seconds => Length / Speed;
    }

    /// <summary>Gives all heroes, who stand in order from left to right, their places and the ways to them.</summary>
    List<Way> ChooseWays(SceneObject[] row)
    {
        if (Controller.Ending.Guests.Count > 0) row = arrangement.PutLargeOutside(row);
        var places = Row ?? VictoryPlaces.FindRow(row);
        float[] detours = new float[row.Length];
        if (centre.Count > 0) arrangement.PlaceBeside(arrangement.Measure(), row, places, detours);
        var ways = new List<Way>(row.Length);
        for (int i = 0; i < row.Length; i++)
        {
            Controller.Ending.Places[row[i]] = places[i];
            bool isEntering = Controller.Loop.View.HasWindow && BattleContext.Camera.IsOutside(row[i]);
            var from = isEntering ? MoveToEntrance(row[i], places[i].Z) : row[i].Transform.Position;
            var way = new Way(row[i], from, places[i], detours[i]);
            ways.Add(way with { Delay = FindDelay(way) });
        }
        return ways;
    }

    /// <summary>
    /// Returns the seconds for which a hero waits before running to a place where the last boss lies, so that the body
    /// has folded up when the hero arrives. Otherwise the hero would disappear in it.
    /// </summary>
    float FindDelay(Way way)
    {
        if (Controller.Ending.LastBody is not { } body || centre.Contains(body.Object)) return 0;
        var (low, high) = VictoryPlaces.MeasureLying(body);
        bool isInBody = way.To.X > low.X && way.To.X < high.X && way.To.Z > low.Z;
        return isInBody ? MathF.Max(0, LongestRun - way.Seconds) : 0;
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
            float farthest = others.Where(static one => !BattleContext.Camera.IsOutside(one))
                .Select(one => (one.Transform.Position.X - middle) * side).Append(0).Max();
            hero.Transform.Position = Controller.Middle with { X = middle + side * (farthest + Step) };
            others.Add(hero);
        }

        float FindMiddle()
        {
            if (others.Count == 0 && centre.Count == 0) return Controller.Middle.X;
            if (centre.Count == 0) return others.Average(static one => one.Transform.Position.X);
            var (low, high) = arrangement.Measure();
            return (low.X + high.X) / 2;
        }
    }

    /// <summary>
    /// Moves heroes outside of the picture to the other side of a boss, so that those whom the player sees needn't run
    /// past it.
    /// </summary>
    void ChangeSidesUnseen((Vector3 Low, Vector3 High) box)
    {
        const float Farther = 2; // Distance that is added, because the boss may lie beside the middle of the picture.
        float middle = (box.Low.X + box.High.X) / 2;
        int left = cast.Count(hero => hero.Transform.Position.X < middle),
            wanted = arrangement.CountAtLeft([.. cast], box.Low.X, box.High.X);
        foreach (var hero in cast)
        {
            var place = hero.Transform.Position;
            bool isLeft = place.X < middle;
            if (left == wanted || isLeft != left > wanted || !BattleContext.Camera.IsOutside(hero)) continue;
            hero.Transform.Position = place with { X = 2 * middle - place.X + (isLeft ? Farther : -Farther) };
            if (BattleContext.Camera.IsOutside(hero)) left += isLeft ? -1 : 1;
            else hero.Transform.Position = place;
        }
    }

    /// <summary>
    /// Moves an unseen hero to the given depth, still beyond an edge of the screen. From the front, the hero would
    /// enter large and cut off.
    /// </summary>
    internal static Vector3 MoveToEntrance(SceneObject hero, float depth)
    {
        const float Step = 0.5f;
        var camera = BattleContext.Camera;
        int side = MathF.Sign(hero.Transform.Position.X - camera.mainCamera.Transform.Position.X);
        hero.Transform.Position = hero.Transform.Position with { Z = depth };
        for (int i = 0; i < 20 && !camera.IsOutside(hero); i++)
            hero.Transform.Position += new Vector3(side * Step, 0, 0);
        return hero.Transform.Position;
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

        bool IsPassing(SceneObject one)
        {
            if (one is not { Destroyed: false, ActiveInScene: true }) return false;
            float goal = places[one].X - place.X;
            // The place of a neighbour may be nearer.
            return (one.Transform.Position.X - place.X) * MathF.Sign(goal) < MathF.Min(Room, MathF.Abs(goal) * 0.9f);
        }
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
        var heroes = FindListeners();
        var way = Controller.Start(new VictoryCheer(heroes, Controller.Ending.Centre).Gather());
        BattleContext.Camera.CloseUps.EndFall();
        ShowListeners();
        yield return way;
        Controller.Start(Listen(heroes));
    }

    /// <summary>Lets the camera show all heroes above the text of the last story scene.</summary>
    public static void ShowListeners() =>
        BattleContext.Camera.CloseUps.ShowWinners(FindListeners(), Controller.Ending.Centre, CloseUpText.Talk);

    static List<SceneObject> FindListeners()
    {
        List<SceneObject> heroes = [];
        BattleContext.Units.GetBlueTeam(false, heroes);
        return FindParty(heroes);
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

    /// <summary>
    /// Lets the heroes cheer whom the camera shows beside the falling boss, as soon as it has fallen.
    /// </summary>
    public static IEnumerator<Wait> CheerBesideFall()
    {
        const float Fallen = 0.8f; // Share of the fall after which the boss is on the ground.
        var moments = BattleContext.Camera.CloseUps;
        while (moments.IsWatchingFall && !Controller.Ending.HaveGathered && moments.Fallen.OrNull() is { } boss
            && CloseUp.FindFallClip(boss) is { } fall && fall.Time < fall.Clip.StillFrom * Fallen)
        {
            yield return Wait.Frame;
        }
        if (!moments.IsWatchingFall || Controller.Ending.HaveGathered) yield break;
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
    /// Returns all who take part in the picture of the victory. With a window, these include the heroes who have
    /// fallen, or whom a skill has sent away. They appear when the others gather.
    /// </summary>
    public static List<SceneObject> FindParty(List<SceneObject> winners)
    {
        var party = FindCast(winners);
        if (Controller.Loop.View.HasWindow) party.AddRange(BattleContext.Heroes.Own.Except(party));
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
