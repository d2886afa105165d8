namespace Fablemarch.Game.Net.Http;

public sealed class JoesDealReward : HttpHandler
{
    /// <param name="idx">From 1.</param>
    public static void Request(int idx, int count, Action<JoesDealReward>? callback) => Ask(new { idx, count }, callback);

    /// <summary>However many: they come in one letter.</summary>
    public override void Succeed() => UIDataManager.Instance.messageCount++;
}
