namespace Fablemarch.Game;

/// <summary>Begins its movement "Start" a little later than its neighbours.</summary>
public sealed class LeafAnimation : Component
{
    const float Latest = 2;

    protected override void OnCreate() => After(Loop.VisualDice.Between(0, Latest), PlayAni);

    public void PlayAni() => Object.Get<TweenPlayer>()?.Play("Start");
}
