namespace Fablemarch.Rules;

/// <summary>How the bridge counts: ten rounds are a block of 28 waves, three in each round and a single one for the boss at the end.</summary>
public static class DefenceRounds
{
    public const int Last = 100;

    const int Block = 10, WavesOfBlock = 28, WavesOfRound = 3, Step = 5;

    /// <param name="wave">From 1, over the whole run.</param>
    public static int RoundOf(int wave) => (wave - 1) % WavesOfBlock / WavesOfRound + (wave - 1) / WavesOfBlock * Block + 1;

    public static int FirstWaveOf(int round) => (round % Block == 0 ? 0 : WavesOfRound * (round % Block) - 2) + round / Block * WavesOfBlock;

    public static bool IsLastOfRound(int wave) => wave != 0 && (RoundOf(wave) % Block == 0 || (wave - 1) % WavesOfBlock % WavesOfRound == WavesOfRound - 1);

    /// <summary>Which wave of its round it is, from 1.</summary>
    public static int PlaceOf(int wave) => wave - FirstWaveOf(RoundOf(wave)) + 1;

    /// <summary>Where the next run begins: after the last full five, but never past the last.</summary>
    /// <param name="held">The highest round held.</param>
    public static int StartAfter(int held) => Math.Clamp(held - held % Step + 1, 1, Last - Step + 1);

    /// <summary>The boss of the block in which the next run begins.</summary>
    public static int BossAfter(int held) => ((StartAfter(held) - 1) / Block + 1) * Block;
}
