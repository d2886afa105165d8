namespace Fablemarch.Battle;

// Lets the boss, or another actor, get up after the battle, and speak between the heroes.
sealed partial class StoryDirector
{
    /// <summary>Seconds for which the camera follows an actor who gets up, and the heroes who make room.</summary>
    const float GatheringSeconds = 3.5f;

    /// <summary>Seconds for which the heroes run before the body of the boss folds up.</summary>
    const float SecondsBeforeFolding = 0.6f;

    /// <summary>
    /// How far listening heroes turn to the camera, relative to the turn towards the speaker. Flat clothes would look
    /// thin from their side.
    /// </summary>
    const float TowardsSpectator = 6;

    /// <summary>
    /// Longest time in seconds for each wait before a boss gets up: until it has fallen, and until its body has
    /// disappeared.
    /// </summary>
    const float LongestFall = 4;

    /// <summary>
    /// Lets the dead boss, or another actor, appear to speak after the boss's body has disappeared. With a window, the
    /// heroes run to both sides first, and all actors who have appeared stay visible while the heroes cheer.
    /// </summary>
    IEnumerator<Wait> GetUp(SceneObject actor)
    {
        var ending = BattleContext.Controller!.Ending;
        watcher.Release(actor); // The unit may come down from its tree to speak.
        // PERF: without a window, no picture is drawn.
        bool isGuest = BattleContext.IsOver && scene.Loop.View.HasWindow;
        if (isGuest)
        {
            // Height up to which an actor is drawn larger, because all look at it, and the largest factor.
            const float Tall = 3.2f, MaxFactor = 1.25f;
            actor.Get<Figure>()!.Size *= Math.Clamp(Tall / VisualSize.Of(actor).Height, 1, MaxFactor);
            ending.Guests.Add(actor);
        }
        actor.Transform.LocalPosition = places.FindPlaceToRise(actor);
        actor.Transform.LocalEuler = new(0, TowardsCameraAngle, 0);
        if (isGuest) yield return Wait.For(ClearStage(actor));
        ending.MoveOn(EndingPhase.Speech);
        if (BattleContext.Units.boss is { } fallen)
        {
            var figure = fallen.Get<Figure>()!;
            yield return Wait.For(WaitWhile(() => IsShown(fallen) && figure.Enabled));
            if (IsShown(fallen)) figure.Enabled = false;
            BattleContext.Camera.CloseUps.EndFall(); // Otherwise the boss would get up outside of the picture.
        }
        yield return Wait.For(Enter(actor, actor.Transform.LocalPosition, TowardsCameraAngle));
    }

    /// <summary>
    /// Shows the boss until it lies on the ground, then the heroes until they have made room for the actor who gets up
    /// next. The body folds up meanwhile.
    /// </summary>
    IEnumerator<Wait> ClearStage(SceneObject actor)
    {
        var ending = BattleContext.Controller!.Ending;
        var body = ending.Phase >= EndingPhase.Speech ? null : ending.Boss;
        var corpse = body == null ? null : body.Get<StageAnimationHandler>()?.CorpseRemoval;
        // The boss may have fallen before the last monsters.
        if (body != null) BattleContext.Camera.CloseUps.ShowFall(body, null);
        // The results of a chain attack show the boss with those who have struck it.
        yield return Wait.For(WaitWhile(static () => BattleEnding.IsBehindChainResults));
        var heroes = StopHeroes();
        // Before the heroes run away, the player sees how the boss falls, and who has defeated it.
        yield return Wait.For(WaitWhile(static () => !BattleContext.Clock.IsDefaultTimeScale()));
        BattleContext.Controller!.Start(VictoryCheer.CheerBesideFall());
        yield return Wait.For(WaitWhile(static () => BattleContext.Camera.CloseUps.IsFallUnfinished));
        yield return Wait.For(WaitWhile(() => corpse is { HasFallen: false }));
        // The close-up may have moved the body away from the end of the section.
        actor.Transform.LocalPosition = places.FindPlaceToRise(actor);
        var way = scene.Start(MakeRoom(heroes, actor));
        // From now on, the camera shows the heroes, too, and has room for the actor.
        BattleContext.Camera.CloseUps.EndFall();
        scene.Start(Zoom(true, BattleContext.Camera.updateMainCameraZoomIn(actor, GatheringSeconds)));
        approached = actor;
        // Otherwise the middle of the picture would be empty until the actor gets up.
        yield return Wait.For(Pause(SecondsBeforeFolding));
        ending.Boss = null;
        yield return Wait.For(WaitWhile(() => !way.Ended));
    }

    /// <summary>Ends the fight for all heroes, who use no more skills then. Returns those who can gather.</summary>
    static List<SceneObject> StopHeroes()
    {
        List<SceneObject> heroes = [];
        BattleContext.Units.GetBlueTeam(false, heroes);
        heroes = VictoryCheer.FindParty(heroes);
        foreach (var hero in heroes)
        {
            if (hero.Get<StageUnitStatus>()!.isEnd()) continue;
            hero.Get<StageAIHandler>()!.setHeroEnd();
            // Otherwise a hero who was shrunk would stay so.
            BattleContext.Field.buffmanager.removeAllBuff(hero, false);
        }
        return heroes;
    }

    /// <summary>Waits as long as a condition is true, but not longer than a fall takes, and not after a tap.</summary>
    IEnumerator<Wait> WaitWhile(Func<bool> holds)
    {
        for (float passed = 0; holds() && passed < LongestFall && !IsTouchedAway(); passed += scene.Clock.Delta)
            yield return Wait.Frame;
    }

    /// <summary>Lets the heroes run to both sides of all actors, and look at the one who gets up next.</summary>
    IEnumerator<Wait> MakeRoom(List<SceneObject> heroes, SceneObject actor)
    {
        yield return Wait.For(new VictoryCheer(heroes, [.. actors.FindAll(IsShown).Except([actor]), actor]).Gather());
        foreach (var hero in heroes)
        {
            if (hero == null) continue;
            int side = MathF.Sign(actor.Transform.Position.X - hero.Transform.Position.X);
            hero.Transform.Face(new(side, 0, -TowardsSpectator));
        }
    }
}
