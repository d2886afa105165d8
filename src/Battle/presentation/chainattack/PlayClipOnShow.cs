namespace Fablemarch.Battle;

/// <summary>Plays the first clip of its object each time the object appears.</summary>
public sealed class PlayClipOnShow : Component
{
    protected override void OnShow()
    {
        var player = Object.Get<ClipPlayer>()!;
        var state = player.Play(player.Clips[0].Name)!;
        (state.Wrap, state.Time) = (Wrap.Hold, 0);
    }
}
