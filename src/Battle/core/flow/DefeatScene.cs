namespace Fablemarch.Battle;

/// <summary>
/// Arranges the picture of a defeat: the heroes kneel in front, and the boss who has won stands behind them. In story battles the heroes get up
/// again.
/// </summary>
sealed class DefeatScene(List<SceneObject> heroes)
{
    /// <summary>Smallest and largest distance of the front row from the section's front edge.</summary>
    const float FrontRowDistance = 2.6f, MaxFrontRowDistance = 6;

    /// <summary>Seconds after which the clip for a lost battle shows a hero on the knees.</summary>
    const float Kneeling = 0.5f;

    /// <summary>Seconds for blending into the idle pose.</summary>
    const float IdleBlendSeconds = 0.35f;

    /// <summary>Seconds in which the boss walks to its place and turns to the player.</summary>
    const float BossMoveSeconds = 1.2f;

    /// <summary>Seconds after which the heroes appear, while the boss is still walking.</summary>
    const float SecondsBeforeHeroes = 0.5f;

    /// <summary>Distance between the front row and the boss: for one who stands behind the heroes, and for a small one who stands in front of them.</summary>
    const float BehindHeroes = VictoryCheer.Behind + 0.6f, BeforeHeroes = 2;

    /// <summary>
    /// Apart: least distance between two kneeling heroes to the side. Air: factor for the widths of broad heroes, who need more. Beside: free space
    /// at each side of a boss in front of the row, because the heroes also hold things. BeforeBoss: the same for a boss behind the row, whom a banner would
    /// cover. BesideFallen: free space between a fallen hero and the winner. BehindFallen: distance behind fallen heroes at which the winner passes them.
    /// </summary>
    const float Apart = VictoryCheer.Apart * 0.8f, Air = 1.15f, Beside = 0.9f, BeforeBoss = 1.3f, BesideFallen = 0.4f, BehindFallen = 1;

    /// <summary>Distance up to which an ordinary enemy stands beside the last hero who falls.</summary>
    const float NearHero = 4;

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

    /// <summary>Speed with which the boss turns to the player, per second and relative to the missing angle.</summary>
    const float TurnSpeed = 12;

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>First and last position along x at which the middle of the row can be.</summary>
    static (float First, float Last) Ends => (VictoryCheer.Corner.X + FromEnds, VictoryCheer.Corner.X + Controller.waveLength - FromEnds);

    /// <summary>Fallen heroes who still lie in the picture.</summary>
    public static IEnumerable<SceneObject> Fallen =>
        BattleContext.Heroes.heros.OfType<SceneObject>().Where(static hero => hero is { Destroyed: false, ActiveInScene: true });

    /// <summary>The ally whose fall has lost the battle. Null if there is none.</summary>
    static SceneObject? FallenAlly =>
        BattleContext.Units.GetLinkUnit() is { ActiveInScene: true } friend && friend.Get<StageUnitStatus>()!.isDie() ? friend : null;

    /// <summary>
    /// Finds the enemy who stands for all winners: a boss, or else the one who has struck the last hero, or else the tallest of those beside the hero, or
    /// else the nearest one. Null if none is left.
    /// </summary>
    public static SceneObject? FindVictor(List<SceneObject> foes, SceneObject? killer = null)
    {
        if (Controller.Ending.Victor.OrNull() is { } chosen && IsStanding(chosen)) return chosen;
        SceneObject[] fallen = FallenAlly.OrNull() is { } ally ? [ally] : [.. Fallen];
        return Controller.Ending.Victor = foes.Where(static foe => IsStanding(foe) && (CanWalk(foe) || IsBoss(foe)))
            .MaxBy(foe => (IsBoss(foe), foe == killer, BelongsTo(foe, fallen) ? VisualSize.Of(foe).Height : -DistanceOf(foe, fallen)));
    }

    /// <summary>Returns the ally whose fall has lost the battle, or else the hero who has fallen last, and all who lie there, too.</summary>
    public static List<SceneObject> FindFallen(SceneObject victor)
    {
        const float Together = 6; // Distance up to which the camera shows several of them.
        var ally = FallenAlly;
        var last = ally != null ? ally : Controller.Ending.LastHero.OrNull();
        var nearest = last != null ? last : Fallen.MinBy(hero => Vector3.Distance(hero.Transform.Position, victor.Transform.Position));
        var lying = Fallen.Where(hero => Vector3.Distance(hero.Transform.Position, nearest!.Transform.Position) < Together);
        return ally == null ? [.. lying] : [ally, .. lying];
    }

