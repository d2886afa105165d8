using static Fablemarch.Battle.DefeatCast;

namespace Fablemarch.Battle;

/// <summary>
/// Arranges the picture of a defeat: the heroes kneel, and then sit there exhausted. The boss who has won stands behind
/// them. After a match, the whole other team stands there. <see cref="DefeatCast"/> chooses the boss.
/// </summary>
sealed partial class DefeatScene(List<SceneObject> heroes)
{
    /// <summary>Seconds after which the clip for a lost battle shows a hero on the knees.</summary>
    const float Kneeling = 0.5f;

    /// <summary>Seconds for blending into the idle pose.</summary>
    const float IdleBlendSeconds = 0.5f;

    /// <summary>Seconds in which the boss walks to its place and turns to the player.</summary>
    const float BossMoveSeconds = 1.2f;

    /// <summary>
    /// Seconds after which the heroes appear if the boss is still walking. Otherwise it would run through them.
    /// </summary>
    const float SecondsBeforeHeroes = 0.35f;

    /// <summary>
    /// Seconds for which the camera draws back before the heroes appear, if the boss is already at its place.
    /// </summary>
    const float CameraSeconds = 0.3f;

    /// <summary>
    /// Free space between the winner and its neighbours in the row, and between a fallen ally and the winner.
    /// </summary>
    const float BesideVictor = 0.55f, BesideFallen = 0.4f;

    /// <summary>Free space at each side of an enemy who cheers behind a gap in the row.</summary>
    const float BesideFriend = -0.1f;

    /// <summary>Largest number of enemies who cheer with the boss.</summary>
    const int MostFriends = 2;

    /// <summary>Distance up to which the boss and the last hero stay where they are.</summary>
    const float Step = 0.3f;

    /// <summary>
    /// Direction in degrees in which animals look that are longer than broad, because they are too narrow from the
    /// front.
    /// </summary>
    const float TurnOfLong = 210;

    /// <summary>Degrees by which the exhausted heroes turn from the player to the winner.</summary>
    const float TurnToVictor = 25;

    /// <summary>Clips of exhausted heroes who sit on the ground, in the order of the row.</summary>
    static readonly string[] rests = ["pants", "sulks", "dozes", "rubs", "wipes"];

    // Other enemies who cheer with the boss, and their distances to the right of the boss. The key is the number of the
    // hero at the right side of the gap in which the enemy stands.
    readonly Dictionary<int, SceneObject> friends = [];
    readonly Dictionary<int, float> friendAsides = [];

    /// <summary>Speed with which the boss turns to the player, per second and relative to the missing angle.</summary>
    const float TurnSpeed = 12;

    /// <summary>Share of the missing angle by which the boss turns in this frame.</summary>
    static float TurnShare => MathF.Min(1, TurnSpeed * Controller.Clock.Delta);

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>Creates the picture for all heroes of the lineup, also those who have fallen.</summary>
    public static DefeatScene OfLineup() => new([.. BattleContext.Heroes.Own]);

    /// <summary>Removes all objects and all enemies but one from the picture, also those who appear late.</summary>
    public static IEnumerator<Wait> HideOthers(List<SceneObject> foes)
    {
        const float CheckInterval = 0.2f;
        BattleContext.Field.interactionManager?.BurstAll();
        Controller.Ending.Boss = null; // A beaten boss folds up.
        var victor = ChooseVictor(foes);
        if (victor != null) VictoryCheer.StandWhereDrawn(victor);
        if (FallenAlly != null && Controller.Loop.View.HasWindow)
            foreach (var hero in Fallen) hero.Get<Figure>()?.Enabled = false; // Until the heroes sit up.
        // PERF: without a window, no picture is drawn.
        while (BattleContext.Controller is { Loop.View.HasWindow: true })
        {
            BattleContext.Units.GroupControl.HideOthers(victor);
            yield return Wait.Seconds(CheckInterval);
        }
    }

