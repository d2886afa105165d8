namespace Fablemarch.Game;

/// <summary>The last to go when the game starts afresh: it takes the old scene along and every static trace, before the first scene opens.</summary>
sealed class RestartCleanup : Component
{
    protected override void OnDestroy()
    {
        var scenes = Loop.Scenes;
        if (scenes.Current != scenes.Root) scenes.Current.DestroyNow();
        GameEnd.DestroySingletons(); // Those that somebody has called back in his last moments.
        GameStartup.Restart();
    }
}
