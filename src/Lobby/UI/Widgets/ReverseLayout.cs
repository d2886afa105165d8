namespace Fablemarch.Lobby;

/// <summary>Reverses the order of its children in languages that are written from right to left.</summary>
public sealed class ReverseLayout : Component
{
    protected override void OnCreate()
    {
        if (!ContentManager.IsRTL) return;
        for (int i = 1; i < Object.Children.Count; i++) Object.Children[i].SiblingIndex = 0;
    }
}
