namespace Fablemarch.Game.Net.Http;

public sealed class EventBingoReward : HttpHandler
{
    /// <summary>Lines that were completed by this cell, from 1, separated by commas.</summary>
    public string reward { get; set; } = "";

    /// <summary>The cell that was bought, from 1.</summary>
    public string blank { get; set; } = "";

    public static void Request(Action<EventBingoReward>? callback) => HttpAgent.NEW_THROTTLED<EventBingoReward>(1, agent => agent.Request(callback));

    /// <summary>Counts a letter for the cell and one for each line.</summary>
    public override void Succeed() => UIDataManager.Instance.messageCount += 1 + reward.Split(",", StringSplitOptions.RemoveEmptyEntries).Length;
}
