/*
 * Puts a battle's display on view with five heroes, in an arena whose fight is not begun. Open
 * fills the title, then places each hero, ties him to the display by his index and derives his
 * points, buffs and health from it, so that the slots differ.
 */
namespace Fablemarch.Lobby;

public sealed class DisplayExhibit : Exhibit
{
    public override string About => "all that a battle's display can show at once, without a battle";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        int[] lineup = [2, 3, 5, 53, 42];
        var arena = new Arena(loop);
        var display = arena.Field.battleManager;
        var title = display.Object.FindInChildren<BattleTitle>()!;
        title.InitPVETitle(Lang.MSG("stage_data_name_1"));
        title.InitSectionImage(5);
        title.UpdateWaveCount(2);
        title.InitEnviromentEffect(2);
        title.UpdateTimer(272);
        for (int i = 0; i < lineup.Length; i++)
        {
            // The heroes stand at 5, 8, 11, 14 and 17 along the first axis and change between 5
            // and 8 on the other.
            var unit = arena.Place(lineup[i], isBlue: true, 5 + 3 * i, 5 + i % 2 * 3, rank: 12);
            unit.Get<StageAnimationHandler>()!.doStart();
            unit.Get<ShadowScript>()!.SetFloor(isNPC: i == 4, isBlue: true, isInitShadow: true);
            unit.Get<HeroStateManager>()!.InitHpGauge(HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
            unit.Get<StageAIHandler>()!.StartHP();
            display.SetHero(unit, unit.Get<StageUnitStatus>()!.GetHeroData(), i);
            var ear = unit.Get<Game.BattleActor.Hero>()!;
            var status = unit.Get<StageUnitStatus>()!;
            ear.ChangeMaxBattlePoint(5, 5);
            ear.ChangeBattlePoint(i + 1, 5 - i);
            // The first two heroes get one flag, the last two the other, and the middle one
            // neither.
            ear.ChangeBuffList(i < 2, i > 2);
            // Health falls by a quarter from hero to hero: full, 3/4, 1/2, 1/4 and 0 for the
            // fifth, who then plays his death.
            status.SetHP(status.GetBaseHP() * (4 - i) / 4);
            if (i == 4) ear.PlayDie();
        }
        display.TurnChainButton(0);
        arena.Field.DeathDirecting.init(true, new HeroData(lineup[4], 1, 0), new HeroData(1004, 1, 0));
    }
}
