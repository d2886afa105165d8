namespace Fablemarch.Game;

/// <summary>Plays a random clip at a random speed, so that the members of a crowd move differently.</summary>
public sealed class SM_animRandomizer : Component
{
    /// <summary>Names of the clips to choose from; empty for all clips of the player beside it.</summary>
    public List<string> animList { get; set; } = [];

    public float minSpeed { get; set; } = 0.7f;

    public float maxSpeed { get; set; } = 1.5f;

    public string actualAnim { get; private set; } = "";

    protected override void OnCreate()
    {
        if (Object.Get<ClipPlayer>() is not { } player
            || (animList.Count > 0 ? animList : [.. player.Clips.Select(clip => clip.Name)]) is not { Count: > 0 } names)
            return;
        actualAnim = Loop.VisualDice.Pick(names);
        if (player.Play(actualAnim) is { } state) state.Speed = Loop.VisualDice.Between(minSpeed, maxSpeed);
    }
}
