using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby;

/// <summary>
/// Restarts the game when a new player leaves the result of the first match, because content packs with new tables or
/// texts were downloaded before it. The game has read the old ones already.
/// </summary>
sealed class RestartAfterResult : Component
{
    /// <summary>Longest time to wait for the server's answer before the restart, in real seconds.</summary>
    const float AnswerTimeout = 5;

    public static void Prepare(Loop loop) => loop.Scenes.Persistent.GetOrAdd<RestartAfterResult>();

    protected override void OnCreate() => GameMaster.Instance.SceneLoadStarted += Begin;

    void Begin(GameMaster.SceneType scene)
    {
        GameMaster.Instance.SceneLoadStarted -= Begin;
        Start(Restart());
    }

    /// <summary>
    /// Waits until the server knows that the player has left the result: otherwise the tutorial would begin again with
    /// the match. The server answers requests in their order.
    /// </summary>
    IEnumerator<Wait> Restart()
    {
        yield return Wait.Frame;
        bool isAnswered = false;
        double end = Clock.RealNow + AnswerTimeout;
        TimeUpdate.Request(WhileAlive((TimeUpdate _) => isAnswered = true));
        yield return Wait.Until(() => isAnswered || Clock.RealNow > end);
        PackRollback.BeginAgain(Loop);
        GameEnd.DestorySingletonAndGameStart(false);
        Destroy();
    }
}
