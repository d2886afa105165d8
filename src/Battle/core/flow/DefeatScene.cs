namespace Fablemarch.Battle;

/// <summary>
/// Arranges the picture of a defeat: the heroes kneel in front, and the boss who has won stands behind them. In story battles the heroes get up
/// again.
/// </summary>
sealed class DefeatScene(List<SceneObject> heroes)
{
    /// <summary>Smallest and largest distance of the front row from the section's front edge.</summary>
    const float FrontRowDistance = 2.6f, MaxFrontRowDistance = 6;

    /// <summary>Seconds for blending into the idle pose.</summary>
    const float IdleBlendSeconds = 0.35f;

    /// <summary>Seconds in which enemies walk to their places and turn to the player.</summary>
    const float EnemyMoveSeconds = 1.2f;

    /// <summary>Seconds after which the heroes appear, while enemies are still walking.</summary>
    const float SecondsBeforeHeroes = 0.5f;

    /// <summary>Distance between the front row and the boss: for one who stands behind the heroes, and for a small one who stands in front of them.</summary>
    const float BehindHeroes = VictoryCheer.Behind + 0.6f, BeforeHeroes = 2;

    /// <summary>
    /// Apart: least distance between two kneeling heroes to the side. Air: factor for the widths of broad heroes, who need more. Beside: free space
    /// at each side of a boss in front of the row, because the heroes also hold things. BeforeBoss: the same for a boss behind the row, whom a banner would
    /// cover. BesideFallen: free space between a fallen hero and the winner. BehindFallen: distance behind fallen heroes at which the winner passes them.
    /// Away: distance from the middle of the row at which enemies are outside of the picture.
    /// </summary>
    const float Apart = VictoryCheer.Apart * 0.8f, Air = 1.15f, Beside = 0.9f, BeforeBoss = 1.3f, BesideFallen = 0.4f, BehindFallen = 1, Away = 16;

    /// <summary>Height from which a boss stands behind the heroes.</summary>
    const float Tall = 2.9f;

    /// <summary>Largest half width of the gap that the heroes leave for the boss.</summary>
    const float WidestHalfGap = 2;

    /// <summary>Smallest distance between the middle of the row and both ends of the section.</summary>
    const float FromEnds = 7;

    /// <summary>Distance up to which a boss stays where it is.</summary>
    const float Step = 0.3f;

    /// <summary>Direction of a small boss in degrees: towards the player, but not quite, because fish and dogs are too narrow from the front.</summary>
    const float SmallBossTurn = 210;

    /// <summary>Speed with which enemies turn to the player, per second and relative to the missing angle.</summary>
    const float TurnSpeed = 12;

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>First and last position along x at which the middle of the row can be.</summary>
    static (float First, float Last) Ends => (VictoryCheer.Corner.X + FromEnds, VictoryCheer.Corner.X + Controller.waveLength - FromEnds);

    /// <summary>Finds the enemy who stands for all winners: a boss, or else the tallest of them. Null if none is left.</summary>
    public static SceneObject? FindVictor(List<SceneObject> foes) => foes.Where(static foe => IsHere(foe) && (CanWalk(foe) || IsBoss(foe)))
        .MaxBy(static foe => (IsBoss(foe) ? 100 : 0) + VisualSize.Of(foe).Height);

    /// <summary>Removes all objects from the picture.</summary>
    public static void Clear()
    {
        BattleContext.Field.interactionManager.OrNull()?.BurstAll();
        BattleContext.Units.GroupControl.HideThings();
    }

    /// <summary>Lets the enemy who stands for the winners run to the fallen heroes and cheer there, so that the camera comes close to all.</summary>
    public static IEnumerator<Wait> MeetFallen(SceneObject victor, List<SceneObject> fallen)
    {
        if (!CanWalk(victor) || victor.Get<StageAnimationHandler>() is not { } actor) yield break;
        VictoryCheer.StandWhereDrawn(victor);
        var from = victor.Transform.Position;
        var boxes = fallen.ConvertAll(static hero => hero.Get<Figure>()!.MeasurePose());
        float beside = VisualSize.Of(victor).Girth + BesideFallen, low = boxes.Min(static box => box.Low.X), high = boxes.Max(static box => box.High.X);
        var (first, last) = Ends;
        // Near an end of the section, the other side is better, because the winner would later pass the fallen heroes on its way to the row.
        bool comesFromLeft = from.X < (low + high) / 2, isLeft = comesFromLeft ? low - beside >= first : high + beside > last;
        var place = new Vector3(isLeft ? low - beside : high + beside, 0, boxes.Max(static box => box.High.Z));
        float detour = isLeft == comesFromLeft ? 0 : MathF.Max(0, BehindFallen + (place.Z - from.Z) / 2);
        actor.playIdle(); // Otherwise a cheering enemy couldn't run.
        yield return Wait.For(Arrange([victor], [place], victor, detour));
        if (IsHere(victor)) actor.SetState(ActorState.CHEER, []);
    }

