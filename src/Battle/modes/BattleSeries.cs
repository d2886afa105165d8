namespace Fablemarch.Battle;

/// <summary>Several battles in a row, counted for each kind of battle.</summary>
public sealed class BattleSeries
{
    readonly Dictionary<BattleMode, int> left = [], last = [];

    /// <summary>This battle belongs to a run that goes on by itself.</summary>
    public bool IsGoingOn { get; set; }

    /// <summary>How many battles follow the current one.</summary>
    public int Left(BattleMode mode) => left.GetValueOrDefault(mode);

    /// <summary>How many followed the first one when the run began.</summary>
    public int Last(BattleMode mode) => last.GetValueOrDefault(mode);

    public int Set(BattleMode mode, int count) => left[mode] = count;

    /// <summary>Answers the new count, -1 when there may be no more.</summary>
    public int More(BattleMode mode) => Left(mode) is var count && count < mode.MaxSeriesLength - 1 ? Set(mode, count + 1) : -1;

    /// <summary>Answers the new count, -1 when there was none left.</summary>
    public int Less(BattleMode mode) => Left(mode) is var count and > 0 ? Set(mode, count - 1) : -1;

    /// <param name="isStart">The player has asked for the battle; else it follows another by itself.</param>
    public void Begin(BattleMode mode, bool isStart)
    {
        IsGoingOn = !isStart || Left(mode) > 0;
        if (isStart) last[mode] = Left(mode);
    }

    /// <summary>Each as long as the player likes it.</summary>
    public void Forget()
    {
        left.Clear();
        foreach (var type in (ReadOnlySpan<GameMaster.SceneType>)[GameMaster.SceneType.STAGE, GameMaster.SceneType.LEAGUE])
            if (BattleMode.Get(type) is var mode) Set(mode, Math.Min(mode.MaxSeriesLength - 1, SettingManager.Instance.GetLastRetryCount(mode.Lineup)));
    }
}
