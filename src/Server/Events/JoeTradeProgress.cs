using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>
/// Progress in the trade event. Players get a point for every 100 gold that they spend anywhere, and buy rewards with
/// points.
/// </summary>
sealed class JoeTradeProgress
{
    const int GoldPerPoint = 100; // Gold that must be spent for a point.

    /// <summary>Gold that the player has spent since the event began, without what was refunded.</summary>
    public long Spent { get; set; }

    /// <summary>Points that the player has exchanged for rewards.</summary>
    public int Used { get; set; }

    /// <summary>How many pieces of each reward the player has bought.</summary>
    public int[] Bought { get; set; } = new int[EventThresholds.JoeTradePoints.Count];

    /// <summary>Points that the player can exchange. 0 if gold was refunded whose points he has exchanged.</summary>
    public int Points() => Math.Max(0, (int)(Spent / GoldPerPoint) - Used);
}
