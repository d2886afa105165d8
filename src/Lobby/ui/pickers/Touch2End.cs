namespace Fablemarch.Lobby;

/// <summary>A tap closes it, and what belongs to it.</summary>
public sealed class Touch2End : Component, ITap
{
    public SceneObject? obj { get; set; }

    void ITap.OnTap(Pointer pointer)
    {
        obj.OrNull()?.Active = false;
        Object.Active = false;
    }
}
