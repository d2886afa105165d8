namespace Fablemarch.Battle;

/// <summary>The battle that was chosen, as the server has granted it: what is fought now, or next.</summary>
public sealed class SelectedBattle
{
    /// <summary>The tale; 0 for none.</summary>
    public int StageID { get; set; }

    /// <summary>The sub-stage, or the step of a challenge.</summary>
    public int StageNow { get; set; }

    /// <summary>How far the tale was told when it was chosen.</summary>
    public int Progress { get; set; }

    public bool IsChallenge { get; set; }

    public string Seed { get; set; } = "";

    /// <summary>Null in battles without one.</summary>
    public SummonTarget? SummonTarget { get; set; }

    /// <summary>Whom a match is fought against.</summary>
    public OpponentInfo Opponent { get; set; } = new();

    /// <summary>What the loading screen tells of.</summary>
    public BattlePreview Preview { get; set; } = new(GameMaster.SceneType.NONE);
}

/// <param name="Sync">His bond with the tales.</param>
/// <param name="Grade">Of his season.</param>
public sealed record OpponentInfo(string Name = "", int Sync = 0, int Grade = 0);
