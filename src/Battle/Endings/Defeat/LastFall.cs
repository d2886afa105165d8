namespace Fablemarch.Battle;

/// <summary>
/// Shows in a close-up how the last hero of a lost battle falls. Moves the enemy who has won to the hero, and hides all
/// other units. Afterwards, <see cref="DefeatScene"/> places the other heroes beside these two.
/// </summary>
static class LastFall
{
    /// <summary>Share of the fall that is shown in slow motion, and its speed.</summary>
    const float Folded = 0.55f, Speed = 0.68f;

    static BattleEnding Ending => BattleContext.Controller!.Ending;

    /// <summary>
    /// Whether a unit is the enemy who stands beside the last hero. Always false without a window, and as long as a
    /// hero fights.
    /// </summary>
    public static bool IsVictor(StageAnimationHandler unit) =>
        BattleContext.Controller?.Ending is { LastHero: not null, Victor: var victor }
        && victor == unit.Object;

    /// <summary>
    /// Plays a clip of the winner, and blends into it. Only walking interrupts its cheering: it has won, so it doesn't
    /// attack, flinch or fall any more.
    /// </summary>
    public static void PlayVictor(StageAnimationHandler victor, ClipState clip)
    {
        var clips = victor.Clips;
        if (clip == clips.Move || clip == clips.Cheer || clip == clips.Idle && clips.Cheer is not { On: true })
            LastBlow.BlendInto(victor, clip);
    }

    /// <summary>Lets the winner cheer from now on.</summary>
    public static void Cheer(StageAnimationHandler victor)
    {
        const float RisingSeconds = 0.7f; // The winner may kneel after the blow, and raises a weapon over the head.
        if (victor.Clips.Cheer is not { } cheer) return;
        cheer.Wrap = Wrap.Loop;
        LastBlow.BlendInto(victor, cheer, RisingSeconds);
    }

    /// <summary>Starts the picture. The battle isn't lost until the hero lies on the ground.</summary>
    public static void Show(StageAnimationHandler hero, SceneObject? killer)
    {
        if (!hero.Loop.View.HasWindow) return; // PERF: without a window, no picture is drawn.
        if (Ending.Phase > EndingPhase.Fight) return; // Companions fall after the last hero.
        var foes = new List<SceneObject>();
        BattleContext.Units.GetRedTeam(false, foes);
        if (DefeatCast.ChooseVictor(foes, killer) is not { } victor
            || victor.Get<StageAnimationHandler>() is not { } striker)
        {
            return;
        }
        if (!BattleContext.Clock.isDeath) hero.DeathHandling.SlowTime(); // An ally still fights.
        Ending.ShowLastHero(hero.Object);
        HideOthers(hero.Object, victor);
        Enlarge(victor);
        if (striker.IsDown) striker.playIdle(); // Otherwise the winner would lie there during the blow.
        BringTogether(hero.Object, victor);
        Ending.VictorHeight = MeasureCheer(victor);
        BattleContext.Camera.CloseUps.ShowWinners([hero.Object], [hero.Object, victor], CloseUpText.None, isCut: true);
        LastBlow.Hold(striker, hero.Object);
        victor.Get<Figure>()?.CutPose();
        ShowFace(hero, victor);
        hero.Start(FoldUp(hero));
        BattleContext.Controller!.Start(HideEffects());
    }

    /// <summary>Hides the effects of others until the heroes appear beside the last one.</summary>
    static IEnumerator<Wait> HideEffects()
    {
        var camera = BattleContext.Camera.mainCamera;
        int layers = camera.Layers;
        EffectLayerManager.getInstance().HideFightEffects();
        while (!Ending.HaveGathered) yield return Wait.Frame;
        camera.Layers = layers; // The player may have switched some off.
    }

    /// <summary>
    /// Draws a very small winner larger from this picture on. Otherwise, the player wouldn't find it among the heroes.
    /// </summary>
    static void Enlarge(SceneObject victor)
    {
        const float LeastHeight = 2;
        if (victor.Get<Figure>() is { } figure) figure.Size *= MathF.Max(1, LeastHeight / VisualSize.Of(victor).Height);
    }

    /// <summary>
    /// Returns the largest height that the winner reaches while it cheers, with the things in its hands.
    /// </summary>
    internal static float MeasureCheer(SceneObject victor)
    {
        const int Moments = 8; // Number of poses of the clip that are measured.
        if (victor.Get<Figure>() is not { Model: { } model } figure || model.Clip("cheer") is not { } cheer) return 0;
        float height = Enumerable.Range(0, Moments)
            .Max(i => model.MeasurePose(cheer.Name, cheer.Length * i / Moments).High.Y);
        return height * figure.Size * victor.Transform.LocalScale.Y;
    }

