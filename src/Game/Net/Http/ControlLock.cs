namespace Fablemarch.Game.Net.Http;

/// <summary>
/// Locks all controls while the player waits for the server. So a second click can't repeat a request, and nothing that
/// it is about can be changed until the reply comes. <see cref="HttpAgent"/> does this for each request, so that
/// screens need no protection of their own.
/// </summary>
public sealed class ControlLock : Component
{
    /// <summary>
    /// Real seconds after which a turning picture at the place of the click shows that the game waits.
    /// </summary>
    const float MarkAfter = 0.25f;

    const float DegreesPerSecond = 360; // Speed at which the picture turns that shows that the game waits.

    SceneObject? mark;
    Vector2 place;
    double since;

    /// <summary>Locks the controls until <see cref="End"/> is called.</summary>
    public static ControlLock Begin() =>
        new SceneObject("ControlLock", HttpTransport.Instance.Object).Add<ControlLock>();

    public void End() => Object.DestroyNow();

    /// <summary>
    /// Whether the player must wait before he can use a control. Null stands for the back key, which closes the newest
    /// popup.
    /// </summary>
    internal bool Blocks(SceneObject? control)
    {
        var box = control == null ? PopupManager.Instance.Newest : control.GetAbove<Popup>();
        // Newer message boxes can be used: they tell of a slow connection, or ask whether to quit.
        return box == null || box.Id < Id;
    }

    protected override void OnCreate() => (place, since) = (Interface.Get(Loop).Pointer.At, Clock.RealNow);

    protected override void OnFrame()
    {
        var pointer = Interface.Get(Loop).Pointer;
        if (pointer.Pressed) place = pointer.At; // Shows the waiting mark where the player has pressed last.
        if (Clock.RealNow - since < MarkAfter) return;
        if (mark == null) mark = Resources.Load<SceneObject>("WaitingMark")!.Copy(Loop.Scenes.Persistent);
        var ball = mark.Part<Rect>("Ball");
        ball.Offset = place - Interface.Get(Loop).Size / 2;
        ball.Transform.LocalEuler -= new Vector3(0, 0, DegreesPerSecond * Clock.RealDelta);
    }

    protected override void OnDestroy()
    {
        if (mark != null) mark.Destroy();
    }
}
