/*
 * Fights one battle against a colossal and reports how far it went. Open readies the guest, the
 * seed and the chosen colossal, registers the callback for the next battle, and loads the scene
 * last, when all of this is in place.
 */
using System.Globalization;

namespace Fablemarch.Lobby;

public sealed class ColossalExhibit : FoughtExhibit
{
    public override string About =>
        "a try against a colossal: unit=9400 (9410, 9420, 9430, 9440) rank=1 (to 6) health=CORE,PART,... lineup=7,2,53,58,42 hero=30 tech=20 gear=4 seed=1";

    public override float Moment => 12;

    public override float? Longest => 400;

    public override void Open(Loop loop, Settings settings)
    {
        BattleGuest.Enter(settings);
        var master = GameMaster.Instance;
        master.Next.Seed = settings.Text("seed", "1");
        string health = settings.Text("health");
        // Without a health setting the list is empty; otherwise each part between commas must be a
        // whole number.
        GameMaster.Instance.Next.Preview = SummonMode.Choose(new((int)settings.Number("unit", 9400), (int)settings.Number("rank", 1),
            health == "" ? [] : [.. health.Split(',').Select(number => int.Parse(number, CultureInfo.InvariantCulture))]));
        BattleWatch.OverNext(settings, result =>
        {
            Result = result;
            var core = result.IsWon ? null : Battle.Units.GetSuperMonster()!.Get<StageUnitStatus>()!;
            // A win counts as 1, anything else as the share of health taken: with 300 of 1200
            // left, 1 - 0.25 gives 0.75. The cast keeps the fraction in the division.
            Reached = core == null ? 1 : 1 - (float)core.GetCurrentHP() / core.GetBaseHP();
            Write(settings, "record", result.Log);
            End(result.ToString());
        });
        master.LoadScene(GameMaster.SceneType.WARISLAND_SUMMON, "", null, CommandManager.Mode.RECODING);
    }
}