    /// <summary>
    /// Places the heroes on their knees in a row, in front of the boss if there is one. All look at the player then. All other enemies leave the picture.
    /// </summary>
    public IEnumerator<Wait> SitUp(List<SceneObject> foes)
    {
        if (heroes.Count == 0) yield break;
        var boss = Controller.Loop.View.HasWindow ? FindVictor(foes) : null; // PERF: without a window, no picture is drawn.
        float middle = boss == null ? Controller.Middle.X : Math.Clamp(boss.Transform.Position.X, Ends.First, Ends.Last), edge = VictoryCheer.Corner.Z;
        float front = edge + (boss == null ? FrontRowDistance
            : Math.Clamp(boss.Transform.Position.Z - edge - DepthOf(boss), FrontRowDistance, MaxFrontRowDistance));
        var row = FindRow(boss, new(middle, 0, front));
        var others = foes.FindAll(static foe => IsHere(foe) && foe.Get<StageAnimationHandler>() != null);
        Controller.Ending.MoveOn(EndingPhase.Gathering);
        others.ForEach(VictoryCheer.StandWhereDrawn);
        var places = others.ConvertAll(foe => FindPlace(foe, boss, new(middle, 0, front)));
        for (int i = 0; i < others.Count; i++)
            if (VictoryCheer.IsOutside(others[i])) others[i].Transform.Position = places[i]; // Otherwise the player would see how it runs off.
        var way = Controller.Start(Arrange(others, places, boss));
        foreach (var hero in heroes)
            if (hero.ActiveInScene) BattleContext.Heroes.PlayHeroExit(hero); // The last one, who still lies there.
        yield return Wait.Seconds(SecondsBeforeHeroes); // Otherwise enemies would walk through the heroes.
        yield return Wait.For(Kneel(row, boss == null ? [] : [boss]));
        yield return way;
    }

    /// <summary>Lets enemies walk to their places, and turns them to the player. The boss looks at the player also while it walks.</summary>
    /// <param name="detour">Distance by which the middle of their way is farther back than the straight line.</param>
    static IEnumerator<Wait> Arrange(List<SceneObject> foes, List<Vector3> places, SceneObject? boss, float detour = 0)
    {
        const float RunSeconds = EnemyMoveSeconds * 0.7f;
        Vector3[] from = [.. foes.Select(foe => foe.Transform.Position)];
        for (float t = 0; t < EnemyMoveSeconds; t += Controller.Clock.Delta)
        {
            for (int i = 0; i < foes.Count; i++)
            {
                if (foes[i] == null) continue;
                var (place, turn) = (foes[i].Transform, foes[i].Transform.Rotation);
                if (from[i] != places[i]) VictoryCheer.Run(foes[i], from[i], places[i], t / RunSeconds, detour);
                if (foes[i] == boss) place.Rotation = turn;
                else if (from[i] != places[i] && t < RunSeconds) continue;
                var towardsPlayer = Angles.Yaw(foes[i] == boss && IsSmall(boss) ? SmallBossTurn : 180);
                place.Rotation = Quaternion.Slerp(place.Rotation, towardsPlayer, MathF.Min(1, TurnSpeed * Controller.Clock.Delta));
            }
            yield return Wait.Frame;
        }
    }

    /// <summary>Places defeated heroes on their knees at both sides of the super monster that they couldn't defeat.</summary>
    public IEnumerator<Wait> SitBeside(SceneObject monster)
    {
        if (!Controller.Loop.View.HasWindow) yield break; // PERF: without a window, no heroes are drawn.
        var places = new Vector3[heroes.Count];
        new VictoryCheer(heroes, [monster]).PlaceBeside(VictoryCheer.MeasureLying(monster.Get<Figure>()!), [.. heroes], places, new float[heroes.Count]);
        yield return Wait.For(Kneel(places, [monster]));
    }

