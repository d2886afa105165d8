/*
 * Collects weekly ranking rewards; IsWeekly makes the inherited Succeed book them as weekly.
 */
namespace Fablemarch.Game.Net.Http;

public sealed class WeeklyRewardRecv : RewardRecvHandler
{
    protected override bool IsWeekly => true;

    public static void Request(Action<WeeklyRewardRecv>? callback) => Ask(new { }, callback);
}
