/*
 * Prices battles by passing the player's records and the discount for that kind of battle to
 * BattlePrices.
 */
namespace Fablemarch.Game;

public sealed partial class GameMaster
{
    /// <summary>The gold for so many battles in a row.</summary>
    public int GetBattleCost(SceneType sceneType, int count)
    {
        // A valid pass makes every kind free, so it is checked first.
        if (UserData.Instance.ValidSuperPassTime()) return 0;
        var record = UserRecord.Instance;
        // A tombstone battle is recognised as a STAGE with IsTombstone set; other stages cost
        // nothing. Conquest depends on rank alone, whatever the count.
        return sceneType switch
        {
            SceneType.STAGE when IsTombstone => BattlePrices.Tombstone(record.TombstoneTry, count, BattleCostDiscount(LineupManager.KIND.WORLD)),
            SceneType.LEAGUE => BattlePrices.League(record.LeagueTry, count, BattleCostDiscount(LineupManager.KIND.LEAGUE)),
            SceneType.WARISLAND_SUMMON => BattlePrices.Summon(record.SummonRank, record.SummonTry, count, BattleCostDiscount(LineupManager.KIND.SUMMON)),
            SceneType.WARISLAND_DEFENCE => BattlePrices.Defence(DefenceStartRound(), count, BattleCostDiscount(LineupManager.KIND.DEFENCE)),
            SceneType.CONQUEST => BattlePrices.Conquest(ConquestRank()),
            _ => 0,
        };
    }
}
