namespace Fablemarch.Game;

/// <summary>Destroyed last in a restart: destroys the old scene and resets all static state before the first scene opens.</summary>
sealed class RestartCleanup : Component
{
    protected override void OnDestroy()
    {
        var scenes = Loop.Scenes;
        if (scenes.Current != scenes.Root) scenes.Current.DestroyNow();
        GameEnd.DestroySingletons(); // Singletons that were created again by objects that were being destroyed.
        GameStartup.Restart();
    }
}
