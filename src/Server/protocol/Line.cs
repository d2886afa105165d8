using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>One open connection to a game, by which the server can speak first.</summary>
sealed class Line(TextSocket socket, long account)
{
    public const int MostUnread = 256, LongestText = 1 << 16;

    public TextSocket Socket => socket;

    /// <summary>Whose game it is: the way in has told, no message can.</summary>
    public long Account => account;

    /// <summary>None before the first message.</summary>
    public Circle? Circle { get; set; }
}
