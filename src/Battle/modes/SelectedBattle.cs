namespace Fablemarch.Battle;

/// <summary>Data of the battle that is running or starts next, as the server has granted it.</summary>
public sealed class SelectedBattle
{
    /// <summary>World stage. 0 for none.</summary>
    public int StageID { get; set; }

    /// <summary>Sub-stage. In a challenge, its number.</summary>
    public int StageNow { get; set; }

    /// <summary>The player's progress in the stage when the battle was chosen.</summary>
    public int Progress { get; set; }

    public bool IsChallenge { get; set; }

    public string Seed { get; set; } = "";

    /// <summary>Null in battles without a super monster.</summary>
    public SummonTarget? SummonTarget { get; set; }

    /// <summary>Opponent in battles between two players.</summary>
    public OpponentInfo Opponent { get; set; } = new();

    /// <summary>Data for the loading screen.</summary>
    public BattlePreview Preview { get; set; } = new(GameMaster.SceneType.NONE);
}

/// <param name="Sync">Sync of the opponent.</param>
/// <param name="Grade">League grade of the opponent.</param>
public sealed record OpponentInfo(string Name = "", int Sync = 0, int Grade = 0);
