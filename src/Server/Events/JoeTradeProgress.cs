using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Progress in the trade event. Players get a point for every 100 gold that they spend anywhere, and buy rewards with
/// points.
/// </summary>
sealed class JoeTradeProgress
{
    const int GoldPerPoint = 100; // Gold that must be spent for a point.

    public long Spent { get; set; }
    public int Used { get; set; }
    public int[] Bought { get; set; } = new int[EventThresholds.JoeTradePoints.Count];

    public int Points() => (int)(Spent / GoldPerPoint) - Used;
}
