/*
 * Sends an index; success raises the number of unread letters by one, without booking resources.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventWordCompletion : HttpHandler
{
    public static void Request(int index, Action<EventWordCompletion>? callback) => Ask(new { index }, callback);

    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
