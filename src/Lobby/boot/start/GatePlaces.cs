namespace Fablemarch.Lobby;

/// <summary>The places on the way to the gate. One is seen at a time; the title waits behind the others.</summary>
public sealed class GatePlaces : Component
{
    SceneObject? title, shown;

    /// <summary>The title, which stays as it was left.</summary>
    public SceneObject Title => title.OrNull() ?? (title = Copy("title"));

    /// <summary>The name of the screen that is seen.</summary>
    public string Name => shown == null ? "title" : shown.Name;

    /// <summary>Opens a screen in place of the one before.</summary>
    public SceneObject Enter(string screen)
    {
        Leave();
        if (title != null) title.Active = false;
        return shown = Copy(screen);
    }

    /// <summary>Back to the title.</summary>
    public void GoBack()
    {
        Leave();
        Title.Active = true;
    }

    /// <summary>Nothing of it is seen any more.</summary>
    public void Close()
    {
        Leave();
        if (title != null) title.DestroyNow();
        title = null;
    }

    void Leave()
    {
        if (shown != null) shown.DestroyNow(); // Two places would be seen through each other.
        shown = null;
    }

    SceneObject Copy(string screen) => Loop.Assets.Load<SceneObject>("screens/" + screen)!.Copy(Object);
}
