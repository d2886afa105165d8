namespace Fablemarch.Game;

/// <summary>Plays a random animation clip at a random speed, so that the figures of a crowd move differently.</summary>
public sealed class SM_animRandomizer : Component
{
    /// <summary>Names of the animation clips to choose from; empty for all clips of the object's clip player.</summary>
    public List<string> animList { get; set; } = [];

    public float minSpeed { get; set; } = 0.7f;

    public float maxSpeed { get; set; } = 1.5f;

    public string actualAnim { get; private set; } = "";

    protected override void OnCreate()
    {
        if (Object.Get<ClipPlayer>() is not { } player
            || (animList.Count > 0
                ? animList
                : [.. player.Clips.Select(clip => clip.Name)]) is not { Count: > 0 } names)
        {
            return;
        }
        actualAnim = Loop.VisualDice.Pick(names);
        if (player.Play(actualAnim) is { } state) state.Speed = Loop.VisualDice.Between(minSpeed, maxSpeed);
    }
}
