namespace Fablemarch.Lobby;

/// <summary>
/// Detects new content packs that break the start of the game. If an error occurs before the tables for the login are loaded, the
/// game restarts without packs.
/// </summary>
sealed class PackRollback : Component
{
    string fault = "";

    public static void Begin(Loop loop)
    {
        loop.Assets.Load<SceneObject>("scenes/StartFlow");
        Typeface.LoadAll(loop);
        Watch(loop);
    }

    /// <summary>Starts watching for errors. Called directly when the game restarts within the same process to use new content packs.</summary>
    public static void Watch(Loop loop) => loop.Scenes.Persistent.Add<PackRollback>();

    /// <summary>Stops watching and returns true. Returns false if there was an error.</summary>
    /// <returns>False after an error: the game restarts with the next frame.</returns>
    public static bool Pass()
    {
        if (Loop.Current.Scenes.Persistent.Get<PackRollback>().OrNull() is not { } watch) return true;
        if (watch.fault != "") return false;
        watch.Destroy();
        return true;
    }

    protected override void OnCreate() => Loop.Log.Written += RememberFault;

    protected override void OnDestroy() => Loop.Log.Written -= RememberFault;

    protected override void OnFrame()
    {
        if (fault == "") return;
        Packs.Of(Loop).Reject(fault);
        GameEnd.DestorySingletonAndGameStart(false);
        Destroy();
    }

    void RememberFault(LogLine line)
    {
        if (line.Kind >= LogKind.Error) fault = line.Text;
    }
}
