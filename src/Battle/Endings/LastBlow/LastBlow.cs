namespace Fablemarch.Battle;

/// <summary>
/// Shows the hero who has defeated the last boss, or the winner of a lost battle, in the pose of the blow, as long as
/// the slow motion lasts. Otherwise the hero would already stand at rest, because all heroes stop as soon as the battle
/// is over. The hero turns to the side on which the boss is drawn.
/// </summary>
static class LastBlow
{
    /// <summary>
    /// Seconds between the moment of a spell (AfterSpell) or of another shot (BeforeShot) and that of the pose that is
    /// held. After a spell, the staff points at the boss. Before a shot, weapons are aimed.
    /// </summary>
    const float AfterSpell = 0.06f, BeforeShot = -0.08f;

    /// <summary>
    /// Seconds between a hit and the first and the last pose that can be held, and between two of them. A weapon moves
    /// so fast that it points at the ground 0.01 s after the hit. The moment of the hit itself isn't among them,
    /// because the hit would be repeated.
    /// </summary>
    const float FirstMoment = -0.02f, LastMoment = 0.01f, NextMoment = 0.006f;

    /// <summary>
    /// Share of the boss's fall that is shown while the slow motion lasts, so that the boss tips over as soon as it
    /// ends, and its speed.
    /// </summary>
    public const float Recoil = 0.25f, RecoilSpeed = 0.5f;

    /// <summary>Seconds for blending into the next clip.</summary>
    const float BlendSeconds = 0.35f;

    /// <summary>Moment in seconds at which a clip shows a blow, or the pose of one.</summary>
    /// <param name="Effect">Number of the effect that the clip shows at this moment.</param>
    readonly record struct Blow(ClipState Clip, float Moment, bool IsShot, int Effect);

    /// <summary>
    /// Starts to hold the pose. Must be called before the battle ends. Does nothing if the battle goes on, or if the
    /// hero is dead.
    /// </summary>
    public static void Hold(StageAnimationHandler hero, SceneObject boss)
    {
        if (!hero.status.isDie() && FindPose(hero, boss) is { } pose) hero.Start(Hold(hero, boss, pose));
    }

    static IEnumerator<Wait> Hold(StageAnimationHandler hero, SceneObject boss, Blow pose)
    {
        var clip = pose.Clip;
        if (!BattleContext.Clock.isDeath || BattleContext.Phase != EndingPhase.LastHero)
            yield return Wait.Frame; // Now the battle is over, and the slow motion has begun.
        if (BattleContext.Phase == EndingPhase.Fight)
        {
            // After a round, the hero finishes the attack, because the fight goes on with the same clips.
            if (BattleContext.IsDecided) ShowHit(hero, boss, pose.IsShot);
            yield break;
        }
        var picture = BattleContext.Camera.CloseUps.Shot;
        if (picture == null) ShowHit(hero, boss, pose.IsShot);
        clip.MixFrom = null; // The legs belong to the pose. Otherwise, a unit that kicks would seem to walk.
        while (BattleContext.Clock.isDeath)
        {
            foreach (var other in hero.Clips.Skills) other?.Weight = 0; // An attack that still plays isn't seen.
            clip.Speed = 0;
            clip.Time = pose.Moment;
            clip.Weight = 1;
            clip.On = true; // In each frame, because the last story scene stops the hero later.
            if (picture == null) TurnTo(boss, hero);
            if (BattleContext.IsOver && picture is not { HasHit: false }) LetTipOver(boss);
            yield return Wait.Frame;
        }
        LeavePose(hero, clip);
        // A winner who saw another opponent would run on the spot beside the last hero.
        while (!BattleContext.IsOver && !hero.status.isDie())
        {
            if (hero.NowActorState == ActorState.MOVE) hero.playIdle();
            DefeatScene.TurnToPlayer(hero.Object); // The hero cheers, and the player should see the face.
            yield return Wait.Frame;
        }
    }

    /// <summary>Continues the first part of the boss's fall in spite of the slow motion.</summary>
    public static void LetTipOver(SceneObject boss)
    {
        if (boss.Get<StageAnimationHandler>()?.Clips.Death is not { On: true } fall) return;
        if (fall.Time < fall.Length * Recoil) fall.Time += boss.Loop.Clock.RealDelta * RecoilSpeed;
    }

    static void LeavePose(StageAnimationHandler hero, ClipState pose)
    {
        if (LastFall.IsVictor(hero)) LastFall.Cheer(hero);
        else if (hero.NowActorState == ActorState.IDLE && hero.Clips.Idle is { } idle) BlendInto(hero, idle);
        // A hero who cheers has begun to leave the pose.
        else if (hero.NowActorState != ActorState.CHEER) pose.On = false;
    }

