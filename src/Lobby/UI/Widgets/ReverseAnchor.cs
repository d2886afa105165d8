namespace Fablemarch.Lobby;

/// <summary>Mirrors the alignment of its label in languages that are written from right to left.</summary>
public sealed class ReverseAnchor : Component
{
    protected override void OnCreate()
    {
        if (!ContentManager.IsRTL || Object.Get<Label>() is not { } label) return;
        label.Align = label.Align switch
        {
            Anchor.TopLeft => Anchor.TopRight,
            Anchor.TopRight => Anchor.TopLeft,
            Anchor.Left => Anchor.Right,
            Anchor.Right => Anchor.Left,
            Anchor.BottomLeft => Anchor.BottomRight,
            Anchor.BottomRight => Anchor.BottomLeft,
            var middle => middle,
        };
    }
}
