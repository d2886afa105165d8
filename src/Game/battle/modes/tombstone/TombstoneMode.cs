/*
 * Describes a duel in the scene of a world stage. Stage and grade are both read from
 * LineupManager, so they must be set there before this mode is asked.
 */
using System.Globalization;

namespace Fablemarch.Game;

/// <summary>Against those who once won a tale, in that tale. It is fought with the lineup of the world.</summary>
public sealed class TombstoneMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.TOMBSTONE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.WORLD;

    public override string Scene => WorldMode.SceneOf(LineupManager.Instance.tombstoneWorldStage.ToString(CultureInfo.InvariantCulture));

    public override string Question => "TOMBSTONE_BATTLE_START_QUESTION";

    /// <summary>
    /// A grade of 0 or less never hinders. Grade 3 gives the error text until
    /// IsCompleteChallengeLevel(3) is true, and null after that.
    /// </summary>
    public override string? Hindrance =>
        LineupManager.Instance.tombstoneGrade is > 0 and var grade && !UserData.Instance.IsCompleteChallengeLevel(grade) ? Lang.MSG("TOMBSTONE_START_ERROR") : null;

    public override bool IsDuel => true;

    public override void Request(int run, Action<BattlePreview?> answered) => throw new NotImplementedException();

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.TombstoneLoader();

    public override void Leave() => GameMaster.Instance.SceneToTombstoneView();
}