    /// <summary>
    /// Lets the winner cheer beside the last hero, or run to the ally whose fall has lost the battle.
    /// </summary>
    public IEnumerator<Wait> CheerBesideFallen(SceneObject victor)
    {
        var place = Controller.Ending.VictorPlace ?? ChoosePlaces(victor, out _).Boss;
        if (FallenAlly.OrNull() is { } ally)
        {
            float beside = VisualSize.Of(victor).Girth + VisualSize.Of(ally).Height + BesideFallen;
            Controller.Ending.VictorHeight = LastFall.MeasureCheer(victor);
            place = ally.Transform.Position
                + new Vector3(victor.Transform.Position.X < ally.Transform.Position.X ? -beside : beside, 0, 0);
        }
        if (CanWalk(victor) && IsFar(victor, place))
        {
            ComeToEdge(victor);
            yield return Wait.For(Arrange(victor, place));
        }
        if (IsHere(victor) && victor.Get<StageAnimationHandler>() is { } actor)
        {
            actor.playIdle(); // The state for cheering would end in the middle of the scene.
            LastFall.Cheer(actor);
        }
        yield return Wait.For(Arrange(victor, place));
    }

    /// <summary>Moves a winner who is outside the picture to its edge, so that the camera needn't draw back.</summary>
    static void ComeToEdge(SceneObject victor)
    {
        if (!BattleContext.Camera.IsOutside(victor)) return;
        var (left, right) = BattleContext.Camera.CloseUps.FindEdges(victor.Transform.Position);
        float girth = VisualSize.Of(victor).Girth, aside = 0;
        if (left.Low > 0) aside = left.Low - girth;
        else if (right.High < 0) aside = right.High + girth;
        victor.Transform.Position += new Vector3(aside, 0, 0);
    }

    /// <summary>
    /// Places the heroes on their knees in a row, in front of the boss if there is one. All look at the player then.
    /// The last hero still lies there, and the others appear.
    /// </summary>
    public IEnumerator<Wait> SitUp(List<SceneObject> foes)
    {
        if (heroes.Count == 0) yield break;
        // PERF: without a window, no picture is drawn.
        var boss = Controller.Loop.View.HasWindow ? ChooseVictor(foes) : null;
        if (boss != null) VictoryCheer.StandWhereDrawn(boss);
        if (boss != null) ChooseFriends(boss, foes);
        var (place, row) = ChoosePlaces(boss, out _);
        Controller.Ending.MoveOn(EndingPhase.Gathering);
        foreach (var (hero, goal) in heroes.Zip(row))
        {
            if (!hero.ActiveInScene || !IsFar(hero, goal)) continue;
            if (hero.Get<Figure>() is { Enabled: true }) BattleContext.Heroes.PlayHeroExit(hero);
            else hero.Active = false; // The player doesn't see this hero since the last one has fallen.
        }
        float delay = boss != null && IsFar(boss, place) ? SecondsBeforeHeroes : CameraSeconds;
        var way = Controller.Start(Arrange(boss, place));
        var arrivals = CallFriends(place, row);
        yield return Wait.For(Kneel(row, boss == null ? [] : [boss], delay, Controller.Ending.Friends));
        yield return way;
        foreach (var arrival in arrivals) yield return arrival; // The banner only appears when all have arrived.
    }

    /// <summary>Chooses other enemies who will cheer with the boss, each behind a gap in the row of heroes.</summary>
    void ChooseFriends(SceneObject boss, List<SceneObject> foes)
    {
        int left = CountAtLeft(boss);
        var gaps = Enumerable.Range(1, heroes.Count - 1).Where(gap => gap != left)
            .OrderByDescending(gap => Math.Abs(gap - left)); // From the ends of the row to the boss.
        var others = foes.Where(foe => foe != boss && IsStanding(foe) && CanWalk(foe));
        foreach (var (gap, foe) in gaps.Take(MostFriends).Zip(others)) friends[gap] = foe;
    }

    /// <summary>Lets these enemies run to their places, where they cheer.</summary>
    /// <param name="place">Of the boss.</param>
    /// <returns>Coroutines that end when the enemies have arrived.</returns>
    List<Coroutine> CallFriends(Vector3 place, Vector3[] row)
    {
        const float Behind = 1; // Distance behind the heroes.
        float depth = row.Max(static one => one.Z) + Behind, front = row.Min(static one => one.Z);
        List<Coroutine> arrivals = [];
        foreach (var (gap, foe) in friends)
        {
            Controller.Ending.Places[foe] =
                VictoryPlaces.PlaceInRank(place.X, friendAsides[gap], front, depth - front);
            Controller.Ending.Friends.Add(foe);
            arrivals.Add(Controller.Start(Join(foe, (arrivals.Count + 1) * VictoryCheer.Later)));
        }
        return arrivals;
    }

