namespace Fablemarch.Game.Net.Http;

public sealed class JoesDealReward : HttpHandler
{
    /// <param name="idx">Number of the item, from 1.</param>
    public static void Request(int idx, int count, Action<JoesDealReward>? callback) =>
        Ask(new { idx, count }, callback);

    /// <summary>
    /// Increases the number of unread letters by one, because the server sends all bought pieces in one letter.
    /// </summary>
    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
