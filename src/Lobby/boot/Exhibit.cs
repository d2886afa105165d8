namespace Fablemarch.Lobby;

/// <summary>
/// A scene that <c>./play --scene NAME</c> opens: <c>YetiExhibit</c> is "yeti". Window, pictures and tests use the same class.
/// The game itself is <see cref="GameStartExhibit"/>; all others are in Fablemarch.Tools, which finds them by itself.
/// </summary>
public abstract class Exhibit
{
    public string Name => GetType().Name.Replace(nameof(Exhibit), "").ToLowerInvariant();

    /// <summary>One line for the list of scenes.</summary>
    public abstract string About { get; }

    /// <summary>After so many seconds it is worth a picture.</summary>
    public virtual float Moment => 2;

    /// <summary>A scene that ends by itself does so within this many seconds; without a window it then runs until its end.</summary>
    public virtual float? Longest => null;

    /// <summary>Whether it is the game itself, which knows its own ways back.</summary>
    public virtual bool IsGame => false;

    /// <summary>What came out, in one line; null while it goes on.</summary>
    public string? Outcome { get; private set; }

    /// <summary>What <c>./play --headless</c> answers to whoever called it; 0 is good.</summary>
    public int ExitCode { get; private set; }

    /// <summary>Builds the scene; it is swept away as a whole afterwards.</summary>
    public abstract void Open(Loop loop, Settings settings);

    /// <summary>The back key would leave it: whether there is something to put down or to ask before.</summary>
    public virtual bool KeepsBack() => false;

    /// <summary>Ends the scene, as when a battle is won. Only the first end counts.</summary>
    public void End(string outcome, int exitCode = 0)
    {
        if (Outcome == null) (Outcome, ExitCode) = (outcome, exitCode);
    }

    /// <summary>Lives through the scene without showing it: until it ends, or to a moment.</summary>
    /// <param name="before">Called before each frame.</param>
    /// <returns>False when it should have ended by itself and did not.</returns>
    public bool Run(Loop loop, float? until = null, Action<Loop>? before = null)
    {
        const float Step = 1 / 30f;
        float end = until ?? Longest ?? Moment;
        for (int i = 0; i * Step < end && Outcome == null && !loop.Ended; i++)
        {
            before?.Invoke(loop);
            loop.Advance(Step);
        }
        return Outcome != null || until != null || Longest == null;
    }

    /// <summary>Writes a file, if the player named one: <c>--set record=FILE</c>.</summary>
    protected static void Write(Settings settings, string option, string text)
    {
        if (settings.Text(option) is not (var file and not "")) return;
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        File.WriteAllText(file, text);
    }
}
