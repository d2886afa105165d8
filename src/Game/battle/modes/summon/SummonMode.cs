/*
 * Describes the battle against the colossal, which counts both as waves and as a hunt, in one
 * fixed arena.
 */
namespace Fablemarch.Game;

/// <summary>Against the colossal on Drumrock, which keeps its wounds.</summary>
public sealed class SummonMode : BattleMode
{
    /// <summary>
    /// ConquestMode uses this for its NAMED places too, so another name here moves those battles as
    /// well.
    /// </summary>
    public const string Arena = "WI_ruins_01";

    public override GameMaster.SceneType Type => GameMaster.SceneType.WARISLAND_SUMMON;

    public override LineupManager.KIND Lineup => LineupManager.KIND.SUMMON;

    public override string Scene => Arena;

    public override string Question => "SUMMON_START_QUESTION_DESC";

    public override bool IsWaves => true;

    public override bool IsHunt => true;

    public override void Request(int run, Action<BattlePreview?> answered) => throw new NotImplementedException();

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.SummonLoader();

    public override void Leave() => GameMaster.Instance.ToWarIslandSelection();
}
