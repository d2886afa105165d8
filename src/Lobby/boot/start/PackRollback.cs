namespace Fablemarch.Lobby;

/// <summary>
/// Watches the start of the game with downloaded content packs. If an error occurs before the game has looked for newer packs, it is restarted
/// without them. Otherwise, players could never download packs without the error.
/// </summary>
sealed class PackRollback : Component
{
    string fault = "";

    public static void Begin(Loop loop)
    {
        loop.Assets.Load<SceneObject>("scenes/StartFlow");
        loop.Scenes.Persistent.Add<PackRollback>();
    }

    /// <summary>Ends the watch, because the game has looked for newer packs.</summary>
    public static void Pass() => Loop.Current.Scenes.Persistent.Get<PackRollback>().OrNull()?.Destroy();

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
