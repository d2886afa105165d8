namespace Fablemarch.Game;

public sealed partial class GameMaster
{
    static ReadOnlySpan<int> ConquestCosts => [2000, 4000, 6000, 8000, 10000, 15000];

    /// <summary>The gold for so many battles in a row.</summary>
    public int GetBattleCost(SceneType sceneType, int count)
    {
        if (UserData.Instance.ValidSuperPassTime()) return 0;
        var record = UserRecord.Instance;
        return sceneType switch
        {
            SceneType.STAGE when IsTombstone => Discounted(GetCost(1000, record.TombstoneTry, count), LineupManager.KIND.WORLD),
            SceneType.LEAGUE => Discounted(GetCost(200, record.LeagueTry, count), LineupManager.KIND.LEAGUE),
            SceneType.WARISLAND_SUMMON => Discounted(GetCost(record.SummonRank * 300, record.SummonTry, count), LineupManager.KIND.SUMMON),
            SceneType.WARISLAND_DEFENCE => (int)MathF.Ceiling(BattleCostDiscount(LineupManager.KIND.DEFENCE) * count * Math.Max(100, 200 * DefenceStartRound())),
            SceneType.CONQUEST => ConquestCosts[ConquestRank()],
            _ => 0,
        };
    }

    /// <summary>The first try of a day is free, and each one costs more than the one before.</summary>
    static int GetCost(int value, int tries, int count) => count <= 0 ? 0 : value * (count * tries + count * (count - 1) / 2);

    int Discounted(int cost, LineupManager.KIND kind) => (int)MathF.Ceiling(cost * BattleCostDiscount(kind));
}
