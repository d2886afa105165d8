namespace Fablemarch.Rules;

/// <summary>The odds of a super bookmark on Drumrock, from 0 to 1.</summary>
public static class DrumrockFinds
{
    /// <summary>With luck that was bought for the day.</summary>
    public const double Luck = 1.2;

    static ReadOnlySpan<double> ByColossalRank => [0.001, 0.005, 0.01, 0.02, 0.03, 0.1];

    static ReadOnlySpan<int> BridgeSteps => [0, 10, 20, 30, 40, 50, 60, 70, 80, 90, 96];

    static ReadOnlySpan<double> ByBridgeStep => [0, 0.0004, 0.0008, 0.0012, 0.0016, 0.002, 0.0028, 0.004, 0.006, 0.008, 0.01];

    /// <param name="rank">From 1.</param>
    public static double OfColossal(int rank) => ByColossalRank[rank - 1];

    /// <param name="start">The round in which the run begins.</param>
    public static double OfBridge(int start)
    {
        int step = BridgeSteps.Length - 1;
        while (BridgeSteps[step] > start) step--;
        return ByBridgeStep[step];
    }
}