    /// <summary>Lets an enemy run into the picture and cheer there.</summary>
    /// <param name="delay">Seconds before.</param>
    static IEnumerator<Wait> Join(SceneObject foe, float delay)
    {
        const float RunSeconds = 0.8f;
        yield return Wait.Seconds(SecondsBeforeHeroes + CameraSeconds + delay); // The camera has drawn back.
        if (!IsHere(foe) || foe.Get<StageAnimationHandler>() is not { } actor) yield break;
        var place = Controller.Ending.Places[foe];
        VictoryCheer.StandWhereDrawn(foe);
        foe.Transform.Position = place;
        var from = VictoryCheer.MoveToEntrance(foe, place.Z);
        actor.CorpseRemoval.Return();
        actor.playIdle(); // Ends the cheering clip, which would prevent the running one.
        for (float t = 0; t < RunSeconds && IsHere(foe); t += Controller.Clock.Delta)
        {
            VictoryCheer.Run(foe, from, place, t / RunSeconds);
            yield return Wait.Frame;
        }
        if (!IsHere(foe)) yield break;
        VictoryCheer.Run(foe, from, place, 1);
        LastFall.Cheer(actor);
    }

    /// <summary>
    /// Lets the boss run to its place and turn to the player there. Bosses that can't walk only turn.
    /// </summary>
    static IEnumerator<Wait> Arrange(SceneObject? boss, Vector3 place)
    {
        const float RunSeconds = BossMoveSeconds * 0.7f, TurnSeconds = BossMoveSeconds / 3;
        if (boss == null) yield break;
        var from = boss.Transform.Position;
        bool isMoving = CanWalk(boss) && IsFar(boss, place);
        if (isMoving) boss.Get<StageAnimationHandler>()?.playIdle(); // A cheering boss couldn't run.
        for (float t = 0; t < (isMoving ? BossMoveSeconds : TurnSeconds) && IsHere(boss); t += Controller.Clock.Delta)
        {
            var turn = boss.Transform.Rotation;
            if (isMoving) VictoryCheer.Run(boss, from, place, t / RunSeconds);
            if (isMoving && t < RunSeconds)
                boss.Transform.Rotation = Quaternion.Slerp(turn, boss.Transform.Rotation, TurnShare);
            else TurnToPlayer(boss);
            yield return Wait.Frame;
        }
        if (isMoving && IsHere(boss) && boss.Get<StageAnimationHandler>() is { } actor) LastFall.Cheer(actor);
    }

    /// <summary>Turns a winner a little more to the player. Must be called in each frame.</summary>
    internal static void TurnToPlayer(SceneObject victor) =>
        victor.Transform.Rotation =
            Quaternion.Slerp(victor.Transform.Rotation, Angles.Yaw(IsLong(victor) ? TurnOfLong : 180), TurnShare);

    /// <summary>
    /// Lets the winners of a match run together into a row, where they cheer, and places the defeated heroes on their
    /// knees before them.
    /// </summary>
    public IEnumerator<Wait> SitBefore(List<SceneObject> winners)
    {
        if (heroes.Count == 0 || winners.Count == 0) yield break;
        if (Controller.Ending.LastHero is { } last)
        {
            int index = FindIndexInMatch(last);
            if (heroes.Remove(last)) heroes.Insert(index, last);
            foreach (var winner in winners.Where(winner => winner != Controller.Ending.Victor)) ReturnToEdge(winner);
        }
        foreach (var hero in heroes.Where(static hero => hero.ActiveInScene && hero != Controller.Ending.LastHero))
            BattleContext.Heroes.PlayHeroExit(hero);
        var (front, back) = FindRowsOfMatch([.. winners.OrderBy(static winner => winner.Transform.Position.X)]);
        var gathering = Controller.Start(new VictoryCheer(winners, []) { Row = back }.Gather(isCheering: true));
        yield return Wait.For(Kneel(front, [], CameraSeconds, winners));
        yield return gathering;
    }

