/*
 * Sends an index for an exchange; success only counts one more unread letter here.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventWordExchange : HttpHandler
{
    public static void Request(int index, Action<EventWordExchange>? callback) => Ask(new { index }, callback);

    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
