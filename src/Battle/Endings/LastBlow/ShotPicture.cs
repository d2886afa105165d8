namespace Fablemarch.Battle;

/// <summary>
/// The picture of a shot that decides a battle: the hero who has shot stands large in front, and the last enemy small
/// behind. The hero is moved there, so the picture looks the same wherever both have fought. Afterwards, the camera
/// draws back, and the hero runs to the enemy. A super monster towers over the hero, who shoots or leaps at it.
/// </summary>
/// <param name="missile">Template of the missile that flies to the enemy. Null if there is none.</param>
/// <param name="isLeap">Whether the hero leaps at the enemy. Otherwise the hero shoots.</param>
sealed partial class ShotPicture(CameraManager rig, SceneObject shooter, SceneObject fallen, SceneObject? missile,
    bool isLeap)
{
    /// <summary>
    /// Vertical field of view, and angles by which the camera looks down, in degrees. It looks up at a super monster.
    /// </summary>
    const float FieldOfView = 32, Tilt = 1.5f, TiltToColossal = -9;

    /// <summary>
    /// Highest place for heads and lowest place for the enemy's feet (0: middle, 1: edge). The plate that shows who has
    /// struck the last blow is at the upper edge.
    /// </summary>
    const float HighestHead = 0.64f, LowestFeet = 0.68f;

    /// <summary>Distance of the hero and of the enemy from the middle to the side (1: edge).</summary>
    const float ShooterAside = 0.55f, FallenAside = 0.4f;

    /// <summary>
    /// Height of the hero, whose legs the lower edge cuts off, and largest height and width of the enemy, as shares of
    /// the picture.
    /// </summary>
    const float ShooterHeight = 1.1f, FallenHeight = 0.46f, FallenWidth = 0.44f;

    /// <summary>
    /// Direction of a hero who shoots to the right, in degrees: 90 would be the profile. Turned further away, the face
    /// would lie in the shadow.
    /// </summary>
    const float Direction = 113;

    /// <summary>
    /// Direction of a hero who leaps at a super monster, in degrees: 0 would be away from the player.
    /// </summary>
    const float DirectionOfLeap = 60;

    /// <summary>
    /// Real seconds for which the missile flies, and the hero leaps, and in which the camera draws back.
    /// </summary>
    const float Flight = 0.4f, Leap = 0.65f, Leaving = 0.7f;

    /// <summary>1 if the hero stands at the left side, and shoots to the right. Otherwise -1.</summary>
    readonly float side = LastBlow.FindDrawnPlace(shooter).X > fallen.Transform.Position.X ? -1 : 1;

    ClipState? rising; // Clip in which an enemy who was lying gets up. Null if the fall doesn't begin upright.
    FxThrow? flying;
    int? layers; // Of the camera before the picture. Null if the picture hasn't begun.
    Vector3 place; // Of the hero.
    CameraView view;
    float shown, left; // Real seconds since the picture has begun, and since the camera has begun to draw back.

    /// <summary>Whether the enemy is a super monster.</summary>
    public bool IsOfColossal { get; } = StageAnimationHandler.IsSuperMonster(fallen);

    /// <summary>Whether the player sees this picture, or has seen it.</summary>
    public bool HasBegun => layers != null;

    /// <summary>Whether the missile or the hero has reached the enemy.</summary>
    public bool HasHit => shown >= Way;

    /// <summary>Whether the camera has drawn back.</summary>
    public bool HasLeft => left >= Leaving;

    /// <summary>Real seconds after which the missile or the hero reaches the enemy.</summary>
    float Way => isLeap ? Leap : Flight;

    Quaternion Turn => Angles.ToRotation(new(IsOfColossal ? TiltToColossal : Tilt, 0, 0));

    Vector3 Target => LastBlow.FindDrawnPlace(fallen);

    /// <summary>Place of the hero beside the enemy, who needs room for the fall.</summary>
    Vector3 PlaceBeside
    {
        get
        {
            const float Gap = 0.3f;
            var (girth, height) = VisualSize.Of(fallen);
            float room = MathF.Max(girth, height / 2) + VisualSize.Of(shooter).Girth + Gap;
            return Target - new Vector3(side * room, 0, 0);
        }
    }

    /// <summary>
    /// Creates the picture if the blow of a hero decides a tale and is a shot, or defeats a super monster. Returns null
    /// otherwise. Must be called before the battle ends.
    /// </summary>
    public static ShotPicture? Create(CameraManager rig, SceneObject? hero, SceneObject fallen)
    {
        if (hero == null || hero.Get<StageAnimationHandler>() is not { Loop.View.HasWindow: true } actor) return null;
        bool isShot = LastBlow.IsShot(actor, fallen, out var missile);
        if (BattleMode.Current.IsSummon && StageAnimationHandler.IsSuperMonster(fallen))
            return new(rig, hero, fallen, isShot ? missile : null, isLeap: !isShot);
        bool isLast = BattleMode.Current.HasStory && BattleContext.Controller is { IsWon: true };
        return isLast && isShot ? new(rig, hero, fallen, missile, isLeap: false) : null;
    }

    /// <summary>Moves the hero beside the enemy, where the camera will show both afterwards.</summary>
    public void PutBeside() => Put(PlaceBeside);

    /// <summary>Shows the shot. Must be called in each frame.</summary>
    public void Show()
    {
        if (layers == null) Begin();
        UpdatePlaces();
        Put(isLeap ? Vector3.Lerp(place, PlaceOfBlow, MathF.Pow(MathF.Min(1, shown / Leap), 3)) : place);
        shooter.Transform.Rotation = Angles.Yaw(side * (isLeap ? DirectionOfLeap : Direction));
        rig.View = view with { Position = view.Position + new Vector3(0, FindShake(), 0) };
        rig.mainCamera.Transform.Rotation = Turn;
        if (shown == 0) Shoot();
        bool hadHit = HasHit;
        shown += rig.Clock.RealDelta;
        if (HasHit && !hadHit) ShowHit();
        MoveMissile();
        GetUp();
    }

    /// <summary>Lets the camera draw back, and the hero come to the enemy. Must be called in each frame.</summary>
    public void Leave(CameraView goal)
    {
        RemoveMissile();
        left += rig.Clock.RealDelta;
        float share = Ease.Soft.At(MathF.Min(1, left / Leaving));
        if (isLeap) Put(Vector3.Lerp(PlaceOfBlow, PlaceBeside, share)); // The hero only comes down.
        else VictoryCheer.Run(shooter, place, PlaceBeside, share);
        if (!isLeap && HasLeft) shooter.Transform.Rotation = Angles.Yaw(side * Direction);
        var turn = Turn;
        // Relative to the enemy, who therefore moves straight through the picture.
        var middle = Target - rig.Transform.Position;
        var from = Vector3.Transform(view.Position - middle, Quaternion.Inverse(turn));
        var to = Vector3.Transform(goal.Position - middle, Quaternion.Inverse(rig.defaultCameraRot));
        var now = Quaternion.Slerp(turn, rig.defaultCameraRot, share);
        rig.View = new(middle + Vector3.Transform(Vector3.Lerp(from, to, share), now),
            float.Lerp(view.FieldOfView, goal.FieldOfView, share));
        rig.mainCamera.Transform.Rotation = now;
    }

    /// <summary>Returns to the usual picture.</summary>
    public void End()
    {
        RemoveMissile();
        if (layers is not { } before) return;
        (rig.mainCamera.Layers, rig.mainCamera.Transform.Rotation) = (before, rig.defaultCameraRot);
        layers = null;
    }

    /// <summary>Hides the controls, and all effects of the fight, which would be huge in front of the camera.</summary>
    void Begin()
    {
        layers = rig.mainCamera.Layers;
        fallen.Get<ActorFxEvent>()?.EndFlash(); // The missile has yet to arrive.
        shooter.Get<Figure>()?.EndTurn();
        rising = FindRising(fallen.Get<StageAnimationHandler>()!);
        if (rising != null) fallen.Get<Figure>()!.CutPose();
        if (IsOfColossal) BeginBeforeColossal();
        BattleEndSequence.HideDisplay(isAtOnce: true);
        BattleContext.Field.Object.Get<BattleLabelLayout>()?.EndAll();
        EffectLayerManager.getInstance().HideFightEffects();
    }

    /// <summary>Updates the places of the camera and of the hero.</summary>
    void UpdatePlaces()
    {
        if (IsOfColossal)
        {
            UpdatePlacesBeforeColossal();
            return;
        }
        float half = MathF.Tan(FieldOfView * (MathF.PI / 360)), slope = MathF.Tan(Tilt * (MathF.PI / 180));
        var screen = Interface.Get(rig.Loop).Size;
        float halfWidth = half * screen.X / screen.Y;
        float above = HighestHead * half - slope, below = LowestFeet * half + slope; // Slopes of the lines of sight.
        float height = VisualSize.Of(shooter).Height, near = height / (2 * half * ShooterHeight);
        float eye = height - near * above;
        var (girth, tall) = VisualSize.Of(fallen);
        float far = MathF.Max(MathF.Max(eye / below, (tall - eye) / above),
            MathF.Max(tall / (2 * half * FallenHeight), girth / (halfWidth * FallenWidth)));
        var camera = Target + new Vector3(-side * FallenAside * halfWidth * far, eye, -far);
        place = camera + new Vector3(-side * ShooterAside * halfWidth * near, -eye, near);
        view = new(camera - rig.Transform.Position, FieldOfView);
    }

    static ClipState? FindRising(StageAnimationHandler enemy)
    {
        if (enemy.PrevActorState != ActorState.KNOCKDOWN || enemy.IsSuperMonster()) return null;
        bool isUpright = enemy.Clips.Death is { } fall && !fall.Name.EndsWith("down", StringComparison.Ordinal);
        return isUpright ? enemy.Clips.Down : null;
    }

    /// <summary>Lets an enemy who was lying on the ground get up until the missile arrives.</summary>
    void GetUp()
    {
        const float Begin = 0.7f, End = 0.95f; // Shares of the clip.
        if (rising == null) return;
        fallen.Get<StageAnimationHandler>()!.Clips.Death!.Weight = HasHit ? 1 : 0;
        rising.On = !HasHit;
        if (HasHit) return;
        rising.Speed = 0;
        rising.Weight = 1;
        rising.Time = rising.Length * float.Lerp(Begin, End, shown / Flight);
    }

    /// <summary>Moves the hero to a place, which may be in the air.</summary>
    void Put(Vector3 place)
    {
        var ground = place with { Y = Target.Y };
        shooter.Transform.Position = ground;
        shooter.Get<Agent>()?.Warp(ground);
        if (shooter.Get<ReactionPose>() is not { } pose) return;
        pose.SideOffset = pose.DepthOffset = 0;
        pose.Leap = place.Y - ground.Y;
    }

    /// <summary>Creates a missile without effect on the battle, because the real one has already hit.</summary>
    void Shoot()
    {
        if (missile == null) return;
        var shot = ObjectPool.Instance.doInstantiate(missile, place, shooter.Transform.Rotation);
        if (shot == null || shot.Get<FxThrow>() is not { } flight) return;
        flying = flight;
        flight.SetData(shooter, fallen, false, place, 0, 0, false);
        shot.SetLayerBelow(shooter.Layer);
    }

    /// <summary>Moves the missile from the end of the hero's weapon to the enemy.</summary>
    void MoveMissile()
    {
        if (HasHit) RemoveMissile();
        if (flying.OrNull() is not { } shot) return;
        // The body, and the weapons in its hands.
        var tips = shooter.Get<ActorFxEvent>()!.charRenderer.Select(figure => figure.FindTip(new(side, 0, 0)));
        shot.startPos = tips.MaxBy(tip => tip.X * side);
        var goal = IsOfColossal ? LastShotEffect.MiddleOf(fallen.Get<Figure>()!) : Target;
        shot.Transform.Position = Vector3.Lerp(shot.startPos, goal, shown / Flight);
    }

    void RemoveMissile()
    {
        if (flying.OrNull() is { } shot) ObjectPool.Instance.doDestroy(shot.Object);
        flying = null;
    }

    void ShowHit()
    {
        fallen.Get<ActorFxEvent>()?.SetDamageShader(isHero: true);
        var effect = new SceneObject("LastShot").Add<LastShotEffect>();
        effect.Transform.Position = place;
        effect.Target = fallen.Get<Figure>();
        (effect.IsShot, effect.Length) = (false, 0.7f);
        if (IsOfColossal) ShowHitOfColossal(effect);
    }
}
