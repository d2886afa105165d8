namespace Fablemarch.Battle;

/// <summary>Plays the first animation clip of its object each time the object becomes active.</summary>
public sealed class PlayClipOnShow : Component
{
    protected override void OnShow()
    {
        var player = Object.Get<ClipPlayer>()!;
        var state = player.Play(player.Clips[0].Name)!;
        (state.Wrap, state.Time) = (Wrap.Hold, 0);
    }
}
