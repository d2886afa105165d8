namespace Fablemarch.Game.Net.Http;

/// <summary>Progress and result of a file download.</summary>
public sealed class Download
{
    long come, whole;

    public bool IsDone { get; private set; }

    /// <summary>Reason for the failure of the download; null if it has not failed.</summary>
    public string? Error { get; private set; }

    /// <summary>Received share of the file, from 0 to 1. 0 if the length of the file is unknown.</summary>
    public float Progress => Volatile.Read(ref whole) is > 0 and var all ? (float)Volatile.Read(ref come) / all : 0;

    internal void Add(int bytes, long? length)
    {
        Volatile.Write(ref whole, length ?? 0);
        Volatile.Write(ref come, come + bytes);
    }

    internal void End(string? error) => (Error, IsDone) = (error, true);
}
