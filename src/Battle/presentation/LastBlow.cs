namespace Fablemarch.Battle;

/// <summary>
/// Shows the hero who has defeated the last boss, or the winner of a lost battle, in the pose of the blow, as long as the slow motion lasts. Otherwise the
/// hero would already stand at rest, because all heroes stop as soon as the battle is over. The hero turns to the side on which the boss is drawn.
/// </summary>
static class LastBlow
{
    /// <summary>
    /// Seconds between the moment of a hit (AfterHit), a spell (AfterSpell) or another shot (BeforeShot) and that of the pose that is held. Without
    /// AfterHit, the hit would be repeated. After a spell, the staff points at the boss. Before a shot, weapons are aimed.
    /// </summary>
    const float AfterHit = 0.01f, AfterSpell = 0.06f, BeforeShot = -0.08f;

    /// <summary>
    /// Share of the boss's fall that is shown while the slow motion lasts, so that the boss tips over as soon as it ends, and its speed.
    /// </summary>
    const float Recoil = 0.25f, RecoilSpeed = 0.5f;

    /// <summary>Seconds for blending into the next clip.</summary>
    const float BlendSeconds = 0.25f;

    /// <summary>Starts to hold the pose. Must be called before the battle ends. Does nothing if the battle goes on, or if the hero is dead.</summary>
    public static void Hold(StageAnimationHandler hero, SceneObject boss)
    {
        if (hero.status.isDie() || FindClip(hero) is not { } clip) return;
        var (moment, isShot) = FindHit(clip)!.Value;
        moment += !isShot ? AfterHit : hero.Object.Get<Figure>() is { Model.Weapon: "staff" } ? AfterSpell : BeforeShot;
        hero.Start(Hold(hero, boss, clip, moment, isShot));
    }

    /// <summary>Starts to hold the pose at a moment of a clip in which a unit strikes.</summary>
    public static void Hold(StageAnimationHandler striker, SceneObject struck, (ClipState Clip, float Moment) blow) =>
        striker.Start(Hold(striker, struck, blow.Clip, blow.Moment, isShot: false));

    static IEnumerator<Wait> Hold(StageAnimationHandler hero, SceneObject boss, ClipState clip, float moment, bool isShot)
    {
        yield return Wait.Frame; // Now the battle is over, and the slow motion has begun.
        if (!BattleContext.IsOver && BattleContext.Controller.OrNull()?.Ending.LastHero == null) yield break;
        ShowHit(hero, boss, isShot);
        clip.MixFrom = null; // The legs belong to the pose. Otherwise, a unit that kicks would seem to walk.
        while (BattleContext.Clock.isDeath)
        {
            foreach (var other in hero.Clips.Skills) other?.Weight = 0; // An attack that still plays isn't seen.
            (clip.Speed, clip.Time, clip.Weight, clip.On) = (0, moment, 1, true); // In each frame, because the last story scene stops the hero later.
            TurnTo(boss, hero);
            if (BattleContext.IsOver && boss.Get<StageAnimationHandler>()?.Clips.Death is { On: true } fall && fall.Time < fall.Length * Recoil)
                fall.Time += hero.Loop.Clock.RealDelta * RecoilSpeed;
            yield return Wait.Frame;
        }
        if (LastFall.IsVictor(hero)) LastFall.Cheer(hero);
        else if (hero.NowActorState == ActorState.IDLE && hero.Clips.Idle is { } idle) BlendInto(hero, idle);
        else if (hero.NowActorState != ActorState.CHEER) clip.On = false; // A hero who cheers has begun to leave the pose.
        while (!BattleContext.IsOver && !hero.status.isDie()) // A winner who saw another opponent would run on the spot beside the last hero.
        {
            if (hero.NowActorState == ActorState.MOVE) hero.playIdle();
            DefeatScene.TurnToPlayer(hero.Object); // Cheers there.
            yield return Wait.Frame;
        }
    }

