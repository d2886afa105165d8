/*
 * Takes the opponent, world stage and grade of the battle from LineupManager, and the attempts and
 * daily limit from UserRecord. Request sends the opponent and grade to the server, stores the seed
 * of the reply in SelectedBattle and passes a preview to the callback. The choice in LineupManager
 * must be made before that and stay the same until the reply arrives, because the callback reads
 * the opponent again.
 */
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Mode for a battle against a lineup of another player that once won a world stage.</summary>
public sealed class TombstoneMode : BattleMode
{
    public override GameMaster.SceneType Type => GameMaster.SceneType.TOMBSTONE;

    public override LineupManager.KIND Lineup => LineupManager.KIND.WORLD;

    /// <summary>
    /// Reuses the scene name of the world stage, so stage 3 gives "stage_3".
    /// </summary>
    public override string Scene =>
        WorldMode.SceneOf(LineupManager.Instance.tombstoneWorldStage.ToString(Lang.Notation));

    public override string Question => "TOMBSTONE_BATTLE_START_QUESTION";

    public override int MaxSeriesLength =>
        GetSeriesLength(UserRecord.Instance.GetMaxTombStoneChallengeCount(),
            UserRecord.Instance.GetRemainTombStoneChallengeCount());

    public override bool IsOverForToday => UserRecord.Instance.IsMaxDailyTombstone();

    /// <summary>
    /// A grade of 0 or less never blocks. If grade 5 is refused while the player's challenge level
    /// is 3, the message gets 105 and 103.
    /// </summary>
    public override string? BlockedReason =>
        LineupManager.Instance.tombstoneGrade is > 0 and var grade && !UserData.Instance.IsCompleteChallengeLevel(grade)
            ? Lang.Format("TOMBSTONE_START_ERROR", 100 + grade, 100 + UserData.Instance.GetChallengeLevel())
            : null;

    public override string WhatLeavingCosts => "CONQUEST_LEAVES_MATCH";

    public override string Music => "BGM_War_night";

    public override bool IsDuel => true;

    protected override string ResultTitle =>
        string.Create(Lang.Notation,
            $"{Lang.MSG("TOMBSTONE_OF_THE_DEAD")}\n{LineupManager.Instance.tombstoneGrade + 100}{Lang.PERCENT}");

    public override int Price(int count, float discount) =>
        BattlePrices.Tombstone(UserRecord.Instance.TombstoneTry, count, discount);

    public override void Request(int run, Action<BattlePreview?> answered) =>
        TombstoneStart.Request(run, LineupManager.Instance.tombstoneEnemyInfo,
            LineupManager.Instance.tombstoneGrade, reply =>
        {
            if (!reply.IsSucceed())
            {
                // Null tells the caller that no battle was granted; the former seed stays.
                answered(null);
                return;
            }
            // Stored before the callback runs, so that code started by it already finds this
            // battle's seed.
            GameMaster.Instance.SelectedBattle.Seed = reply.seed;
            var enemy = LineupManager.Instance.tombstoneEnemyInfo;
            answered(BattlePreview.OfDuel(this, reply.user_banner, reply.enemy_banner, enemy));
        });

    internal override ResultHeader CreateHeader(ResultUIData result) =>
        base.CreateHeader(result) with { Start = Lang.MSG("REPEAT_BATTLE") };

    public override BattleLoader.Loader CreateLoader() => new BattleLoader.TombstoneLoader();

    public override void Leave() => GameMaster.Instance.SceneToTombstoneView();
}
