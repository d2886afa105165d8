/*
 * Fills the battle display with fixed values, so that its elements can be seen without a fight.
 * Open sets the title bar, then places each hero of the lineup and gives it a different state by
 * its index. The option "open" then picks one extra view: the settings, the windows, a hero's
 * details or the power-saving mode. Without a known value, the death scene, a camera effect and
 * the resource panel appear instead.
 */
namespace Fablemarch.Tools;

public sealed class BattleHudExhibit : Exhibit
{
    public override string About =>
        "all elements of the battle display at once, without a battle: open=settings, hero, windows or doze, lineup=2,3,5,53,42 buffs=902,5003 (of the hero)";

    public override float Moment => 1;

    public override void Open(Loop loop, Settings settings)
    {
        // IDs are checked here, so an unknown unit throws before any of the battle is built.
        int[] lineup = settings.Units("lineup", "2,3,5,53,42");
        var battle = new TestBattle(loop);
        var display = battle.Field.battleManager!;
        var title = display.Object.FindInChildren<BattleTitle>()!;
        title.InitPVETitle(Lang.MSG("stage_data_name_1"));
        title.InitSectionImage(5);
        title.UpdateWaveCount(2);
        title.InitEnviromentEffect(2);
        title.UpdateTimer(272);
        for (int i = 0; i < lineup.Length; i++)
        {
            // The heroes stand in a zigzag: the first coordinate runs 5, 8, 11, 14, 17 and the
            // second alternates between 5 and 8.
            var unit = battle.Place(lineup[i], isBlue: true, 5 + 3 * i, 5 + i % 2 * 3, rank: 12);
            unit.Get<StageAnimationHandler>()!.doStart();
            unit.Get<ShadowScript>()!.SetFloor(isNPC: i == 4, isBlue: true, isInitShadow: true);
            unit.Get<HeroStateManager>()!.InitHpGauge(HeroStateManager.HP_GAUGE_TYPE.DEFAULT);
            unit.Get<StageAIHandler>()!.StartHP();
            display.SetHero(unit, unit.Get<StageUnitStatus>()!.GetHeroData(), i);
            var ear = unit.Get<Battle.BattleActor.Hero>()!;
            var status = unit.Get<StageUnitStatus>()!;
            ear.ChangeMaxBattlePoint(5, 5);
            ear.ChangeBattlePoint(i + 1, 5 - i);
            // Indices 0 and 1 get the first flag, 3 and 4 the second, and 2 gets neither, which
            // covers three cases in one lineup.
            ear.ChangeBuffList(i < 2, i > 2);
            // Gives full health at index 0, then three quarters, a half, a quarter and none at
            // index 4. The product must come before the division, because (4 - i) / 4 alone is a
            // whole-number division and gives 0 for 1 to 3.
            status.SetHP(status.GetBaseHP() * (4 - i) / 4);
            if (i == 4) ear.PlayDie();
        }
        if (settings.Text("open") != "hero") display.TurnChainButton(0); // There would be no room for both.
        switch (settings.Text("open"))
        {
            case "settings": display.Object.GetBelow<BattleMenu>()!.ClickSetupButton(); break;
            case "windows": OpenWindows(battle.Field); break;
            case "hero":
                // The buffs go to index 1, the same index that openHeroInfo gets below, and are
                // added before the details open.
                foreach (int buff in settings.Numbers("buffs", "902,5003,5007,906,10023,10146"))
                    battle.Field.unitController.Placed.ElementAt(1).Get<StageBuffHandler>()!.addActiveBuff(buff, null,
                        isLoop: false, isAddAllSupermonster: false, isInteractionBuff: false);
                display.openHeroInfo(1);
                break;
            case "doze": Doze(); break;
            default:
                battle.Field.DeathDirecting.init(true, new HeroData(lineup[4], 1, 0), new HeroData(1004, 1, 0));
                battle.Field.Object.Parent!.Part<CameraEffectManager>("CameraManager/MainCamera")
                    .playEffect(Unit.RACE.MYTHOLOGY);
                loop.Assets.Load<SceneObject>("templates/battle/hud/resources")!.Copy(display.Object)
                    .Get<ResourcePanel>()!.AddReSource(4, 3);
                break;
        }
    }

    static void OpenWindows(StageResourceManager field)
    {
        // The interaction manager is set up before the four objects are placed, and the windows
        // are opened only after that.
        field.SetInteractionManager();
        foreach (var place in (ReadOnlySpan<Vector3>)[new(8, 0, 4), new(16, 0, 4), new(8, 0, 11), new(16, 0, 11)])
            field.placementmanager.InitInteraction(new HeroData(MapSettingManager.InteractionObjectId, 1, 0), place, 0);
        field.interactionManager!.SetInteracionEffect();
        var windows = field.battleManager!.Object.GetBelow<InteractionUIManager>(hiddenToo: true)!;
        windows.OpenUI(0);
        for (int i = 0; i < 3; i++)
        {
            // Clicks the first three heroes in turn. Only the second is followed by a click on an
            // object, so the third hero's click is the last input.
            windows.ClickHero(BattleContext.Heroes.heroStatus[i].GetHeroData());
            if (i == 1) windows.ClickInteractionObject(3);
        }
    }

    /// <summary>Shows the power-saving mode with sample results of seven battles.</summary>
    static void Doze()
    {
        var saving = BatterySavingManager.Instance;
        for (int i = 1; i <= 7; i++)
        {
            // Battle 3 is the only defeat and brings no gold or balls. A win brings 190 + 7 * i
            // gold, so 197 in the first battle and 239 in the seventh.
            bool isWin = i != 3;
            saving.AddResultData(new()
            {
                kind = GameMaster.SceneType.STAGE,
                repeatCount = i,
                isWin = isWin,
                gold = isWin ? 190 + 7 * i : 0,
                ball = isWin ? i : 0,
                chip = i == 6 ? 15 : 0,
                item_id = i is 4 or 6 ? 2014 : 0,
            });
        }
        // Switched on only after all seven results have been added.
        saving.SetMode(true);
    }
}
