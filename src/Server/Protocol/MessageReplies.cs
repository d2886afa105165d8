namespace Fablemarch.Server;

/// <summary>
/// Replies to the last numbered messages that a game has sent on a channel. If the connection breaks before the game
/// has received one, it gets the reply over the next connection.
/// </summary>
sealed class MessageReplies
{
    const int Most = 16; // A player hardly sends more until the game notices that the connection is broken.

    readonly Queue<(int Number, string Text)> last = [];

    public void Add(int number, string text)
    {
        last.Enqueue((number, text));
        if (last.Count > Most) last.Dequeue();
    }

    /// <summary>Returns the reply to a message; null if it had none, or if it is too old.</summary>
    public string? Find(int number) => last.FirstOrDefault(one => one.Number == number).Text;

    /// <summary>Returns the replies to all messages after the given one, oldest first.</summary>
    public IEnumerable<string> GetAfter(int number) =>
        [.. last.Where(one => one.Number > number).Select(one => one.Text)];
}
