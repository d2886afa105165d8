namespace Fablemarch.Game.Net.Http;

public sealed class EventBingoReward : HttpHandler
{
    /// <summary>The lines that are full now, from 1, with commas between.</summary>
    public string reward { get; set; } = "";

    /// <summary>The field that was sewn, from 1.</summary>
    public string blank { get; set; } = "";

    public static void Request(Action<EventBingoReward>? callback) => HttpAgent.NEW_THROTTLED<EventBingoReward>(1, agent => agent.Request(callback));

    /// <summary>A letter for the field, and one for each line.</summary>
    public override void Succeed() => UIDataManager.Instance.messageCount += 1 + reward.Split(",", StringSplitOptions.RemoveEmptyEntries).Length;
}
