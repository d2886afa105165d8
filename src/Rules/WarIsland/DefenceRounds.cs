namespace Fablemarch.Rules;

/// <summary>
/// Converts between round and wave numbers of a defence. A block of ten rounds has 28 waves: three in each round, but
/// only one in the last round, which has the boss.
/// </summary>
public static class DefenceRounds
{
    public const int LastRound = 100; // Number of the last round, with which a defence is finished.
    public const int RoundsOfBlock = 10; // Number of rounds in a block. The last one has a boss.

    const int WavesOfBlock = 28; // Number of waves of enemies in a block.
    const int WavesOfRound = 3; // Number of waves in each round but the last of a block.
    const int RoundStep = 5; // A defence can only start at every fifth round: 1, 6, 11 and so on.

    /// <summary>Returns the round to which a wave belongs.</summary>
    /// <param name="wave">Number of the wave in the whole run, from 1.</param>
    public static int RoundOf(int wave) =>
        (wave - 1) % WavesOfBlock / WavesOfRound + (wave - 1) / WavesOfBlock * RoundsOfBlock + 1;

    public static int FirstWaveOf(int round)
    {
        int place = round % RoundsOfBlock; // From 1 within its block; 0 for the last round, with the boss.
        int firstInBlock = place == 0 ? 0 : WavesOfRound * place - 2;
        return firstInBlock + round / RoundsOfBlock * WavesOfBlock;
    }

    public static bool IsLastOfRound(int wave)
    {
        if (wave == 0) return false;
        bool isBoss = RoundOf(wave) % RoundsOfBlock == 0;
        return isBoss || (wave - 1) % WavesOfBlock % WavesOfRound == WavesOfRound - 1;
    }

    /// <summary>Position of a wave within its round, from 1.</summary>
    public static int PlaceOf(int wave) => wave - FirstWaveOf(RoundOf(wave)) + 1;

    /// <summary>
    /// Round at which the player's next defence starts, if he has won the given number of rounds. It is the first round
    /// of a group of five: 11 after 13 won rounds.
    /// </summary>
    /// <param name="held">The highest round that the player has won.</param>
    public static int StartAfter(int held) => Math.Clamp(held - held % RoundStep + 1, 1, LastRound - RoundStep + 1);

    /// <summary>
    /// First round with a boss in the player's next defence, if he has won the given number of rounds: 20 after 13 won
    /// rounds.
    /// </summary>
    public static int BossAfter(int held) => ((StartAfter(held) - 1) / RoundsOfBlock + 1) * RoundsOfBlock;
}
