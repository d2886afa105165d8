namespace Fablemarch.Game;

/// <summary>Starts the movement "Start" after a random time, so that neighbours don't move together.</summary>
public sealed class LeafAnimation : Component
{
    const float Latest = 2;

    protected override void OnCreate() => After(Loop.VisualDice.Between(0, Latest), PlayAni);

    public void PlayAni() => Object.Get<TweenPlayer>()?.Play("Start");
}
