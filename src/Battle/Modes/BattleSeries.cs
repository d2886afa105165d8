namespace Fablemarch.Battle;

/// <summary>Counters for automatic series of battles, one for each mode.</summary>
public sealed class BattleSeries
{
    readonly Dictionary<BattleMode, int> left = [], last = [];
    bool beganWithPass;

    /// <summary>Whether the current battle belongs to an automatic series.</summary>
    public bool IsGoingOn { get; set; }

    /// <summary>
    /// Whether the player's super pass has ended during the series. The next battles would cost gold, to which he
    /// hasn't agreed.
    /// </summary>
    public bool HasPassEnded => beganWithPass && !UserData.Instance.ValidSuperPassTime();

    /// <summary>Number of battles that will follow the current one automatically.</summary>
    public int Left(BattleMode mode) => left.GetValueOrDefault(mode);

    /// <summary>Number of battles after the first one in the series that the player started most recently.</summary>
    public int Last(BattleMode mode) => last.GetValueOrDefault(mode);

    /// <summary>
    /// Number of battles after the first one if the player repeats his last series. Fewer than the last time if fewer
    /// are left today.
    /// </summary>
    public int LengthOfRepeat(BattleMode mode) => Math.Clamp(mode.MaxSeriesLength - 1, 0, Last(mode));

    public int Set(BattleMode mode, int count) => left[mode] = count;

    /// <summary>
    /// Adds a battle to the series. Returns the new number of remaining battles, or -1 if the series can't be longer.
    /// </summary>
    public int More(BattleMode mode) =>
        Left(mode) is var count && count < mode.MaxSeriesLength - 1 ? Set(mode, count + 1) : -1;

    /// <summary>
    /// Takes a battle from the series. Returns the new number of remaining battles, or -1 if there was none left.
    /// </summary>
    public int Less(BattleMode mode) => Left(mode) is var count and > 0 ? Set(mode, count - 1) : -1;

    /// <summary>Updates the counters when a battle begins.</summary>
    /// <param name="isStart">True if the player started the battle, false if it follows another automatically.</param>
    public void Begin(BattleMode mode, bool isStart)
    {
        IsGoingOn = !isStart || Left(mode) > 0;
        if (isStart) (last[mode], beganWithPass) = (Left(mode), UserData.Instance.ValidSuperPassTime());
    }

    /// <summary>
    /// Resets all counters. For world stages and the league, sets them to the saved length that the player chose most
    /// recently.
    /// </summary>
    public void Forget()
    {
        left.Clear();
        foreach (var type in (ReadOnlySpan<GameMaster.SceneType>)[GameMaster.SceneType.STAGE,
            GameMaster.SceneType.LEAGUE])
            if (BattleMode.Get(type) is var mode)
                Set(mode, Math.Min(mode.MaxSeriesLength - 1, SettingManager.Instance.GetLastRetryCount(mode.Lineup)));
    }
}
