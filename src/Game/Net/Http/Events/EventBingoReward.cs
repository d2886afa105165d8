namespace Fablemarch.Game.Net.Http;

public sealed class EventBingoReward : HttpHandler
{
    /// <summary>Numbers of the lines that the bought cell has completed, from 1, separated by commas.</summary>
    public string reward { get; set; } = "";

    /// <summary>Number of the bought cell, from 1.</summary>
    public string blank { get; set; } = "";

    public static void Request(Action<EventBingoReward>? callback) =>
        HttpAgent.NEW_THROTTLED<EventBingoReward>(1, agent => agent.Request(callback));

    /// <summary>
    /// Increases the number of unread letters: the server sends one for the cell and one for each completed line.
    /// </summary>
    public override void Succeed() =>
        UIDataManager.Instance.messageCount += 1 + reward.Split(",", StringSplitOptions.RemoveEmptyEntries).Length;
}
