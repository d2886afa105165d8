namespace Fablemarch.Game;

/// <summary>Gives each animation clip of its object a random speed.</summary>
public sealed class SM_animSpeedRandomizer : Component
{
    public float minSpeed { get; set; } = 0.7f;

    public float maxSpeed { get; set; } = 1.5f;

    protected override void OnCreate()
    {
        if (Object.Get<ClipPlayer>() is not { } player) return;
        foreach (var clip in player.Clips)
            if (player[clip.Name] is { } state) state.Speed = Loop.VisualDice.Between(minSpeed, maxSpeed);
    }
}
