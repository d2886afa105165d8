namespace Fablemarch.Game;

/// <summary>
/// Starts the movement "Start" of its object after a random delay, so that neighbouring objects don't move in step.
/// </summary>
public sealed class LeafAnimation : Component
{
    const float LongestDelay = 2; // The animation starts after a random delay of up to so many seconds.

    protected override void OnCreate() => After(Loop.VisualDice.Between(0, LongestDelay), PlayAni);

    public void PlayAni() => Object.Get<TweenPlayer>()?.Play("Start");
}
