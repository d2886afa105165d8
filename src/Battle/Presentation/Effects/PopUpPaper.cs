namespace Fablemarch.Battle;

/// <summary>Raises a paper figure as in a pop-up book, turns it to the camera, and lays it down again.</summary>
public sealed class PopUpPaper : Component
{
    const float RiseSeconds = 0.2f; // Seconds in which a paper figure stands up.
    const float FallSeconds = 0.14f; // Seconds in which a paper figure folds down before its end.

    // Opacity before fighters who stand farther back than a paper figure behind its unit. Elsewhere it stays opaque.
    const float OpacityBeforeFighters = 0.25f;

    float age;
    bool looksLeft;
    float opacity; // Of the whole figure. Below 1 from the fall of a hero or a boss on.

    public SceneObject? Thing { get; set; }

    /// <summary>Seconds from raising the figure until it lies again. 0 if it stays up.</summary>
    public float Length { get; set; } = 0.85f;

    /// <summary>Distance of the figure behind its object, as seen from the camera.</summary>
    public float Behind { get; set; } = 1.1f;

    public float Size { get; set; } = 1.5f;

    /// <summary>Whether the figure looks to the side to which the unit looks. Otherwise always to the right.</summary>
    public bool LooksAhead { get; set; }

    protected override void OnShow()
    {
        (age, opacity) = (0, 1);
        looksLeft = LooksAhead && Transform.Forward.X < 0;
        if (Thing == null) return;
        Thing.Active = true;
        Thing.Transform.LocalPosition = new(0, 0, looksLeft ? Behind : -Behind);
        Thing.Transform.LocalScale = new(Size);
        StandUp(0);
    }

    /// <summary>
    /// Sets the first pose in advance, because this allocates memory, which must not happen during a fight.
    /// </summary>
    protected override void OnRehearse()
    {
        if (Thing != null) _ = Thing.Get<Figure>()?.Bones.Length;
    }

    protected override void OnFrame()
    {
        age += Loop.View.FlashesPass ? Clock.RealDelta : Clock.ShownDelta;
        FadeDuringFall();
        float left = Length == 0 ? float.MaxValue : Length - age;
        StandUp(age < RiseSeconds ? EffectMath.Back(age / RiseSeconds) : Math.Clamp(left / FallSeconds, 0, 1));
        // Hidden as soon as it lies, because the pool may take it back later.
        if (Thing != null) Thing.Active = left > 0;
    }

    /// <summary>
    /// Makes the figure transparent as soon as a hero or a boss falls, so that the player sees who it is. The figure
    /// then stays transparent until its end.
    /// </summary>
    void FadeDuringFall()
    {
        const float Least = 0.3f, First = 0.7f, PerSecond = 3; // Opacities, and their change per real second.
        if (Behind <= 0 || !BattleContext.IsOpen) return;
        if (opacity < 1) opacity = EffectMath.Approach(opacity, Least, PerSecond * Clock.RealDelta);
        else if (BattleContext.Field.Object.Get<OcclusionFader>() is { IsAnyoneFalling: true }) opacity = First;
    }

    void StandUp(float share)
    {
        // Faces the camera, even if the unit turns to which the paper is attached.
        Transform.Rotation = Angles.Yaw(looksLeft ? 0 : 180);
        if (Thing == null) return;
        Thing.Transform.LocalEuler = new(-90 * (1 - share), 0, 0);
        if (Behind <= 0 || Thing.Get<Figure>() is not { } figure) return;
        figure.ShowsGround = opacity < 1;
        figure.Opacity = opacity < 1 ? opacity : float.Lerp(1, OpacityBeforeFighters, Math.Clamp(share, 0, 1));
    }
}
