namespace Fablemarch.Engine;

/// <summary>
/// Kind of a log line. An Error is a problem that the code itself has found, a Fault is an exception that it didn't
/// expect.
/// </summary>
public enum LogKind { Note, Warning, Error, Fault }

/// <summary>A line of the log.</summary>
/// <param name="Owner">Where it happened, as "Object.Component"; may be empty.</param>
/// <param name="Trace">Stack trace of an error or fault; empty for other lines.</param>
public sealed record LogLine(LogKind Kind, string Text, string Owner, string Trace);

/// <summary>Log of the running game. It raises <see cref="Written"/> for each line and writes no file itself.</summary>
public sealed class Log
{
    const int MaxUnheardLines = 100; // Number of lines that are kept until the log has a listener. Later ones are lost.

    readonly List<LogLine> unheard = [];
    bool telling;

    public event Action<LogLine>? Written;

    /// <summary>
    /// Lines that were written before <see cref="Written"/> had a listener. Only the first ones are kept.
    /// </summary>
    public IReadOnlyList<LogLine> Unheard => unheard;

    public void Note(string text, Destroyable? owner = null) => Write(new(LogKind.Note, text, $"{owner}", ""));

    public void Warn(string text, Destroyable? owner = null) => Write(new(LogKind.Warning, text, $"{owner}", ""));

    public void Fault(Exception fault, Destroyable? owner) =>
        Write(new(LogKind.Fault, $"{fault.GetType().Name}: {fault.Message}", $"{owner}", fault.StackTrace ?? ""));

    public void Write(LogKind kind, string text) =>
        Write(new(kind, text, "", kind == LogKind.Error ? Environment.StackTrace : ""));

    void Write(LogLine line)
    {
        if (telling) return; // A listener that writes to the log would otherwise never end.
        if (Written == null && unheard.Count < MaxUnheardLines) unheard.Add(line);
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
