namespace Fablemarch.Game;

// How rounds and waves are counted.
public sealed partial class DefenceManager
{
    public static int calculationRound(int wave) => BridgeRounds.RoundOf(wave);

    public static int calculationWave(int round) => BridgeRounds.FirstWaveOf(round);

    public static bool isLastWave(int checkWave) => BridgeRounds.IsLastOfRound(checkWave);

    /// <param name="round">The highest that the player has held.</param>
    public static int calculationStartRound(int round) => BridgeRounds.StartAfter(round);
}
