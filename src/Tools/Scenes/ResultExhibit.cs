/*
 * Shows the result page of a battle that is barely fought or not at all. Open creates a test
 * battle of the chosen kind, sets stage, page and series in GameMaster, and starts Show on the
 * field. Show places the heroes with invented statistics, waits for the field to create its result
 * screen, fills a ResultUIData to suit mode and outcome, and opens the page and, if asked, one of
 * its parts. GameMaster and UserData are shared state that the page and Show read, so Open sets
 * them first.
 */
namespace Fablemarch.Tools;

public sealed class ResultExhibit : Exhibit
{
    const string UsualLineup = "2,3,5,42,53"; // Unit IDs of the heroes.

    public override string About =>
        "the result of a battle: end=lost, again or told (the whole stage), stage=3, of=league, friendly, bridge, colossal, stones or march, open=dress, cards or a reward: Gold, Item, Mod, lineup=2,3,5,42,53 item=2013 (weapon of the heroes), bond=10 (the player's sync), run=5 (number of battles in a series), led=no (the player sent nobody to the object on the field), tap=410x160,Go";

    public override float Moment => 3;

    public override void Open(Loop loop, Settings settings)
    {
        ScriptedTaps.Follow(loop, settings);
        UIDataManager.Instance.Init();
        UserData.Instance.Exp = (int)settings.Number("bond", 0);
        var battle = new TestBattle(loop, kind: KindOf(settings.Text("of")));
        // Only after a defeat the game advises equipment.
        string end = settings.Text("open") == "dress" ? "lost" : settings.Text("end");
        var master = GameMaster.Instance;
        // A told stage stands at its last page, SubStageCount; any other result stands at page 2.
        int stage = settings.Number("stage", 1, 1, StageDataScript.GET_LIST().Length),
            page = end == "told" ? StageDataScript.GET(stage)!.SubStageCount : 2;
        master.SelectedBattle.StageID = stage;
        // For end=again the current page is 3 while Progress stays at 2; otherwise both are equal.
        master.SelectedBattle.StageNow = end == "again" ? 3 : page;
        master.SelectedBattle.Progress = page;
        // A run of 1 or less is no series. For run=5, Set receives 4 before Begin and 0 after it.
        if (settings.Number("run", 0) is > 1 and var run)
        {
            var mode = BattleMode.Get(GameMaster.SceneType.STAGE);
            master.Series.Set(mode, (int)run - 1);
            master.Series.Begin(mode, isStart: true);
            master.Series.Set(mode, 0);
        }
        // Every end but lost counts as a win and moves the player on to the next page, such as
        // from 2 to 3.
        if (end != "lost") UserData.Instance.SetStageNow(stage, page + 1);
        if (settings.Text("led") == "no") PlaceObject(battle);
        battle.Field.Start(
            Show(battle, settings.Units("lineup", UsualLineup), end != "lost",
                settings.Text("of"), settings.Text("open") ?? "", (int)settings.Number("item", 0)));
    }

    /// <summary>Starts a fight with an object to which the player could send heroes.</summary>
    static void PlaceObject(TestBattle battle)
    {
        const int MonsterId = 1004; // Unit ID of the defeated monster.
        // The interaction manager is set up first, since the effect below is called on it.
        battle.Field.SetInteractionManager();
        battle.Field.placementmanager.InitInteraction(new HeroData(MapSettingManager.InteractionObjectId, 1, 0),
            new(8, 0, 4), 0);
        battle.Field.interactionManager!.SetInteracionEffect();
        battle.Place(MonsterId, isBlue: false, 20, 7);
        battle.Fight();
    }

    /// <summary>
    /// Uses the same words as Begin and Show, so a new mode has to be added in all three. Unknown
    /// or empty texts mean a normal stage.
    /// </summary>
    static GameMaster.SceneType KindOf(string mode) => mode switch
    {
        "league" => GameMaster.SceneType.LEAGUE,
        "friendly" => GameMaster.SceneType.FRIENDLY,
        "bridge" => GameMaster.SceneType.WARISLAND_DEFENCE,
        "colossal" => GameMaster.SceneType.WARISLAND_SUMMON,
        "stones" => GameMaster.SceneType.TOMBSTONE,
        "march" => GameMaster.SceneType.CONQUEST,
        _ => GameMaster.SceneType.STAGE,
    };

    /// <summary>Fills in the kind of battle and its title.</summary>
    static void Begin(ResultUIData result, string mode)
    {
        // Bridge has no case and gets the stage set-up, which doesn't matter because Show builds
        // separate results for it.
        switch (mode)
        {
            case "league": result.initLeague(); break;
            case "friendly": result.initFriendly(); break;
            case "march": result.initConquest(); break;
            case "colossal":
                // The summon battle is chosen before initSummon fills the result for it.
                SummonMode.Choose(new(9410, 1, []));
                result.initSummon(2000);
                break;
            case "stones":
                GameMaster.Instance.IsTombstone = true;
                result.initTombstone();
                break;
            default: result.initStage(); break;
        }
    }

