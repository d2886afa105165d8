namespace Fablemarch.Game;

/// <summary>
/// Queue of files that could not be written yet. Writing is repeated at intervals and when the game ends. Until then,
/// reading such a file returns the text from here.
/// </summary>
sealed class PendingFileWrites : Component
{
    const float RetryInterval = 10; // Seconds between two attempts to write.

    readonly Dictionary<string, string> texts = [];
    Coroutine trying;

    public static PendingFileWrites Of(Loop loop) => loop.Scenes.Persistent.GetOrAdd<PendingFileWrites>();

    public string? Find(string name) => texts.GetValueOrDefault(name);

    public void Save(string name, string text)
    {
        texts[name] = text;
        if (BackedUpTextFile.Save(name, text)) texts.Remove(name);
        else if (trying.Ended) trying = Start(TryAgain());
    }

    protected override void OnQuit() => TryAll();

    IEnumerator<Wait> TryAgain()
    {
        while (texts.Count > 0)
        {
            yield return Wait.RealSeconds(RetryInterval);
            TryAll();
        }
    }

    void TryAll()
    {
        foreach (var (name, text) in texts.ToArray())
            if (BackedUpTextFile.Save(name, text)) texts.Remove(name);
    }
}
