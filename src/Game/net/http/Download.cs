namespace Fablemarch.Game.Net.Http;

/// <summary>A file on its way to the device.</summary>
public sealed class Download
{
    long come, whole;

    public bool IsDone { get; private set; }

    /// <summary>Why it did not come; none when it did.</summary>
    public string? Error { get; private set; }

    /// <summary>From 0 to 1; 0 as long as nobody knows how much there is.</summary>
    public float Progress => Volatile.Read(ref whole) is > 0 and var all ? (float)Volatile.Read(ref come) / all : 0;

    internal void Add(int bytes, long? length)
    {
        Volatile.Write(ref whole, length ?? 0);
        Volatile.Write(ref come, come + bytes);
    }

    internal void End(string? error) => (Error, IsDone) = (error, true);
}
