namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobotReward : HttpHandler
{
    /// <summary>Number of rewards that this request has collected.</summary>
    public int reward { get; set; }

    public static void Request(Action<EventSurveillanceRobotReward>? callback) =>
        HttpAgent.NEW_WITH_TIME_CHECK<EventSurveillanceRobotReward>(1, agent => agent.Request(callback),
            _ => callback?.Invoke(new() { E = ErrorCode.TooSoon }));

    /// <summary>
    /// Increases the number of unread letters by one, because the server sends all available rewards in one letter.
    /// </summary>
    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
