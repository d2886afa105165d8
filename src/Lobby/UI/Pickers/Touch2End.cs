namespace Fablemarch.Lobby;

/// <summary>Hides itself and <see cref="obj"/> when it is tapped.</summary>
public sealed class Touch2End : Component, ITap
{
    public SceneObject? obj { get; set; }

    void ITap.OnTap(Pointer pointer)
    {
        obj.OrNull()?.Active = false;
        Object.Active = false;
    }
}
