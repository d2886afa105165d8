namespace Fablemarch.Battle;

/// <summary>Data of the running or next battle, as confirmed by the server.</summary>
public sealed class SelectedBattle
{
    /// <summary>ID of the world stage. 0 for none.</summary>
    public int StageID { get; set; }

    /// <summary>Number of the sub-stage, or of the challenge in the stage.</summary>
    public int StageNow { get; set; }

    /// <summary>
    /// Number of the sub-stage that the player had reached in the stage when the battle was selected.
    /// </summary>
    public int Progress { get; set; }

    public bool IsChallenge { get; set; }

    public string Seed { get; set; } = "";

    /// <summary>Super monster of the battle. Null if there is none.</summary>
    public SummonTarget? SummonTarget { get; set; }

    /// <summary>Data of the opposing player, in battles between two players.</summary>
    public OpponentInfo Opponent { get; set; } = new();

    /// <summary>Data about the battle for the loading screen.</summary>
    public BattlePreview Preview { get; set; } = new(GameMaster.SceneType.NONE);
}

/// <summary>Progress of the opponent, for the loading screen.</summary>
/// <param name="Sync">Sync of the opponent, in percent.</param>
/// <param name="Grade">League grade of the opponent.</param>
public sealed record OpponentInfo(string Name = "", int Sync = 0, int Grade = 0);