    /// <summary>Shows a winner again who was hidden while the last hero fell, beyond an edge of the picture.</summary>
    static void ReturnToEdge(SceneObject winner)
    {
        VictoryCheer.StandWhereDrawn(winner);
        VictoryCheer.MoveToEntrance(winner, winner.Transform.Position.Z);
        winner.Get<StageAnimationHandler>()?.CorpseRemoval.Return();
    }

    /// <summary>
    /// Lets the defeated heroes appear on their knees, one after the other. The last one still lies there.
    /// </summary>
    /// <param name="centre">Those whom the camera shows with the heroes. May be empty.</param>
    /// <param name="delay">Seconds for which the camera draws back before. Otherwise, edges of the screen would cut the
    /// heroes off.</param>
    /// <param name="winners">Those who stand behind the heroes and look at the player, too. Null for none.</param>
    IEnumerator<Wait> Kneel(Vector3[] places, SceneObject[] centre, float delay, List<SceneObject>? winners = null)
    {
        foreach (var (hero, place) in heroes.Zip(places)) Controller.Ending.Places[hero] = place;
        BattleContext.Camera.CloseUps.ShowWinners([.. heroes, .. winners ?? []], centre);
        yield return Wait.Seconds(delay);
        for (int i = 0; i < heroes.Count; i++)
        {
            var hero = heroes[i];
            if (hero.ActiveInScene && hero == Controller.Ending.LastHero) continue;
            AppearKneeling(hero, places[i], i * VictoryCheer.Later * 2);
            // Played at the same time, the sounds would be five times as loud.
            yield return Wait.Seconds(VictoryCheer.Later / 2);
        }
    }

    /// <summary>Lets a fallen hero appear on the knees, with the face to the player.</summary>
    /// <param name="ahead">Seconds by which the hero's clip is ahead, so that not all move alike.</param>
    internal static void AppearKneeling(SceneObject hero, Vector3 place, float ahead)
    {
        (hero.Transform.Position, hero.Transform.Rotation) = (place, Angles.Yaw(180));
        hero.Get<Figure>()?.Enabled = true;
        BattleContext.Heroes.PlayHeroAppear(hero);
        hero.Get<Agent>()?.Warp(place);
        if (hero.Get<StageAnimationHandler>() is not { Clips.Fail: { } fail } actor) return;
        fail.Wrap = Wrap.Hold;
        actor.Clips.PlayAnew(fail, 1);
        fail.Time = Kneeling + ahead; // Otherwise the hero would appear upright.
    }

    /// <summary>Turns a hero to the player, and a little to the winner.</summary>
    static IEnumerator<Wait> LookUp(SceneObject hero)
    {
        float side = Controller.Ending.Victor is { } victor
            ? MathF.Sign(hero.Transform.Position.X - victor.Transform.Position.X)
            : 0;
        var goal = Angles.Yaw(180 + TurnToVictor * side);
        for (float t = 0; t < BossMoveSeconds && hero != null; t += Controller.Clock.Delta)
        {
            hero.Transform.Rotation = Quaternion.Slerp(hero.Transform.Rotation, goal, TurnShare);
            yield return Wait.Frame;
        }
    }

    /// <summary>
    /// Lets the heroes sit down exhausted, one after the other and each in a different way. The winner goes on
    /// cheering.
    /// </summary>
    public IEnumerator<Wait> Rest()
    {
        yield return Wait.Seconds(BossMoveSeconds / 3);
        for (int i = 0; i < heroes.Count; i++)
        {
            var hero = heroes[i];
            if (hero != null && hero.Get<ClipPlayer>() is { } clips)
            {
                clips.CrossFade(RestOf(i), IdleBlendSeconds, StopMode.All);
                Controller.Start(LookUp(hero));
            }
            yield return Wait.Seconds(VictoryCheer.Later);
        }
    }

    /// <summary>Returns the clip with which a hero of the row rests after the defeat.</summary>
    static string RestOf(int index) => rests[index % rests.Length];

    /// <summary>Whether a unit is much longer than broad, such as a fish or a dog.</summary>
    static bool IsLong(SceneObject unit)
    {
        const float Long = 1.4f; // Length relative to the width.
        if (unit.Get<Figure>() is not { Model: { } model }) return false;
        var (low, high) = model.Standing;
        return high.Z - low.Z > (high.X - low.X) * Long;
    }

    static bool IsFar(SceneObject unit, Vector3 place) => Vector3.Distance(unit.Transform.Position, place) > Step;
}