    /// <summary>
    /// Lets the hero fall away from the winner, on the back, so that the face stays visible. The clip lasts as long as
    /// the usual one.
    /// </summary>
    static void ShowFace(StageAnimationHandler hero, SceneObject victor)
    {
        BattleContext.Camera.CloseUps.IsWinnerAtRight = LastBlow.FindDrawnPlace(victor).X > hero.Transform.Position.X;
        hero.Clips.SelectDeath();
        if (hero.Clips.Death is not { } death) return;
        death.Wrap = Wrap.Hold;
        hero.Clips.PlayAnew(death, 1);
        hero.Transform.Rotation = FallCloseUp.FindDirection(hero.Object);
        hero.Object.Get<Figure>()?.EndTurn(); // Otherwise the hero would turn in slow motion.
    }

    /// <summary>
    /// Draws the winner beside the last hero until the battle is over, even if it leaves this place to attack an ally
    /// of the heroes. During the blow, it stands where the blow touches the hero. Must be called once in each frame.
    /// </summary>
    public static void KeepVictor()
    {
        // Speed of the step to the hero and of the way back, in units of length per real second.
        const float Forth = 14, Back = 5;
        if (Ending is not { VictorPlace: { } place, Victor: var victor, LastHero: { } hero }
            || victor.OrNull()?.Get<ReactionPose>() is not { } pose)
        {
            return;
        }
        var figure = victor!.Get<Figure>()!;
        bool isStriking = LastBlow.IsStriking(victor);
        float step = Ending.VictorStep,
            missing = isStriking ? LastBlow.FindMissingWay(figure, hero.Get<Figure>()!).X : -step;
        float most = (isStriking ? Forth : Back) * victor.Loop.Clock.RealDelta;
        if (isStriking && step == 0) most = float.MaxValue; // The picture begins with the blow.
        Ending.VictorStep = step += Math.Clamp(missing, -most, most);
        var from = victor.Transform.Position + pose.Lag;
        pose.SideOffset = place.X + step - from.X;
        pose.DepthOffset = place.Z - from.Z;
        // The camera measures it in this frame.
        figure.PoseOffset = new() { Shift = new Vector3(pose.SideOffset, 0, pose.DepthOffset) + pose.Lag };
    }

    /// <summary>Whether a unit is the winner of a lost battle, and has been moved to the last hero.</summary>
    public static bool IsBesideHero(StageAnimationHandler unit) => IsVictor(unit) && Ending.VictorPlace != null;

    static void HideOthers(SceneObject hero, SceneObject victor)
    {
        BattleEndSequence.HideDisplay(isAtOnce: true);
        if (BattleContext.Field.stageEvent is { } story)
        {
            story.EndWordsOfFight();
            // Usually it fades out, which takes too long in slow motion.
            story.talkevent?.Object.Active = false;
        }
        BattleContext.Field.Object.Get<BattleLabelLayout>()?.EndAll();
        BattleContext.Field.skillrangemanager.DirectRemoveAllRange();
        BattleContext.Field.interactionManager?.BurstAll(hasEffect: false);
        BattleContext.Units.GroupControl.HideOthers(victor, hasEffect: false);
        // A boss who has been beaten before sits there, and would do so behind the heroes later.
        if (Ending.Boss is { } beaten && beaten != victor) beaten.Active = false;
        Ending.Boss = null;
        var allies = new List<SceneObject>();
        BattleContext.Units.GetBlueTeam(false, allies);
        foreach (var ally in allies.Where(ally => !DefeatCast.Fallen.Contains(ally)))
            ally.Get<StageAnimationHandler>()?.CorpseRemoval.Vanish(hasEffect: false);
        foreach (var other in DefeatCast.Fallen)
            if (other != hero) other.Get<Figure>()?.Enabled = false; // Until the heroes sit up.
    }

    /// <summary>
    /// Moves the hero to a place with enough room for the row of all heroes, and the winner to the hero if it can walk.
    /// The player doesn't see the movement, because the camera changes its position in the same frame.
    /// </summary>
    static void BringTogether(SceneObject hero, SceneObject victor)
    {
        VictoryCheer.StandWhereDrawn(hero);
        var (place, row) = DefeatScene.OfLineup().ChoosePlaces(victor, out int index);
        if (index >= 0) Move(hero, row[index]);
        if (!DefeatCast.CanWalk(victor)) return;
        // A small winner steps in front of the row later. It couldn't strike the hero from there.
        place.Z = MathF.Max(place.Z, hero.Transform.Position.Z);
        Move(victor, place);
        Ending.VictorPlace = place;
        KeepVictor();

        static void Move(SceneObject unit, Vector3 place)
        {
            unit.Transform.Position = place;
            unit.Get<Agent>()?.Warp(place);
        }
    }

    /// <summary>
    /// Lets the hero fold up in slow motion, from the pose of the blow. Otherwise the hero would stand upright once
    /// more afterwards.
    /// </summary>
    static IEnumerator<Wait> FoldUp(StageAnimationHandler hero)
    {
        yield return Wait.Frame; // Now the slow motion has begun.
        // In slow motion, the blow would press the hero down until the end. Then the hero would hop.
        hero.Object.Get<ReactionPose>()?.EndHitReaction();
        while (BattleContext.Clock.isDeath && hero.Clips.Death is { On: true } fall)
        {
            if (fall.Time < fall.Length * Folded) fall.Time += hero.Loop.Clock.RealDelta * Speed;
            yield return Wait.Frame;
        }
    }
}
