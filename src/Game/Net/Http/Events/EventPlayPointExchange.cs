/*
 * Sends an index for an exchange; success adds one unread letter and books nothing here.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventPlayPointExchange : HttpHandler
{
    public static void Request(int index, Action<EventPlayPointExchange>? callback) => Ask(new { index }, callback);

    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
