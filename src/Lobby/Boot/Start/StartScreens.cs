namespace Fablemarch.Lobby;

/// <summary>
/// Shows the screens before the lobby, one at a time. The title screen is only hidden while another screen is open.
/// </summary>
public sealed class StartScreens : Component
{
    SceneObject? title, shown;

    /// <summary>The title screen. It keeps its state while it is hidden.</summary>
    public SceneObject Title => title.OrNull() ?? (title = Copy("title"));

    /// <summary>Name of the visible screen.</summary>
    public string Name => shown == null ? "title" : shown.Name;

    /// <summary>Opens a screen instead of the current one.</summary>
    public SceneObject Enter(string screen)
    {
        Leave();
        if (title != null) title.Active = false;
        return shown = Copy(screen);
    }

    /// <summary>Returns to the title screen.</summary>
    public void GoBack()
    {
        Leave();
        Title.Active = true;
    }

    /// <summary>Removes the open screen and the title screen.</summary>
    public void Close()
    {
        Leave();
        if (title != null) title.DestroyNow();
        title = null;
    }

    /// <summary>Removes the assets of the start screens from the cache, because the lobby doesn't need them.</summary>
    protected override void OnDestroy()
    {
        Loop.Assets.Forget<SceneObject>("screens/title");
        Loop.Assets.ForgetAll<SceneObject>("templates/gate/");
        Loop.Assets.ForgetAll<Model>();
    }

    void Leave()
    {
        if (shown != null) shown.DestroyNow(); // Otherwise, both screens would be visible for a moment.
        shown = null;
    }

    SceneObject Copy(string screen) => Loop.Assets.Load<SceneObject>("screens/" + screen)!.Copy(Object);
}
