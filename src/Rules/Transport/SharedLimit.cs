namespace Fablemarch.Rules;

/// <summary>
/// Limits the memory that all clients of a server use together, in bytes or characters. A single client may use as much
/// as is still free. So a few greedy ones leave room for all others.
/// </summary>
/// <param name="most">Maximum for all clients together.</param>
public sealed class SharedLimit(long most)
{
    long used;

    public long Free => Math.Max(0, most - Interlocked.Read(ref used));

    /// <summary>Counts what a client begins to use, or with a negative number what it doesn't use any more.</summary>
    public void Add(long size) => Interlocked.Add(ref used, size);
}
