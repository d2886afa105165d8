namespace Fablemarch.Engine;

/// <summary>An error is something that the code itself found wrong; a fault, what it did not expect.</summary>
public enum LogKind { Note, Warning, Error, Fault }

/// <param name="Owner">Whose code it was, as "Object.Component", or empty.</param>
/// <param name="Trace">Where a fault came from.</param>
public sealed record LogLine(LogKind Kind, string Text, string Owner, string Trace);

/// <summary>What the running game has to say. It writes nothing itself: whoever wants the lines listens.</summary>
public sealed class Log
{
    const int Remembered = 100;

    readonly List<LogLine> unheard = [];
    bool telling;

    public event Action<LogLine>? Written;

    /// <summary>What was said before anybody listened.</summary>
    public IReadOnlyList<LogLine> Unheard => unheard;

    public void Note(string text, Destroyable? owner = null) => Write(new(LogKind.Note, text, $"{owner}", ""));

    public void Warn(string text, Destroyable? owner = null) => Write(new(LogKind.Warning, text, $"{owner}", ""));

    public void Fault(Exception fault, Destroyable? owner) =>
        Write(new(LogKind.Fault, $"{fault.GetType().Name}: {fault.Message}", $"{owner}", fault.StackTrace ?? ""));

    public void Write(LogKind kind, string text) => Write(new(kind, text, "", kind == LogKind.Error ? Environment.StackTrace : ""));

    void Write(LogLine line)
    {
        if (telling) return; // A listener that logs would never end.
        if (Written == null && unheard.Count < Remembered) unheard.Add(line);
        telling = true;
        try
        {
            Written?.Invoke(line);
        }
        finally
        {
            telling = false;
        }
    }
}
