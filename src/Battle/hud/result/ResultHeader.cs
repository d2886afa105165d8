namespace Fablemarch.Battle;

/// <summary>What a result says above its heroes, and what its start button leads to.</summary>
/// <param name="Start">Empty where nobody is left to fight.</param>
/// <param name="IsBossNext">The boss waits for another try: his face is on the button.</param>
/// <param name="IsStageCleared">A tale has come to its end: the map has something to show, and the same page once more is the lesser way.</param>
/// <param name="IsBothSides">The opponents' deeds are measured, too.</param>
sealed record ResultHeader(ResultHeader.End Outcome, string Title, string Start, bool IsBossNext = false, bool IsStageCleared = false, bool IsBothSides = false)
{
    public enum End { Won, Lost, Done }

    /// <param name="seconds">How long the whole run took.</param>
    public static ResultHeader OfDefence(bool isWin, int seconds) => new(
        isWin ? End.Won : End.Done,
        $"{Lang.MSG("DEFENCE")} · {Lang.FORMAT("BRIDGE_ROUND", DefenceManager.Instance.lastClearRound)}\n{TimeText(seconds)}",
        Lang.MSG("BATTLE_START"));

    public static string TimeText(int seconds)
    {
        string[] parts = seconds switch
        {
            >= 3600 => [Lang.FORMAT("TIME", seconds / 3600), Lang.FORMAT("TIME_M", seconds % 3600 / 60), Lang.FORMAT("TIME_S", seconds % 60)],
            >= 60 => [Lang.FORMAT("TIME_M", seconds / 60), Lang.FORMAT("TIME_S", seconds % 60)],
            > 0 => [Lang.FORMAT("TIME_S", seconds)],
            _ => [],
        };
        return Lang.FORMAT("TOTAL_TIME", string.Join(' ', parts));
    }
}