    static void ShowHit(StageAnimationHandler hero, SceneObject boss, bool isShot)
    {
        var effect = new SceneObject("LastShot").Add<LastShotEffect>();
        effect.From = hero.Object.Get<Figure>();
        effect.Target = boss.Get<Figure>();
        effect.IsShot = isShot;
        if (!hero.aihandler.IsBlueTeam()) effect.Color = new(255, 64, 48);
    }

    /// <summary>
    /// Turns the winner to the side at which the fallen one is drawn, and away from the player, who would look along
    /// the weapon otherwise.
    /// </summary>
    static void TurnTo(SceneObject fallen, StageAnimationHandler winner)
    {
        // Degrees between the direction of the winner and that of the camera. Figures show their faces nevertheless.
        const float Direction = 35;
        float side = FindDrawnPlace(fallen).X < FindDrawnPlace(winner.Object).X ? -1 : 1;
        winner.Transform.Rotation = Angles.Yaw(side * Direction);
        // The last fall begins with a cut. The figure would turn in slow motion there.
        if (BattleContext.IsOver || winner.Object.Get<Figure>() is not { } figure) return;
        figure.Side = side;
        figure.EndTurn();
    }

    /// <summary>
    /// Whether a hero is in the pose of the last blow. Its clip stands still, so no more events of it can follow.
    /// </summary>
    public static bool IsHeldBy(StageAnimationHandler hero) =>
        hero.Clips.Skills.Exists(static clip => clip is { On: true, Speed: 0 });

    /// <summary>
    /// Whether a unit is in the pose of a last blow that must touch the opponent. Afterwards, it may still leave this
    /// pose.
    /// </summary>
    public static bool IsStriking(SceneObject unit)
    {
        if (!BattleContext.Clock.isDeath || unit.Get<StageAnimationHandler>() is not { } actor) return false;
        return actor.Clips.Skills.Exists(static clip =>
            clip is { On: true, Speed: 0 } && FindHit(clip) is { IsShot: false });
    }

    /// <summary>Returns the point with which a unit touches its opponent.</summary>
    public static Vector3 FindTip(Figure striker, Figure struck)
    {
        float side = MathF.Sign(LastShotEffect.MiddleOf(struck).X - LastShotEffect.MiddleOf(striker).X);
        return striker.FindTip(new(side, 0, 0),
            struck.Transform.Position.Y + FindHighest(striker.Object, struck.Object));
    }

    /// <summary>
    /// Returns the height up to which the winner of a lost battle touches the last hero. A boss is much taller, and
    /// holds some things over the hero's head. Null for a hero who strikes a boss.
    /// </summary>
    static float? FindHighest(SceneObject striker, SceneObject struck)
    {
        const float Chest = 0.65f; // Share of the hero's height.
        return BattleContext.Controller?.Ending.Victor == striker
            ? VisualSize.Of(struck).Height * Chest
            : null;
    }

    /// <summary>
    /// Returns how far a unit must move to the right and upwards so that its blow touches the opponent. Their bodies
    /// don't cover each other.
    /// </summary>
    public static Vector2 FindMissingWay(Figure striker, Figure struck)
    {
        // Distance of the weapon's end from the middle of the opponent, as a share of its half width.
        const float Depth = 0.4f;
        const float Apart = 0.85f; // Distance between both, as a share of the sum of their half widths.
        // Share of the larger half width that counts beside the last hero, over whom a boss may lean.
        const float Leaning = 0.6f;
        Vector3 middle = LastShotEffect.MiddleOf(struck), own = LastShotEffect.MiddleOf(striker);
        var tip = FindTip(striker, struck);
        float girth = VisualSize.Of(struck.Object).Girth, other = VisualSize.Of(striker.Object).Girth;
        bool isLastHero = FindHighest(striker.Object, struck.Object) != null;
        float nearest = isLastHero
            ? MathF.Min(girth, other) + MathF.Max(girth, other) * Leaning
            : girth * VisibleUnit.Solid + other;
        float side = MathF.Sign(middle.X - own.X);
        float toTouch = side * (middle.X - tip.X) - Depth * girth;
        float toKeepApart = side * (middle.X - own.X) - nearest * Apart;
        return new(side * MathF.Min(toTouch, toKeepApart), middle.Y - tip.Y);
    }

    /// <summary>Plays a clip, and blends from the pose of the last blow into it.</summary>
    public static void BlendInto(StageAnimationHandler hero, ClipState next, float seconds = BlendSeconds)
    {
        if (!next.On) (next.Speed, next.Time) = (1, 0);
        foreach (var clip in hero.Clips.Skills) clip?.Speed = 0; // The rest of an attack would still strike.
        hero.Clips.Player!.CrossFade(next.Name, seconds, StopMode.All);
    }

    /// <summary>Returns the position at which a unit is drawn, which may differ from its real one.</summary>
    internal static Vector3 FindDrawnPlace(SceneObject unit) =>
        unit.Transform.Position
        + (unit.Get<ReactionPose>()?.Offset ?? default);

