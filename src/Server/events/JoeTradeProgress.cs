using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>For the sale: each hundred gold spent anywhere is a point, and points buy from the captain.</summary>
sealed class JoeTradeProgress
{
    const int GoldForPoint = 100;

    public long Spent { get; set; }
    public int Used { get; set; }
    public int[] Bought { get; set; } = new int[EventThresholds.JoeTradePoints.Count];

    public int Points() => (int)(Spent / GoldForPoint) - Used;
}
