namespace Fablemarch.Rules;

/// <summary>What a round held on the bridge pays. Each block of ten pays more than the one before, as its page promises.</summary>
public static class DefencePayout
{
    const int First = 250, Block = 10;

    /// <summary>In percent of what the first block pays, from the second on; the last holds for all that follow. They add
    /// up: multiplied, two runs would bring more than a month of evenings.</summary>
    static ReadOnlySpan<int> GoldUps => [100, 33, 25, 200, 300, 67];

    static ReadOnlySpan<int> Balls => [1, 3, 5, 10, 30, 30];

    /// <param name="block">The second is 1.</param>
    public static int GoldUp(int block) => GoldUps[Math.Clamp(block, 1, GoldUps.Length) - 1];

    public static int BallsOf(int block) => block == 0 ? 1 : Balls[Math.Min(block, Balls.Length) - 1];

    public static int GoldOf(int round)
    {
        int percent = 100;
        for (int block = 1; block <= BlockOf(round); block++) percent += GoldUp(block);
        return First * percent / 1000 * 10;
    }

    public static int BlockOf(int round) => (round - 1) / Block;
}
