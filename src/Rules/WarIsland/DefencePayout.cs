namespace Fablemarch.Rules;

/// <summary>
/// Rewards for the rounds of a defence. The rounds are grouped in blocks of ten, and each block pays more than the one
/// before.
/// </summary>
public static class DefencePayout
{
    const int GoldOfFirstRound = 250; // Gold for the first round, from which that of all others is calculated.

    /// <summary>
    /// Increase of the gold for each block from the second on, in percent of the first block's gold. The last value
    /// also applies to all later blocks. The increases are added, not multiplied, to limit the total.
    /// </summary>
    static ReadOnlySpan<int> GoldUps => [100, 33, 25, 200, 300, 67];

    static ReadOnlySpan<int> Balls => [1, 3, 5, 10, 30, 30];

    /// <summary>Percentage of the first round's gold by which the gold rises when a block begins.</summary>
    /// <param name="block">Index of the block, from 1 for the second one.</param>
    public static int GoldUp(int block) => GoldUps[Math.Clamp(block, 1, GoldUps.Length) - 1];

    public static int BallsOf(int block) => block == 0 ? 1 : Balls[Math.Min(block, Balls.Length) - 1];

    public static int GoldOf(int round)
    {
        int percent = 100;
        for (int block = 1; block <= BlockOf(round); block++) percent += GoldUp(block);
        return GoldOfFirstRound * percent / 1000 * 10;
    }

    public static int BlockOf(int round) => (round - 1) / DefenceRounds.RoundsOfBlock;
}
