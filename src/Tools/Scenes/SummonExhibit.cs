/*
 * Runs one battle of the summon mode by itself and records how far the player's team got. Open
 * signs in an offline player, fills SelectedBattle from the settings and registers the observer,
 * all before the scene is loaded. The callback stores the result, writes the log and ends the
 * scene.
 */
namespace Fablemarch.Tools;

public sealed class SummonExhibit : AutoBattleExhibit
{
    public override string About =>
        "a battle of the summon mode: unit=9400 (9410, 9420, 9430, 9440) rank=1 (to 6) health=CORE,PART,... lineup=7,2,53,58,42 hero=30 tech=20 gear=4 seed=1 tap=Camera (presses buttons)";

    public override float Moment => 12;

    public override float? Longest => 400;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptedTaps.Follow(loop, settings, pause: 0.4f);
        OfflinePlayer.Enter(settings);
        var master = GameMaster.Instance;
        master.SelectedBattle.Seed = settings.Text("seed", "1");
        int unit = settings.Unit("unit", 9400), rank = settings.Number("rank", 1, 1, 6);
        int[] health = settings.Numbers("health");
        master.SelectedBattle.Preview = SummonMode.Choose(new(unit, rank, health));
        BattleObserver.ObserveNext(settings, result =>
        {
            Result = result;
            var core = result.IsWon ? null : BattleContext.Units.GetSuperMonster()!.Get<StageUnitStatus>()!;
            // A win counts as 1, otherwise the lost share of the core's health: 250 left of 1000
            // gives 0.75. The cast prevents a division of whole numbers.
            Reached = core == null ? 1 : 1 - (float)core.GetCurrentHP() / core.GetBaseHP();
            Write(settings, "record", result.Log);
            End(result.ToString());
        });
        master.LoadScene(GameMaster.SceneType.WARISLAND_SUMMON, View.main, null, CommandManager.Mode.RECODING);
    }
}