    /// <summary>Shows how the last hero falls beside the winner. The battle isn't lost until the hero lies on the ground.</summary>
    public static void ShowLastFall(StageAnimationHandler hero, SceneObject? killer)
    {
        if (!Controller.Loop.View.HasWindow) return;
        var foes = new List<SceneObject>();
        BattleContext.Units.GetRedTeam(false, foes);
        if (FindVictor(foes, killer) is not { } victor) return;
        BattleEndSequence.HideDisplay();
        BattleContext.Field.interactionManager.OrNull()?.BurstAll();
        Controller.Ending.LastHero = hero.Object;
        var fallen = FindFallen(victor);
        BattleContext.Camera.Moments.ShowWinners(fallen, [.. fallen, victor], hasBanner: false);
        hero.Start(FoldUp(hero));
    }

    /// <summary>Lets the last hero fold up in slow motion, from the pose of the blow. Otherwise the hero would stand upright once more afterwards.</summary>
    static IEnumerator<Wait> FoldUp(StageAnimationHandler hero)
    {
        const float Folded = 0.4f, Speed = 0.5f; // Share of the fall that is shown in slow motion, and its speed.
        yield return Wait.Frame; // Now the slow motion has begun.
        while (BattleContext.Clock.isDeath && hero.Clips.Death is { On: true } fall)
        {
            if (fall.Time < fall.Length * Folded) fall.Time += hero.Loop.Clock.RealDelta * Speed;
            yield return Wait.Frame;
        }
    }

    /// <summary>Removes all objects and all enemies but one from the picture, also those who appear late.</summary>
    public static IEnumerator<Wait> HideOthers(List<SceneObject> foes)
    {
        const float CheckInterval = 0.2f;
        BattleContext.Field.interactionManager.OrNull()?.BurstAll();
        var victor = FindVictor(foes);
        if (victor != null) VictoryCheer.StandWhereDrawn(victor);
        while (Controller is { Destroyed: false, Loop.View.HasWindow: true }) // PERF: without a window, no picture is drawn.
        {
            BattleContext.Units.GroupControl.HideOthers(victor);
            yield return Wait.Seconds(CheckInterval);
        }
    }

    /// <summary>Lets the enemy who stands for the winners run to the fallen heroes and cheer there, so that the camera comes close to all.</summary>
    public static IEnumerator<Wait> MeetFallen(SceneObject victor, List<SceneObject> fallen)
    {
        if (!CanWalk(victor) || victor.Get<StageAnimationHandler>() is not { } actor) yield break;
        foreach (var one in fallen) VictoryCheer.StandWhereDrawn(one);
        ComeToEdge(victor);
        var from = victor.Transform.Position;
        var boxes = fallen.ConvertAll(static hero => hero.Get<Figure>()!.MeasurePose());
        float beside = VisualSize.Of(victor).Girth + BesideFallen, low = boxes.Min(static box => box.Low.X), high = boxes.Max(static box => box.High.X);
        var (first, last) = Ends;
        // Near an end of the section, the other side is better, because the winner would later pass the fallen heroes on its way to the row.
        bool comesFromLeft = from.X < (low + high) / 2, isLeft = comesFromLeft ? low - beside >= first : high + beside > last;
        var place = new Vector3(isLeft ? low - beside : high + beside, 0, boxes.Max(static box => box.High.Z));
        float detour = isLeft == comesFromLeft ? 0 : MathF.Max(0, BehindFallen + (place.Z - from.Z) / 2);
        yield return Wait.For(Arrange(victor, place, detour));
        if (IsHere(victor)) actor.SetState(ActorState.CHEER, []);
    }

    /// <summary>Moves a winner who is outside the picture to its edge, so that the camera needn't draw back.</summary>
    static void ComeToEdge(SceneObject victor)
    {
        if (!VictoryCheer.IsOutside(victor)) return;
        var (left, right) = BattleContext.Camera.Moments.FindEdges(victor.Transform.Position);
        float girth = VisualSize.Of(victor).Girth;
        victor.Transform.Position += new Vector3(left.Low > 0 ? left.Low - girth : right.High < 0 ? right.High + girth : 0, 0, 0);
    }

