namespace Fablemarch.Game;

/// <summary>Starts the movement "Start" of its object after a random delay, so that neighbouring objects don't move in step.</summary>
public sealed class LeafAnimation : Component
{
    const float Latest = 2; // Longest delay before the animation starts, in seconds.

    protected override void OnCreate() => After(Loop.VisualDice.Between(0, Latest), PlayAni);

    public void PlayAni() => Object.Get<TweenPlayer>()?.Play("Start");
}
