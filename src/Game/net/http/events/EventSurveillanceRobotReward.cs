namespace Fablemarch.Game.Net.Http;

public sealed class EventSurveillanceRobotReward : HttpHandler
{
    /// <summary>Number of rewards that are collected now.</summary>
    public int reward { get; set; }

    public static void Request(Action<EventSurveillanceRobotReward>? callback) =>
        HttpAgent.NEW_WITH_TIME_CHECK<EventSurveillanceRobotReward>(1, agent => agent.Request(callback),
            _ => callback?.Invoke(new() { E = ErrorCode.TooSoon }));

    /// <summary>The server sends all available rewards in one letter.</summary>
    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
