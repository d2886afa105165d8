using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>What the captain remembers of a customer: each hundred gold spent anywhere is a point with him.</summary>
sealed class Stall
{
    const int GoldForPoint = 100;

    public long Spent { get; set; }
    public int Used { get; set; }
    public int[] Bought { get; set; } = new int[Milestones.Wares.Count];

    public int Points() => (int)(Spent / GoldForPoint) - Used;
}
