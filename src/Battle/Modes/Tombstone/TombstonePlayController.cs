using Fablemarch.Game.Net.Http;

namespace Fablemarch.Battle;

/// <summary>Controls a tombstone battle, against a lineup that once won a world stage.</summary>
public sealed class TombstonePlayController : DuelPlayController
{
    /// <summary>Section of each world stage that has the most room for a battle between two lineups.</summary>
    static readonly IReadOnlyList<int> worldSectionNo = [5, 2, 5, 5, 1, 3, 4, 1, 5, 5, 5, 5, 5, 5, 2];

    protected override int FirstSection => GetStartSection();

    public static int GetStartSection() =>
        worldSectionNo[LineupManager.Instance.tombstoneWorldStage is > 0 and var stage && stage <= worldSectionNo.Count
            ? stage - 1
            : 0];

    public override void StartBattleScene()
    {
        BattleContext.Display?.ShowDisplay(false);
        hmanager.playHeroScene();
    }

    protected override void Report(bool isWin) => TombstoneEnd.Request(WhileAlive((TombstoneEnd end) =>
    {
        if (end.IsSucceed()) ShowWhenDue(() => Open(end, isWin));
    }));

    static void Open(TombstoneEnd end, bool isWin)
    {
        var result = new ResultUIData { isWin = isWin };
        result.initTombstone();
        result.AddGold(end.r_gold);
        result.AddChip(end.r_chip);
        result.AddBall(end.r_ball);
        result.AddMod(end.r_mod_id);
        result.AddDecryptionMod(end.detox_mod_id);
        Show(result);
    }
}
