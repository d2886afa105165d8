/*
 * Describes the defence in waves, whose scene depends on how many rounds are cleared. ConquestMode
 * borrows SceneOf with round 0 for its CONTROL places, so a change there reaches both modes.
 */
namespace Fablemarch.Game;

/// <summary>The bridge of Drumrock, held round by round.</summary>
public sealed class DefenceMode : BattleMode
{
    /// <summary>
    /// The first count that gets the second scene: 49 still gives WI_colosseum_01, 50 gives
    /// WI_colosseum_02.
    /// </summary>
    const int WideFrom = 50;

    public override GameMaster.SceneType Type => GameMaster.SceneType.WARISLAND_DEFENCE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.DEFENCE;

    public override string Scene => SceneOf(GameMaster.Instance.DefenceClearedRound());

    public override string Question => "DEFENCE_START_QUESTION_DESC";

    public override bool IsWaves => true;

    public override bool IsDefence => true;

    /// <param name="round">How many are held.</param>
    public static string SceneOf(int round) => round < WideFrom ? "WI_colosseum_01" : "WI_colosseum_02";

    public override void Request(int run, Action<BattlePreview?> answered) => throw new NotImplementedException();

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.DefenceLoader();

    public override void Leave() => GameMaster.Instance.ToWarIslandSelection();
}
