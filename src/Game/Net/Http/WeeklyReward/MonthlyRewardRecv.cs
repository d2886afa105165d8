/*
 * Collects monthly ranking rewards; IsWeekly makes the inherited Succeed book them as monthly.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class MonthlyRewardRecv : RewardRecvHandler
{
    protected override bool IsWeekly => false;

    public static void Request(Action<MonthlyRewardRecv>? callback) => Ask(new { }, callback);
}
