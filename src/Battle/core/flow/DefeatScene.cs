namespace Fablemarch.Battle;

/// <summary>
/// Arranges the picture of a defeat: the heroes kneel in front, and the boss who has won stands behind them. In story battles the heroes get up
/// again.
/// </summary>
sealed class DefeatScene(List<SceneObject> heroes)
{
    /// <summary>
    /// FrontOfAll: distance of the front row from the section's front edge. Breath: seconds in which enemies move behind the heroes.
    /// Rising: seconds for blending into the idle pose.
    /// </summary>
    const float FrontOfAll = 2.6f, Breath = 1.2f, Rising = 0.35f;

    /// <summary>Smallest distance of the enemies from the section's front edge, so that they don't hide the heroes in front.</summary>
    const float Room = FrontOfAll + VictoryCheer.Behind + 1.8f;

    /// <summary>Distance of the boss from the section's front edge.</summary>
    const float BehindHeroes = FrontOfAll + VictoryCheer.Behind + 0.6f;

    /// <summary>Distance between two kneeling heroes to the side.</summary>
    const float Apart = VictoryCheer.Apart * 0.8f;

    /// <summary>Smallest distance between the middle of the row and both ends of the section.</summary>
    const float FromEnds = 5;

    /// <summary>Speed with which enemies turn to the player, per second and relative to the missing angle.</summary>
    const float Turning = 12;

    static StagePlayController Controller => BattleContext.Controller!;

    /// <summary>Finds the enemy who stands for all winners: a boss, or else the tallest of them. Null if none is left.</summary>
    public static SceneObject? FindVictor(List<SceneObject> foes) => foes.Where(static foe => IsHere(foe) && (CanWalk(foe) || IsBoss(foe)))
        .MaxBy(static foe => (IsBoss(foe) ? 100 : 0) + VisualSize.Of(foe).Height);

    /// <summary>Removes all objects from the picture.</summary>
    public static void Clear()
    {
        BattleContext.Field.interactionManager.OrNull()?.BurstAll();
        BattleContext.Units.GroupControl.HideThings();
    }

    /// <summary>
    /// Places the heroes on their knees in the front row, before the boss if there is one. The boss steps up behind them, and the other enemies make
    /// room. All look at the player then.
    /// </summary>
    public IEnumerator<Wait> SitUp(List<SceneObject> foes)
    {
        var boss = Controller.Loop.View.HasWindow ? FindVictor(foes) : null; // PERF: without a window, no picture is drawn.
        var corner = VictoryCheer.Corner;
        float middle = boss == null ? Controller.Middle.X
            : Math.Clamp(boss.Transform.Position.X, corner.X + FromEnds, corner.X + Controller.waveLength - FromEnds);
        yield return Wait.For(Kneel(FindRow(boss, new(middle, 0, corner.Z + FrontOfAll)), boss == null ? [] : [boss]));
        var others = foes.FindAll(static foe => IsHere(foe) && foe.Get<StageAnimationHandler>() != null);
        yield return Wait.For(Arrange(others, [.. others.Select((foe, i) => FindPlace(foe, i, boss, middle))]));
    }

    /// <summary>Lets enemies walk to their places, and turns them to the player.</summary>
    static IEnumerator<Wait> Arrange(List<SceneObject> foes, Vector3[] places)
    {
        const float Walking = Breath * 0.7f;
        Vector3[] from = [.. foes.Select(foe => foe.Transform.Position)];
        for (float t = 0; t < Breath; t += Controller.Clock.Delta)
        {
            for (int i = 0; i < foes.Count; i++)
            {
                if (foes[i] == null) continue;
                if (from[i] != places[i]) VictoryCheer.Run(foes[i], from[i], places[i], t / Walking);
                if (from[i] != places[i] && t < Walking) continue;
                var place = foes[i].Transform;
                place.Rotation = Quaternion.Slerp(place.Rotation, Angles.Yaw(180), MathF.Min(1, Turning * Controller.Clock.Delta));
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
        yield return Wait.Seconds(Breath / 3);
        foreach (var hero in heroes)
        {
            if (hero != null && hero.Get<ClipPlayer>() is { } clips) clips.CrossFade("idle", Rising, StopMode.All);
            yield return Wait.Seconds(VictoryCheer.Later);
        }
    }

    /// <summary>Returns the places of the heroes. They leave a gap for a small boss, whom they would hide when they stand.</summary>
    /// <param name="middle">Middle of the row.</param>
    Vector3[] FindRow(SceneObject? boss, Vector3 middle)
    {
        float gap = boss != null && VisualSize.Of(boss).Height < VisibleUnit.Tall ? VisualSize.Of(boss).Girth : 0;
        return [.. heroes.Select((_, i) =>
        {
            float aside = i - (heroes.Count - 1) / 2f;
            return middle + new Vector3(Apart * aside + (aside < 0 ? -gap : gap), 0, i % 2 * VictoryCheer.Behind);
        })];
    }

    /// <summary>Returns the place of an enemy in the picture: behind the heroes, and not in front of the boss.</summary>
    /// <param name="i">Number of the enemy. Every second one stands farther back.</param>
    static Vector3 FindPlace(SceneObject foe, int i, SceneObject? boss, float middle)
    {
        var place = foe.Transform.Position;
        float room = VictoryCheer.Corner.Z + Room, girth = VisualSize.Of(foe).Girth;
        if (foe == boss) return CanWalk(foe) ? new(middle, 0, VictoryCheer.Corner.Z + BehindHeroes + girth / 2) : place;
        if (place.Z < room) place.Z = room + i % 2 * VictoryCheer.Behind;
        if (boss == null) return place;
        float beside = VisualSize.Of(boss).Girth + girth, aside = place.X - middle;
        return MathF.Abs(aside) < beside ? place with { X = middle + (aside < 0 ? -beside : beside) } : place;
    }

    /// <summary>Whether an enemy isn't an object or a trap.</summary>
    static bool CanWalk(SceneObject foe) =>
        foe.Get<StageUnitStatus>()?.getUnit() is { hero_move_speed: > 0 } unit && !Unit.isObject(unit.kind);

    static bool IsBoss(SceneObject foe) => foe.Get<StageUnitStatus>()?.getUnit().kind is Unit.KIND.BOSS or Unit.KIND.MIDDLEBOSS;

    static bool IsHere(SceneObject foe) => foe is { Destroyed: false, ActiveInScene: true };
}
