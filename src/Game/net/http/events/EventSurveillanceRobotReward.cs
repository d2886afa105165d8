namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobotReward : HttpHandler
{
    /// <summary>How many presents are taken now.</summary>
    public int reward { get; set; }

    public static void Request(Action<EventSurveillanceRobotReward>? callback) =>
        HttpAgent.NEW_WITH_TIME_CHECK<EventSurveillanceRobotReward>(1, agent => agent.Request(callback),
            _ => callback?.Invoke(new() { E = ErrorCode.TooSoon }));

    /// <summary>All that was ripe lies in one letter.</summary>
    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
