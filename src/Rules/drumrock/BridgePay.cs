namespace Fablemarch.Rules;

/// <summary>What a round held on the bridge pays. Each block of ten pays more than the one before, as its page promises.</summary>
public static class BridgePay
{
    const int First = 250, Block = 10;

    /// <summary>In percent, from the second block on; the last holds for all that follow.</summary>
    static ReadOnlySpan<int> GoldUps => [100, 33, 25, 200, 300, 67];

    static ReadOnlySpan<int> Balls => [1, 3, 5, 10, 30, 30];

    /// <param name="block">The second is 1.</param>
    public static int GoldUp(int block) => GoldUps[Math.Clamp(block, 1, GoldUps.Length) - 1];

    public static int BallsOf(int block) => block == 0 ? 1 : Balls[Math.Min(block, Balls.Length) - 1];

    public static int GoldOf(int round)
    {
        double gold = First;
        for (int block = 1; block <= BlockOf(round); block++) gold *= 1 + GoldUp(block) / 100.0;
        return (int)Math.Round(gold / 10) * 10;
    }

    public static int BlockOf(int round) => (round - 1) / Block;
}
