namespace Fablemarch.Game;

public sealed partial class GameMaster
{
    /// <summary>The gold for so many battles in a row.</summary>
    public int GetBattleCost(SceneType sceneType, int count)
    {
        var mode = BattleMode.Of(sceneType == SceneType.STAGE && IsTombstone ? SceneType.TOMBSTONE : sceneType);
        return UserData.Instance.ValidSuperPassTime() ? 0 : mode.Price(count, BattleCostDiscount(mode.Lineup));
    }
}
