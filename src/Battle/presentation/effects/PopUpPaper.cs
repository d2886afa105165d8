namespace Fablemarch.Battle;

/// <summary>Stands a thing of paper up at its place, faces the spectator with it, and lays it down again.</summary>
public sealed class PopUpPaper : Component
{
    const float Rising = 0.2f, Falling = 0.14f;

    float age;

    public SceneObject? Thing { get; set; }

    /// <summary>Seconds until it has lain down; 0 for as long as it is shown.</summary>
    public float Length { get; set; } = 0.85f;

    /// <summary>How far from the spectator, seen from its place.</summary>
    public float Behind { get; set; } = 1.1f;

    public float Size { get; set; } = 1.5f;

    protected override void OnShow()
    {
        age = 0;
        if (Thing == null) return;
        Thing.Active = true;
        Thing.Transform.LocalPosition = new(0, 0, -Behind);
        Thing.Transform.LocalScale = new(Size);
        Stand(0);
    }

    /// <summary>Its first pose takes room that no frame of a fight should have to find.</summary>
    protected override void OnRehearse()
    {
        if (Thing != null) _ = Thing.Get<Figure>()?.Bones.Length;
    }

    protected override void OnFrame()
    {
        age += Loop.View.FlashesPass ? Clock.RealDelta : Clock.Delta;
        Stand(age < Rising ? Back(age / Rising) : Length == 0 ? 1 : Math.Clamp((Length - age) / Falling, 0, 1));
        if (Thing != null) Thing.Active = Length == 0 || age < Length; // Nothing is left lying about until somebody takes it back.
    }

    /// <summary>Goes a little too far, and comes back.</summary>
    static float Back(float t) => 1 + 2.7f * MathF.Pow(t - 1, 3) + 1.7f * MathF.Pow(t - 1, 2);

    void Stand(float share)
    {
        Transform.Rotation = Angles.Yaw(180); // Whoever carries it may turn.
        if (Thing != null) Thing.Transform.LocalEuler = new(-90 * (1 - share), 0, 0);
    }
}
