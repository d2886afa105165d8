namespace Fablemarch.Game;

/// <summary>
/// Component that is destroyed last when the game restarts. It then destroys the old scene and resets all static
/// fields, before the first scene opens again.
/// </summary>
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