    /// <summary>Lets the defeated heroes appear on their knees, one after the other.</summary>
    /// <param name="centre">Those whom the camera shows with the heroes. May be empty.</param>
    IEnumerator<Wait> Kneel(Vector3[] places, SceneObject[] centre)
    {
        for (int i = 0; i < heroes.Count; i++)
        {
            var hero = heroes[i];
            hero.Transform.Position = places[i];
            hero.Transform.Rotation = Angles.Yaw(180);
            BattleContext.Heroes.PlayHeroAppear(hero);
            hero.Get<Agent>()?.Warp(hero.Transform.Position);
            if (hero.Get<StageAnimationHandler>() is { Clips.Fail: { } fail } actor)
            {
                fail.Wrap = Wrap.Hold;
                actor.Clips.PlayAnew(fail, 1);
                fail.Time = i * VictoryCheer.Later * 2;
            }
            // The camera sets out with the first hero. Otherwise the lower edge of the screen would cut the heroes off until all have appeared.
            BattleContext.Camera.Moments.ShowWinners(heroes, centre);
            yield return Wait.Seconds(VictoryCheer.Later / 2); // Played at the same time, the sounds would be five times as loud.
        }
    }

    /// <summary>Lets the heroes get up one after the other.</summary>
    public IEnumerator<Wait> GetUp()
    {
        yield return Wait.Seconds(EnemyMoveSeconds / 3);
        foreach (var hero in heroes)
        {
            if (hero != null && hero.Get<ClipPlayer>() is { } clips) clips.CrossFade("idle", IdleBlendSeconds, StopMode.All);
            yield return Wait.Seconds(VictoryCheer.Later);
        }
    }

    /// <summary>Returns the positions of the heroes in the row, with a gap in the middle through which the player sees the boss.</summary>
    /// <param name="middle">Middle of the row.</param>
    Vector3[] FindRow(SceneObject? boss, Vector3 middle)
    {
        float[] asides = new float[heroes.Count];
        int left = heroes.Count / 2;
        float body = boss == null ? 0 : MathF.Min(VisualSize.Of(boss).Girth * VisibleUnit.Solid, WidestHalfGap);
        if (boss != null) body += IsSmall(boss) ? Beside : BeforeBoss;
        for (int i = 1; i < heroes.Count; i++)
        {
            float room = (VisualSize.Of(heroes[i - 1]).Girth + VisualSize.Of(heroes[i]).Girth) * Air;
            asides[i] = asides[i - 1] + MathF.Max(Apart, i == left ? room + 2 * body : room);
        }
        float centre = boss == null ? asides[^1] / 2
            : left > 0 ? asides[left - 1] + VisualSize.Of(heroes[left - 1]).Girth * Air + body
            : -VisualSize.Of(heroes[0]).Girth * Air - body; // A single hero sits at the right side of the boss.
        return [.. asides.Select((aside, i) => middle + new Vector3(aside - centre, 0, i % 2 * VictoryCheer.Behind))];
    }

    /// <summary>
    /// Returns the place of an enemy: the boss stands behind the heroes, or in front of them if it is small. All others leave the picture, so that the camera
    /// comes closer.
    /// </summary>
    /// <param name="middle">Middle of the row.</param>
    static Vector3 FindPlace(SceneObject foe, SceneObject? boss, Vector3 middle)
    {
        var from = foe.Transform.Position;
        if (!CanWalk(foe)) return from;
        if (foe != boss) return middle + new Vector3(from.X < middle.X ? -Away : Away, 0, 0);
        var place = middle + new Vector3(0, 0, DepthOf(boss));
        return Vector3.Distance(from, place) > Step ? place : from;
    }

    /// <summary>Returns the distance of a boss behind the front row. A small one stands in front, because it would hardly stand out in the row.</summary>
    static float DepthOf(SceneObject boss) => IsSmall(boss) ? -BeforeHeroes : BehindHeroes + VisualSize.Of(boss).Girth / 2;

    /// <summary>Whether the heroes would hide a boss who stands behind them.</summary>
    static bool IsSmall(SceneObject? boss) => boss != null && VisualSize.Of(boss).Height < Tall;

    /// <summary>Whether an enemy isn't an object or a trap.</summary>
    static bool CanWalk(SceneObject foe) =>
        foe.Get<StageUnitStatus>()?.getUnit() is { hero_move_speed: > 0 } unit && !Unit.isObject(unit.kind);

    static bool IsBoss(SceneObject foe) => foe.Get<StageUnitStatus>()?.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS;

    static bool IsHere(SceneObject foe) => foe is { Destroyed: false, ActiveInScene: true };
}