    /// <summary>
    /// Places the heroes on their knees in a row, in front of the boss if there is one. All look at the player then.
    /// </summary>
    public IEnumerator<Wait> SitUp(List<SceneObject> foes)
    {
        if (heroes.Count == 0) yield break;
        var boss = Controller.Loop.View.HasWindow ? FindVictor(foes) : null; // PERF: without a window, no picture is drawn.
        float middle = boss == null ? Controller.Middle.X : Math.Clamp(boss.Transform.Position.X, Ends.First, Ends.Last), edge = VictoryCheer.Corner.Z;
        float front = edge + (boss == null ? FrontRowDistance
            : Math.Clamp(boss.Transform.Position.Z - edge - DepthOf(boss), FrontRowDistance, MaxFrontRowDistance));
        var row = FindRow(boss, new(middle, 0, front));
        Controller.Ending.MoveOn(EndingPhase.Gathering);
        if (boss != null) VictoryCheer.StandWhereDrawn(boss);
        var way = Controller.Start(Arrange(boss, new(middle, 0, front + (boss == null ? 0 : DepthOf(boss)))));
        foreach (var hero in heroes)
            if (hero.ActiveInScene) BattleContext.Heroes.PlayHeroExit(hero); // The last one, who still lies there.
        yield return Wait.Seconds(SecondsBeforeHeroes); // Otherwise the boss would walk through the heroes.
        yield return Wait.For(Kneel(row, boss == null ? [] : [boss]));
        yield return way;
    }

    /// <summary>Lets the boss run to its place and turn to the player there. Bosses that can't walk only turn.</summary>
    /// <param name="detour">Distance by which the middle of the way is farther back than the straight line.</param>
    static IEnumerator<Wait> Arrange(SceneObject? boss, Vector3 place, float detour = 0)
    {
        const float RunSeconds = BossMoveSeconds * 0.7f;
        var from = boss == null ? place : boss.Transform.Position;
        if (boss != null) boss.Get<StageAnimationHandler>()?.playIdle(); // A cheering boss couldn't run.
        bool isMoving = boss != null && CanWalk(boss) && Vector3.Distance(from, place) > Step;
        for (float t = 0; t < BossMoveSeconds; t += Controller.Clock.Delta)
        {
            if (boss != null)
            {
                var turn = boss.Transform.Rotation;
                if (isMoving) VictoryCheer.Run(boss, from, place, t / RunSeconds, detour);
                var direction = isMoving && t < RunSeconds ? boss.Transform.Rotation : Angles.Yaw(IsSmall(boss) ? SmallBossTurn : 180);
                boss.Transform.Rotation = Quaternion.Slerp(turn, direction, MathF.Min(1, TurnSpeed * Controller.Clock.Delta));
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
                fail.Time = Kneeling + i * VictoryCheer.Later * 2; // Otherwise the heroes would appear upright.
            }
            // The camera sets out with the first hero. Otherwise the lower edge of the screen would cut the heroes off until all have appeared.
            BattleContext.Camera.Moments.ShowWinners(heroes, centre);
            yield return Wait.Seconds(VictoryCheer.Later / 2); // Played at the same time, the sounds would be five times as loud.
        }
    }

    /// <summary>Lets the heroes get up one after the other.</summary>
    public IEnumerator<Wait> GetUp()
    {
        yield return Wait.Seconds(BossMoveSeconds / 3);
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

    /// <summary>Returns the distance of a boss behind the front row. A small one stands in front, because it would hardly stand out in the row.</summary>
    static float DepthOf(SceneObject boss) => IsSmall(boss) ? -BeforeHeroes : BehindHeroes + VisualSize.Of(boss).Girth / 2;

    /// <summary>Whether the heroes would hide a boss who stands behind them.</summary>
    static bool IsSmall(SceneObject? boss) => boss != null && VisualSize.Of(boss).Height < Tall;

    /// <summary>Whether an enemy isn't an object or a trap.</summary>
    static bool CanWalk(SceneObject foe) =>
        foe.Get<StageUnitStatus>()?.getUnit() is { hero_move_speed: > 0 } unit && !Unit.isObject(unit.kind);

    /// <summary>Whether an enemy stands beside falling heroes, or is a boss, who can be anywhere.</summary>
    static bool BelongsTo(SceneObject foe, IReadOnlyCollection<SceneObject> heroes) => IsBoss(foe) || DistanceOf(foe, heroes) < NearHero;

    static float DistanceOf(SceneObject foe, IReadOnlyCollection<SceneObject> heroes) =>
        heroes.Select(hero => Vector3.Distance(hero.Transform.Position, foe.Transform.Position)).DefaultIfEmpty().Min();

    static bool IsBoss(SceneObject foe) => foe.Get<StageUnitStatus>()?.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS;

    /// <summary>Whether an enemy hasn't fallen, too, shortly after the last hero.</summary>
    static bool IsStanding(SceneObject foe) => IsHere(foe) && foe.Get<StageUnitStatus>()?.isDie() != true;

    static bool IsHere(SceneObject foe) => foe is { Destroyed: false, ActiveInScene: true };
}
