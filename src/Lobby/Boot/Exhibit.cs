namespace Fablemarch.Lobby;

/// <summary>
/// Base class of the scenes that <c>./play --scene NAME</c> opens. NAME is the class name without "Exhibit", in lower
/// case: <c>YetiExhibit</c> is "yeti". <see cref="GameStartExhibit"/> is the game itself; all others are samples in
/// Fablemarch.Tools.
/// </summary>
public abstract class Exhibit
{
    public string Name => GetType().Name.Replace(nameof(Exhibit), "").ToLowerInvariant();

    /// <summary>Description of this scene in one line, for the list of scenes that developers can open.</summary>
    public abstract string About { get; }

    /// <summary>Seconds from the opening of the scene until it is ready for a screenshot.</summary>
    public virtual float Moment => 2;

    /// <summary>
    /// Seconds within which the scene ends by itself. Null if it doesn't. Without a window, such a scene runs until its
    /// end.
    /// </summary>
    public virtual float? Longest => null;

    /// <summary>Whether this is the game itself, which handles the back button on its own.</summary>
    public virtual bool IsGame => false;

    /// <summary>
    /// Result of this development scene in one line, for example who has won a duel. Null while the scene is running.
    /// </summary>
    public string? Outcome { get; private set; }

    /// <summary>Exit code of <c>./play --headless</c>. 0 means success.</summary>
    public int ExitCode { get; private set; }

    /// <summary>Creates the scene's objects. The caller removes them when the scene is closed.</summary>
    public abstract void Open(Loop loop, Settings settings);

    /// <summary>
    /// Called for the back button. Returns true if the scene has handled it, for example by closing a panel, and stays
    /// open.
    /// </summary>
    public virtual bool KeepsBack() => false;

    /// <summary>Ends the scene, for example when a battle is won. Further calls change nothing.</summary>
    public void End(string outcome, int exitCode = 0)
    {
        if (Outcome == null) (Outcome, ExitCode) = (outcome, exitCode);
    }

    /// <summary>Simulates the scene without showing it, until it ends or until a certain time.</summary>
    /// <param name="before">Called before each frame.</param>
    /// <returns>False if the scene should have ended by itself but hasn't.</returns>
    public bool Run(Loop loop, float? until = null, Action<Loop>? before = null)
    {
        const float StepSeconds = 1 / 30f; // Game time of each step when the scene is simulated without being shown.
        float end = until ?? Longest ?? Moment;
        for (int i = 0; i * StepSeconds < end && Outcome == null && !loop.Ended; i++)
        {
            before?.Invoke(loop);
            loop.Advance(StepSeconds);
        }
        return Outcome != null || until != null || Longest == null;
    }

    /// <summary>
    /// Writes a text to the file that an option names, for example <c>--set record=FILE</c>. Does nothing without this
    /// option.
    /// </summary>
    protected static void Write(Settings settings, string option, string text)
    {
        if (settings.Text(option) is not (var file and not "")) return;
        if (Path.GetDirectoryName(Path.GetFullPath(file)) is { } folder) Directory.CreateDirectory(folder);
        File.WriteAllText(file, text);
    }
}
