/*
 * Sends a request without parameters; success adds one to the unread letters.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class EventFoolsDayDazo : HttpHandler
{
    public static void Request(Action<EventFoolsDayDazo>? callback) => HttpAgent.NEW.Request(callback);

    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
