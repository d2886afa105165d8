/*
 * Shows the end of a battle that nobody fought. Open sets the stage and starts Show on the field,
 * which places five heroes, gives them invented statistics, waits for the field, and then fills a
 * ResultUIData and opens the result with it.
 */
namespace Fablemarch.Lobby;

public sealed class ResultExhibit : Exhibit
{
    public override string About => "the end of a battle: --set end=lost, --set end=again, --set stage=3";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        UIDataManager.Instance.Init();
        var arena = new Arena(loop);
        string end = settings.Text("end") ?? "won";
        // With end=again SelectedStageNow is 3 and so above nowPlayingStage, which is 2; otherwise
        // the two are equal.
        var master = GameMaster.Instance;
        (master.SelectedStageID, master.SelectedStageNow, master.nowPlayingStage) = ((int)settings.Number("stage", 1), end == "again" ? 3 : 2, 2);
        arena.Field.Start(Show(arena, end != "lost"));
    }

    static IEnumerator<Wait> Show(Arena arena, bool isWin)
    {
        string[] heroes = ["siegfried", "joan", "quixote", "verdandi", "hare"];
        for (int i = 0; i < heroes.Length; i++)
        {
            var status = arena.Place(StageUnitScript.GET(heroes[i])!.id, isBlue: true, 4 + i % 2 * 2, 3 + i * 2, rank: 30 + i).Get<StageUnitStatus>()!;
            status.GetHeroData().IsOwn = true;
            // Mixes the shares so that the ranking does not follow the lineup: the five heroes get
            // 3, 1, 4, 2 and 5. Damage taken uses 6 - share, so whoever gives the most takes the
            // least.
            int share = (i * 3 + 2) % 5 + 1;
            status.UpdateStat(StageUnitStatus.STAT.COMMON_GIVE_DAMAGE, 9_620 * share);
            status.UpdateStat(StageUnitStatus.STAT.COMMON_GET_DAMAGE, 4_870 * (6 - share));
            status.UpdateStat(StageUnitStatus.STAT.SKILL_USE_COUNT, 3 + share % 4);
            status.UpdateStat(StageUnitStatus.STAT.COMMON_ATTACK_COUNT, 30 + i);
            status.UpdateStat(StageUnitStatus.STAT.COMMON_NOT_ACCURACY_COUNT, 3 * (i % 3));
            status.UpdateStat(StageUnitStatus.STAT.COMMON_DAMAGE_COUNT, 20);
            status.UpdateStat(StageUnitStatus.STAT.COMMON_DAMAGE_EVADE_COUNT, 2 * i);
        }
        yield return Wait.Frame; // The field makes its result on its first frame.
        yield return Wait.Frame;
        var result = new ResultUIData { isWin = isWin };
        result.initStage();
        // A lost battle still brings 36 gold, but no experience and none of the gifts below.
        result.AddExp(isWin ? 1 : 0);
        result.AddGold(isWin ? 180 : 36);
        if (isWin)
        {
            result.AddBall(3);
            result.AddSpray(1);
            result.AddMod(2);
            result.AddItem(2013);
        }
        // The selected stage and the unit behind its BossName must both exist, for neither lookup
        // is checked.
        arena.Field.ResultUIManager.SetBossTemplateName(StageUnitScript.GET(GameMaster.Instance.GetSelectedStageData()!.BossName)!.template);
        arena.Field.ResultUIManager.ResultOn(result, 0);
    }
}
