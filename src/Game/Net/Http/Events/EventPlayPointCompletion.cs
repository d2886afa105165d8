/*
 * Sends an index; success only adds one unread letter, and books no resources here.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventPlayPointCompletion : HttpHandler
{
    public static void Request(int index, Action<EventPlayPointCompletion>? callback) => Ask(new { index }, callback);

    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
