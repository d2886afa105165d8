using static Fablemarch.Battle.GameMaster;

namespace Fablemarch.Lobby;

/// <summary>
/// Detects content packs with which the game can't be played, and restarts it without them. It watches from the start
/// until the lobby is open, and leaves a mark on the device meanwhile: if the game crashes or the player ends it, the
/// next start does without the packs.
/// </summary>
sealed class PackRollback : Component
{
    /// <summary>
    /// LobbyTimeout: real seconds after which opening the lobby is considered failed. TitleWorksAfter: real seconds
    /// after which the title screen is checked.
    /// </summary>
    const float LobbyTimeout = 60, TitleWorksAfter = 3;

    string fault = "";
    double begun;
    bool isLobbyNext, isWaiting;

    public static void Begin(Loop loop)
    {
        loop.Assets.Load<SceneObject>("scenes/StartFlow");
        Typeface.LoadAll(loop);
        Watch(loop);
    }

    /// <summary>
    /// Starts watching. Called directly when the game uses new content packs without a new start of the program.
    /// </summary>
    public static void Watch(Loop loop)
    {
        if (loop.Scenes.Persistent.Get<PackRollback>().OrNull() == null) loop.Scenes.Persistent.Add<PackRollback>();
    }

    /// <summary>
    /// Starts watching from the title screen again. Call this before a restart for another reason than a fault.
    /// </summary>
    public static void BeginAgain(Loop loop)
    {
        if (Watching.OrNull() is { fault: "" } watch)
        {
            watch.isLobbyNext = false;
            watch.isWaiting = false;
            watch.begun = loop.Clock.RealNow;
        }
    }

    /// <summary>Whether there was no error until now. After an error, the game restarts with the next frame.</summary>
    public static bool IsFine => Watching.OrNull() is not { fault: not "" };

    public static void OnSceneLoadStarted(SceneType scene)
    {
        if (scene == SceneType.UIFLOW) Watching.OrNull()?.WaitForLobby();
    }

    public static void OnSceneLoaded(SceneType scene)
    {
        if (scene != SceneType.UIFLOW || Watching.OrNull() is not { fault: "" } watch) return;
        if (UIViewManager.IsOpen) watch.End();
        else watch.fault = "the lobby is empty";
    }

    static PackRollback? Watching => Loop.Current.Scenes.Persistent.Get<PackRollback>();

    protected override void OnCreate()
    {
        Loop.Log.Written += RememberFault;
        PackFolder.BeginTrial();
        begun = Clock.RealNow;
    }

    protected override void OnDestroy() => Loop.Log.Written -= RememberFault;

    /// <summary>If the player ends the game so early, that says nothing about the packs.</summary>
    protected override void OnQuit()
    {
        if (fault == "" && Clock.RealNow < begun + TitleWorksAfter) PackFolder.PauseTrial();
    }

    protected override void OnFrame()
    {
        if (fault == "" && isLobbyNext && Clock.RealNow > begun + LobbyTimeout) fault = "the lobby doesn't open";
        if (fault == "" && !isLobbyNext && !isWaiting && Clock.RealNow > begun + TitleWorksAfter)
        {
            isWaiting = true;
            if (Loop.Scenes.Current.Name == "StartFlow" && Loop.Scenes.Get<StartFlowManager>() == null)
                fault = "the title screen is empty";
            else PackFolder.PauseTrial(); // The player may end the game here for other reasons than a pack.
        }
        if (fault == "") return;
        Packs.Of(Loop).Reject(fault);
        GameEnd.DestorySingletonAndGameStart(false);
        Destroy();
    }

    void WaitForLobby()
    {
        (isLobbyNext, begun) = (true, Clock.RealNow);
        PackFolder.BeginTrial();
    }

    void End()
    {
        PackFolder.PassTrial();
        Destroy();
    }

    void RememberFault(LogLine line)
    {
        if (line.Kind >= LogKind.Error) fault = line.Text;
    }
}
