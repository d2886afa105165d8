namespace Fablemarch.Game.Net.Http;

/// <summary>Request for one page (up to 20) of the player's letters, newest first.</summary>
public sealed class MessageList : BackgroundRequest
{
    public MessageData[]? message_list { get; set; }

    /// <param name="num">Number of the last letter in the list so far, or 0 for the first page.</param>
    public static void Request(long num, Action<MessageList>? callback) => Ask(new { num }, callback);

    public override void Failed() { }
}
