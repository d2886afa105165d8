namespace Fablemarch.Game;

/// <summary>What the device could not keep when it was written: it is tried again until it can, and once
/// more when the game ends. Until then it is read from here.</summary>
sealed class UnwrittenTexts : Component
{
    const float Pause = 10;

    readonly Dictionary<string, string> texts = [];
    Routine trying;

    public static UnwrittenTexts Of(Loop loop) => loop.Scenes.Kept.GetOrAdd<UnwrittenTexts>();

    public string? Find(string name) => texts.GetValueOrDefault(name);

    public void Keep(string name, string text)
    {
        texts[name] = text;
        if (KeptText.Keep(name, text)) texts.Remove(name);
        else if (trying.Ended) trying = Start(TryAgain());
    }

    protected override void OnQuit() => TryAll();

    IEnumerator<Wait> TryAgain()
    {
        while (texts.Count > 0)
        {
            yield return Wait.RealSeconds(Pause);
            TryAll();
        }
    }

    void TryAll()
    {
        foreach (var (name, text) in texts.ToArray())
            if (KeptText.Keep(name, text)) texts.Remove(name);
    }
}
