namespace Fablemarch.Lobby;

/// <summary>The places on the way to the gate. One is seen at a time; the title waits behind the others.</summary>
public sealed class StartScreens : Component
{
    /// <summary>In seconds. The second half of a double tap was meant for the screen before.</summary>
    const float Settling = 0.7f;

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
        shown = Copy(screen);
        var touch = shown.GetOrAdd<Group>();
        touch.Touchable = false;
        After(Settling, () =>
        {
            if (touch != null) touch.Touchable = true;
        });
        return shown;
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

    /// <summary>Who is in does not come by here again soon.</summary>
    protected override void OnDestroy()
    {
        Loop.Assets.Forget<SceneObject>("screens/title");
        Loop.Assets.ForgetAll<SceneObject>("templates/gate/");
        Loop.Assets.ForgetAll<Model>();
    }

    void Leave()
    {
        if (shown != null) shown.DestroyNow(); // Two places would be seen through each other.
        shown = null;
    }

    SceneObject Copy(string screen) => Loop.Assets.Load<SceneObject>("screens/" + screen)!.Copy(Object);
}