    /// <summary>
    /// Returns the clip and the moment at which the blow looks strongest: in the hero's current skill, or in a normal
    /// attack. Null without any. For heroes who fight from afar, only clips with a shot count, because nothing else
    /// would show that they have struck the boss. The winner of a lost battle strikes with any blow, because it stands
    /// beside the last hero.
    /// </summary>
    static Blow? FindPose(StageAnimationHandler hero, SceneObject boss)
    {
        var clips = hero.Clips;
        var blows = LastFall.IsBesideHero(hero) ? FindAllBlows(clips) : [];
        if (blows.Count > 0) return FindStrongest(hero, boss, blows);

        var current = hero.Skills.Slot is >= SkillSlot.Fixed and { } slot && slot < clips.Skills.Count
            ? clips.Skills[slot]
            : null;
        if (FindHit(clips.NormalOf(0)) is { IsShot: true } usual)
        {
            float delay = hero.Object.Get<Figure>() is { Model.Weapon: "staff" } ? AfterSpell : BeforeShot;
            var shot = FindHit(current) is { IsShot: true } ofSkill ? ofSkill : usual;
            return shot with { Moment = shot.Moment + delay };
        }
        var hits = clips.Normal.Select(clips.NormalOf).Append(current).Select(FindHit);
        return FindStrongest(hero, boss, hits.OfType<Blow>());
    }

    /// <summary>Whether the last blow of a hero is a shot.</summary>
    /// <param name="missile">Receives the template of the missile. Null if there is none.</param>
    public static bool IsShot(StageAnimationHandler hero, SceneObject boss, out SceneObject? missile)
    {
        var blow = FindPose(hero, boss);
        missile = blow is { } found ? hero.Object.Get<ActorFxEvent>()?.GetFxEffectTemplate(found.Effect) : null;
        return blow is { IsShot: true };
    }

    /// <summary>Returns the blow that looks strongest, with the best moment around the hit. Null without any.</summary>
    static Blow? FindStrongest(StageAnimationHandler hero, SceneObject boss, IEnumerable<Blow> blows)
    {
        // Heights at which a weapon can end, as shares of the unit's height. For a higher boss, the unit leaps.
        const float Lowest = 0.2f, Highest = 0.6f;
        float aim = Math.Clamp(VisualSize.Of(boss).Height / VisualSize.Of(hero.Object).Height / 2, Lowest, Highest);
        Blow? strongest = null;
        float most = float.MinValue;
        foreach (var blow in blows)
            for (float late = FirstMoment; late < LastMoment; late += NextMoment)
            {
                var pose = blow with { Moment = blow.Moment + late };
                float strength = FindStrength(hero, boss, pose, aim);
                if (strength > most) (most, strongest) = (strength, pose);
            }
        return strongest;
    }

    /// <summary>Returns all moments at which a unit strikes without a shot.</summary>
    static List<Blow> FindAllBlows(UnitClips clips) =>
        [.. from clip in clips.Skills where clip != null from moment in clip.Clip.Events
            where moment.Name == "DamageEvent" select new Blow(clip, moment.Time, IsShot: false, moment.Number)];

    /// <summary>
    /// Returns how far the weapon reaches ahead at a moment of a clip. Less if it points above or below the boss, or if
    /// the unit bends down, because its face would be hidden.
    /// </summary>
    /// <param name="aim">Height at which the weapon should end, as a share of the unit's height.</param>
    static float FindStrength(StageAnimationHandler hero, SceneObject boss, Blow pose, float aim)
    {
        if (hero.Object.Get<Figure>() is not { Model: { } model } figure) return 0;
        string clip = pose.Clip.Name;
        float? highest = FindHighest(hero.Object, boss) / (figure.Size * hero.Transform.LocalScale.Y);
        var tip = model.FindTip(clip, pose.Moment, highest);
        float height = model.Standing.High.Y;
        float upright = MathF.Min(1, model.MeasurePose(clip, pose.Moment).High.Y / height);
        float aimed = 1 - MathF.Min(1, MathF.Abs(tip.Y / height - aim));
        return tip.Z * aimed * upright * upright;
    }

    /// <summary>
    /// Returns the last hit or shot that the clip has shown, or else its first one. Null if it has none.
    /// </summary>
    static Blow? FindHit(ClipState? clip)
    {
        if (clip == null) return null;
        Blow? found = null;
        foreach (var moment in clip.Clip.Events)
        {
            bool isShot = moment.Name.StartsWith("Throw", StringComparison.Ordinal);
            if ((isShot || moment.Name is "DamageEvent") && (found == null || moment.Time <= clip.Time))
                found = new(clip, moment.Time, isShot, moment.Number);
        }
        return found;
    }
}
