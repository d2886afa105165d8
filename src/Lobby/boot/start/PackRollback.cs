namespace Fablemarch.Lobby;

/// <summary>New packs have to lead as far as the list of newer ones. Should anything break on the way, the game
/// begins anew without them: else nobody could ever fetch better ones.</summary>
sealed class PackRollback : Component
{
    string fault = "";

    public static void Begin(Loop loop)
    {
        loop.Assets.Load<SceneObject>("scenes/StartFlow");
        loop.Scenes.Persistent.Add<PackRollback>();
    }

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
