namespace Fablemarch.Lobby;

/// <summary>Where people read from right to left, what lies in it comes in the other order.</summary>
public sealed class ReverseLayout : Component
{
    protected override void OnCreate()
    {
        if (!ContentManager.IsRTL) return;
        for (int i = 1; i < Object.Children.Count; i++) Object.Children[i].SiblingIndex = 0;
    }
}
