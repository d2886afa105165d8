namespace Fablemarch.Battle;

/// <summary>Heading of the result page: outcome, title, and text of the start button.</summary>
/// <param name="Start">Text of the start button; empty if there is no enemy left to fight.</param>
/// <param name="IsBossNext">Whether the boss waits for another attempt. The button then shows his face.</param>
/// <param name="IsStageCleared">
/// Whether the stage is completed. The start button then leads to the map, where there is something new, and another
/// button repeats the battle.
/// </param>
/// <param name="IsBothSides">Whether the values of the opponents are shown, too.</param>
sealed record ResultHeader(ResultHeader.End Outcome, string Title, string Start, bool IsBossNext = false,
    bool IsStageCleared = false, bool IsBothSides = false)
{
    public enum End { Won, Lost, Done }

    /// <summary>
    /// Creates the heading of a defence. It names the last round that was won, or the first round if none was.
    /// </summary>
    /// <param name="seconds">Duration of all rounds together.</param>
    public static ResultHeader OfDefence(bool isWin, int seconds)
    {
        var run = DefenceManager.Instance;
        int round = Math.Max(run.startRound, run.HeldRound);
        return new(
            isWin ? End.Won : End.Done,
            $"{Lang.MSG("DEFENCE")} · {Lang.Format("BRIDGE_ROUND", round)}\n{TimeText(seconds)}",
            Lang.MSG("BATTLE_START"));
    }

    public static string TimeText(int seconds)
    {
        string[] parts = seconds switch
        {
            >= 3600 =>
                [Lang.Format("TIME", seconds / 3600), Lang.Format("TIME_M", seconds % 3600 / 60),
                    Lang.Format("TIME_S", seconds % 60)],
            >= 60 => [Lang.Format("TIME_M", seconds / 60), Lang.Format("TIME_S", seconds % 60)],
            > 0 => [Lang.Format("TIME_S", seconds)],
            _ => [],
        };
        return Lang.Format("TOTAL_TIME", string.Join(' ', parts));
    }
}