    /// <summary>
    /// Runs as a coroutine on the field, because the result screen exists only after some frames.
    /// An empty open text ends it as soon as the page is shown.
    /// </summary>
    static IEnumerator<Wait> Show(TestBattle battle, int[] lineup, bool isWin, string of, string open, int item)
    {
        for (int i = 0; i < lineup.Length; i++)
        {
            // Heroes stand in a zigzag: x alternates between 4 and 6, z goes 3, 5, 7 and so on,
            // and ranks rise from 30.
            var unit = battle.Place(lineup[i], isBlue: true, 4 + i % 2 * 2, 3 + i * 2, rank: 30 + i);
            var status = unit.Get<StageUnitStatus>()!;
            var hero = status.GetHeroData();
            hero.IsOwn = true;
            unit.Get<Figure>()!.Enabled = false; // The result page shows the heroes.
            hero.Tech = 40;
            // An ID without an item, such as the default 0, leaves the hero his own weapon.
            hero.Item = ItemScript.GET(item) ?? hero.Item;
            // Gives five heroes the shares 3, 1, 4, 2 and 5, so no two bars are alike. Damage
            // taken uses 6 - share, so whoever deals the most takes the least: share 5 deals
            // 160,000 and takes 4,870.
            int share = (i * 3 + 2) % 5 + 1;
            status.UpdateStat(UnitStat.COMMON_GIVE_DAMAGE, 32_000 * share);
            status.UpdateStat(UnitStat.COMMON_GET_DAMAGE, 4_870 * (6 - share));
            status.UpdateStat(UnitStat.SKILL_USE_COUNT, 3 + share % 4);
            status.UpdateStat(UnitStat.COMMON_ATTACK_COUNT, 30 + i);
            status.UpdateStat(UnitStat.COMMON_NOT_ACCURACY_COUNT, 3 * (i % 3));
            status.UpdateStat(UnitStat.COMMON_DAMAGE_COUNT, 20);
            status.UpdateStat(UnitStat.COMMON_DAMAGE_EVADE_COUNT, 2 * i);
        }
        yield return Wait.Frame; // The field creates its result screen in its first frame.
        yield return Wait.Frame;
        var result = new ResultUIData { isWin = isWin };
        Begin(result, of);
        // Friendly matches give neither experience nor gold, and lost tombstone matches don't
        // either.
        if (of != "friendly" && (isWin || of != "stones"))
        {
            result.AddExp(isWin ? 1 : 0);
            result.AddGold(isWin ? 180 : 36);
        }
        if (of == "league" && !isWin) result.AddBall(1);
        if (of == "stones" && isWin)
        {
            result.AddChip(40);
            result.AddDecryptionMod(ModScript.GET_LIST().First(mod => mod.Rank == UIDefine.RANK.LEGENDARY).ID);
        }
        if (of == "league")
        {
            result.point = 122_301;
            result.point_ranking = 55;
            // Agrees with the totals below: a win goes from 295 to 305, a defeat from 303 to 295.
            result.win_point = isWin ? 10 : -8;
            result.league_ranking = 60;
        }
        if (of == "league" && !isWin) result.AddLeagueWinPoint(303, 295);
        if (of == "league" && isWin) result.AddLeagueWinPoint(295, 305);
        if (of == "league" && isWin)
        {
            result.AddBall(2);
            result.AddMod(2);
        }
        // The points fall by 13,050 for each place, from 214,900 to 162,700 for the fifth, so the
        // list is already in order.
        if (of == "league")
            result.top_point_ranking_list = [.. ((string[])["LunaTorcida", "雨やどり", "OwlAtNoon", "TomThimble",
                "TinWhistle"])
                .Select((name, place) => new TopRanking { nickname = name, s = 214_900 - place * 13_050 })];
        // Only an empty mode, the normal stage, gets these rewards.
        if (isWin && of == "")
        {
            result.AddBall(3);
            result.AddSpray(1);
            result.AddMod(2);
            result.AddItem(2013);
            // The super balls come only on the last page of the stage, which end=told selects.
            if (GameMaster.Instance.GetSelectedStageData()!.SubStageCount == GameMaster.Instance.SelectedStageNow)
                result.ball_super = 2;
        }
        battle.Field.ResultUIManager.SetBossTemplateName(
            StageUnitScript.GET(GameMaster.Instance.GetSelectedStageData()!.BossName)!.template);
        var page = battle.Field.ResultUIManager;
        // The advice can only equip what the player owns, so mods and items are added before the
        // page opens.
        if (open == "dress") Fill(UserData.Instance);
        var rare = ModScript.GET_LIST().Where(mod => mod.Rank == UIDefine.RANK.RARE).Take(3);
        // The bridge page takes a list, here one won result for each of up to three rare mods, and
        // ignores the result filled above.
        if (of == "bridge")
            page.ResultOn([.. rare.Select(mod => new ResultUIData { isWin = true, mod_id = mod.ID, gold = 3700,
                battle_time = 68 })], isWin: true);
        else page.ResultOn(result, 0);
        if (open == "") yield break;
        // Gives the page time to appear before one of its buttons is pressed.
        yield return Wait.Seconds(2);
        // A text other than cards and dress must name a member of Reward exactly, such as Gold, or
        // Enum.Parse throws.
        if (open == "cards") page.GoUnitPanel();
        else if (open == "dress") page.Object.Part<ResultUIDazoAdvice>("Campfire").OnClickAutoEquip();
        else page.OnClickReward(Enum.Parse<ResultUIManager.Reward>(open));
    }
    /// <summary>
    /// Gives one each of four items and of the mods 1 to 39.
    /// </summary>
    static void Fill(UserData user)
    {
        foreach (int item in (int[])[2013, 1013, 1016, 1004]) user.IncItem(item, 1);
        for (int mod = 1; mod < 40; mod++) user.IncMod(mod, 1);
    }
}
