namespace Fablemarch.Game.Net.Http;

/// <summary>Who asks the server may be gone before the answer comes.</summary>
static class Asker
{
    /// <summary>The same, silent once the scene is left in which it was handed over.</summary>
    public static Action<T> WhileHere<T>(Action<T> tell)
    {
        var scene = Loop.Current.Scenes.Current;
        return answer => { if (scene != null) tell(answer); };
    }

    public static Action WhileHere(Action? tell)
    {
        var scene = Loop.Current.Scenes.Current;
        return () => { if (scene != null) tell?.Invoke(); };
    }
}
