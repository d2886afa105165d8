namespace Fablemarch.Game.Net.Http;

public sealed class TreasureHuntReward : HttpHandler
{
    /// <param name="idx">Number of the reward, from 1.</param>
    public static void Request(int idx, Action<TreasureHuntReward>? callback) => Ask(new { idx }, callback);

    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
