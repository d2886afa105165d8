namespace Fablemarch.Lobby;

/// <summary>
/// Watches a start with new packs until the tables are loaded, which the login needs. On any error before that the game restarts without
/// packs: otherwise the player could never sign in, and never fetch better ones.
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

    /// <summary>For a restart within the same run, which reads the tables of new packs for the first time.</summary>
    public static void Watch(Loop loop) => loop.Scenes.Persistent.Add<PackRollback>();

    /// <summary>Ends the watch, unless there was an error.</summary>
    /// <returns>False after an error: the game restarts with the next frame.</returns>
    public static bool Pass()
    {
        if (Loop.Current.Scenes.Persistent.Get<PackRollback>().OrNull() is not { } watch) return true;
        if (watch.fault != "") return false;
        watch.Destroy();
        return true;
    }

    protected override void OnCreate() => Loop.Log.Written += Hear;

    protected override void OnDestroy() => Loop.Log.Written -= Hear;

    protected override void OnFrame()
    {
        if (fault == "") return;
        Packs.Of(Loop).Reject(fault);
        GameEnd.DestorySingletonAndGameStart(false);
        Destroy();
    }

    void Hear(LogLine line)
    {
        if (line.Kind >= LogKind.Error) fault = line.Text;
    }
}