    static void ShowHit(StageAnimationHandler hero, SceneObject boss, bool isShot)
    {
        var effect = new SceneObject("LastShot").Add<LastShotEffect>();
        (effect.From, effect.Target, effect.IsShot) = (hero.Object.Get<Figure>(), boss.Get<Figure>(), isShot);
        if (!hero.aihandler.IsBlueTeam()) effect.Color = new(255, 64, 48);
    }

    /// <summary>Turns the winner to the side at which the fallen one is drawn, and away from the player, who would look along the weapon otherwise.</summary>
    static void TurnTo(SceneObject fallen, StageAnimationHandler winner)
    {
        const float Direction = 35; // Degrees between the direction of the winner and that of the camera. Figures show their faces nevertheless.
        float side = FindDrawnPlace(fallen).X < FindDrawnPlace(winner.Object).X ? -1 : 1;
        winner.Transform.Rotation = Angles.Yaw(side * Direction);
        if (!BattleContext.IsOver) winner.Object.Get<Figure>()?.Side = side; // The last fall begins with a cut. The figure would turn in slow motion there.
    }

    /// <summary>Whether a hero is in the pose of the last blow. Its clip stands still, so no more events of it can follow.</summary>
    public static bool IsHeldBy(StageAnimationHandler hero) => hero.Clips.Skills.Exists(static clip => clip is { On: true, Speed: 0 });

    /// <summary>Plays a clip, and blends from the pose of the last blow into it.</summary>
    public static void BlendInto(StageAnimationHandler hero, ClipState next)
    {
        if (!next.On) (next.Speed, next.Time) = (1, 0);
        foreach (var clip in hero.Clips.Skills) clip?.Speed = 0; // The rest of an attack would still strike.
        hero.Clips.Player!.CrossFade(next.Name, BlendSeconds, StopMode.All);
    }

    /// <summary>Returns the position at which a unit is drawn, which may differ from its real one.</summary>
    internal static Vector3 FindDrawnPlace(SceneObject unit) =>
        unit.Transform.Position + (unit.Get<ReactionPose>() is { } pose ? new Vector3(pose.SideOffset, 0, pose.DepthOffset) : default);

    /// <summary>
    /// Returns the clip whose blow looks strongest: that of the hero's current skill, or that of a normal attack. Null without any. For heroes who fight
    /// from afar, only clips with a shot count, because nothing else would show that they have struck the boss.
    /// </summary>
    static ClipState? FindClip(StageAnimationHandler hero)
    {
        var clips = hero.Clips;
        var current = hero.Skills.Slot is >= SkillSlot.Fixed and { } slot && slot < clips.Skills.Count ? clips.Skills[slot] : null;
        var normal = clips.NormalOf(0);
        var usual = normal == null ? null : FindHit(normal);
        if (usual is { IsShot: true }) return current != null && FindHit(current) is { IsShot: true } ? current : normal;
        return clips.Normal.Select(clips.NormalOf).Append(current).Where(static clip => clip != null && FindHit(clip) != null)
            .MaxBy(clip => FindStrength(hero, clip!, FindHit(clip!)!.Value.Time + AfterHit));
    }

    /// <summary>Returns how far a unit reaches ahead at a moment of a clip. Less if it bends down, because its face would be hidden.</summary>
    static float FindStrength(StageAnimationHandler hero, ClipState clip, float time)
    {
        if (hero.Object.Get<Figure>() is not { Model: { } model }) return 0;
        Vector3 standing = model.Standing.High, striking = model.MeasurePose(clip.Name, time).High;
        return striking.Z * MathF.Pow(MathF.Min(1, striking.Y / standing.Y), 2);
    }

    /// <summary>Returns the time of the last hit or shot that the clip has shown, or else of its first one. Null if it has none.</summary>
    static (float Time, bool IsShot)? FindHit(ClipState clip)
    {
        (float, bool)? found = null;
        foreach (var moment in clip.Clip.Events)
        {
            bool isShot = moment.Name.StartsWith("Throw", StringComparison.Ordinal);
            if ((isShot || moment.Name is "DamageEvent") && (found == null || moment.Time <= clip.Time)) found = (moment.Time, isShot);
        }
        return found;
    }
}
