/*
 * Checks what a player meets after a battle: which advice a defeat gives and in what words, what
 * the rewards show, and how new equipment reaches a hero. Some tests ask DefeatAdvice directly
 * about the heroes in lineup, while others play a short battle through Begin and ShowResult and
 * then click through the panels of result. Change edits the stored account, and the running game
 * learns of it only by DiscardDataAndSignIn. After that the heroes must be fetched again with
 * Choose, which Begin does by itself. A test that leaves out the new sign-in makes the account and
 * the game disagree on purpose, to provoke a refusal.
 */
using System.Text.Json.Nodes;
using static Fablemarch.Game.BuffScript;
using static Fablemarch.Battle.GameMaster;
using static Fablemarch.Lobby.DefeatAdvice;

namespace Fablemarch.Lobby.Tests;

/// <summary>The result of a battle: advice after a defeat, rewards and better equipment.</summary>
public sealed class AfterBattleTests : TwoDeviceBed
{
    /// <summary>
    /// Stays null until ShowResult, or a test itself, takes it from the battle field, so no test
    /// may use it before a battle has begun.
    /// </summary>
    ResultUIManager result = null!;
    /// <summary>
    /// The five heroes of the world lineup, in lineup order. Tests set rank, tech and equipment on
    /// these objects directly, and several expect the first hero to be named when others are
    /// equally weak.
    /// </summary>
    List<HeroData> lineup = [];

    /// <summary>
    /// Runs before each test, and again after a new sign-in, so that lineup holds the heroes of the
    /// account as it is now.
    /// </summary>
    [SetUp]
    public void Choose() =>
    lineup = [.. LineupManager.Instance.GetLineupInfo(LineupManager.KIND.WORLD)!.line_up.Select(id =>
        HeroData.GET(id)!)];

    /// <summary>
    /// The cases stand in pairs on both sides of a limit. In the league at 50, a weakest rank of 20
    /// still calls for upgrades and 21 for equipment; at rank 20 the change comes between 89 and
    /// 90. The summon limit is 50 at step 1, and the defence limit is 30 at round 10. A friendly
    /// battle leads to the book even with a hero of rank 1.
    /// </summary>
    [TestCase(SceneType.LEAGUE, 50, 20, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(SceneType.LEAGUE, 50, 21, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.LEAGUE, 5000, 20, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.LEAGUE, 5000, 1, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(SceneType.LEAGUE, 89, 20, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(SceneType.LEAGUE, 90, 20, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.WARISLAND_SUMMON, 1, 50, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(SceneType.WARISLAND_SUMMON, 1, 51, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.WARISLAND_SUMMON, 2, 50, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.WARISLAND_DEFENCE, 10, 30, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(SceneType.WARISLAND_DEFENCE, 10, 31, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.WARISLAND_DEFENCE, 11, 30, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    [TestCase(SceneType.FRIENDLY, 0, 1, ExpectedResult = nameof(ADVICE_KIND.GO_BOOK_VIEW))]
    [TestCase(SceneType.STAGE, 0, 1, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(SceneType.STAGE, 0, 60, ExpectedResult = nameof(ADVICE_KIND.MOD_ITEM_EQUIP))]
    public string Defeat_advice_depends_on_battle_and_weakest_hero(SceneType kind, int reached, int weakest)
    {
        // What "reached" means depends on the battle: the summon rank, the defence round or the
        // league value. Friendly and stage battles take the last branch too, with 0.
        var record = UserRecord.Instance;
        if (kind == SceneType.WARISLAND_SUMMON) record.SummonRank = reached;
        else if (kind == SceneType.WARISLAND_DEFENCE) record.TotalDefenceRound = reached;
        else record.UpdateLeague(reached);
        GameMaster.Instance.SetSelectedStage(5);
        // Everybody is at 60 except for the rank of one hero, so that this single rank decides the
        // advice and not an average.
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (60, 60);
        lineup[3].Rank = weakest;
        return $"{DefeatAdvice.Of(kind, lineup)}";
    }

    /// <summary>
    /// Level 50 is the last one that a plain upgrade reaches, since a plan goes beyond it only by
    /// overclocking, which has a chance. At 49 an upgrade is still suggested although there is no
    /// gold; at 50 it no longer is.
    /// </summary>
    [TestCase(49, ExpectedResult = nameof(ADVICE_KIND.RANK_TECH_UPGRADE))]
    [TestCase(50, ExpectedResult = nameof(
        ADVICE_KIND.MOD_ITEM_EQUIP), TestName = "Defeat advice suggests no upgrade that can fail")]
    public string Defeat_advice_in_the_last_tale_without_better_equipment(int level)
    {
        Change(account =>
        {
            // Without items and mods in the bag there is nothing better to put on, so the level
            // alone makes the difference between the two cases.
            account["Items"] = new JsonObject();
            account["Mods"] = new JsonObject();
            account["Gold"] = 0;
            // Index 14 is the fifteenth entry of the list, which belongs to the stage selected
            // below.
            account["Stages"]!.AsArray()[14]!["stage_now"] = 7;
        });
        DiscardDataAndSignIn();
        // The sign-in came after the setup, so the heroes are fetched again before their levels
        // are set.
        Choose();
        GameMaster.Instance.SetSelectedStage(15);
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (level, level);
        return $"{DefeatAdvice.Of(SceneType.STAGE, lineup)}";
    }

    [Test]
    public void Defeat_advice_suggests_an_upgrade_if_it_is_affordable_and_no_better_equipment_exists()
    {
        Change(account =>
        {
            account["Items"] = new JsonObject();
            account["Mods"] = new JsonObject();
            // Enough gold for an upgrade from level 4. The second half of the test takes it away
            // and expects the advice to change, with everything else left as it is.
            account["Gold"] = 3996;
        });
        DiscardDataAndSignIn();
        Choose();
        GameMaster.Instance.SetSelectedStage(1);
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (4, 4);
        Assert.That((DefeatAdvice.Of(SceneType.STAGE, lineup), DescribeUpgrades(SceneType.STAGE, lineup)),
            Is.EqualTo((ADVICE_KIND.RANK_TECH_UPGRADE, Lang.MSG("DAZO_ADVICE_TO_WIN_BATTLE_0"))));
        // With neither gold nor chips the advice falls back to equipment, even though the bag is
        // empty.
        UserData.Instance.Gold = UserData.Instance.Chip = 0;
        Assert.That(DefeatAdvice.Of(SceneType.STAGE, lineup), Is.EqualTo(ADVICE_KIND.MOD_ITEM_EQUIP));
    }

    [Test]
    public void Player_who_only_watched_is_first_advised_to_send_heroes_and_then_to_improve_them()
    {
        // Both rounds belong to one test because the second depends on the first: the advice to
        // send heroes comes once, and the next defeat of the same kind brings the button for
        // another try and a different text.
        foreach (bool isFirst in (bool[])[true, false])
        {
            var battle = Begin(stage: 1);
            battle.Field.SetInteractionManager();
            battle.Field.placementmanager.InitInteraction(new HeroData(9370, 1, 0), new(8, 0, 4), 0);
            battle.Field.interactionManager!.SetInteracionEffect();
            // An enemy is left standing, and the heroes are on the field, but the test never sends
            // one of them.
            battle.Place(1004, isBlue: false, 20, 7);
            battle.Fight();
            Seconds(0.2f);
            ShowResult(battle, isWin: false, item: 0);
            var fire = result.Object.Get<ResultUIDazoAdvice>("Campfire")!;
            // Exactly one of the two buttons is visible each time, and the text about sending
            // heroes goes with the first.
            Assert.That(
                (fire.RetryButton.Active, fire.Again.Active,
                    fire.DefeatHelpDesc.Text == Lang.MSG("DAZO_ADVICE_TO_SEND")),
                    Is.EqualTo((isFirst, !isFirst, isFirst)));
        }
    }

    /// <summary>
    /// The two battles differ only in the enemy who is left: 1004 brings the advice about the chain
    /// attack, 2001 another text.
    /// </summary>
    [TestCase(1004, ExpectedResult = true)]
    [TestCase(2001, ExpectedResult = false)]
    public bool Player_is_advised_to_start_the_chain_attack_if_a_boss_is_left_who_did_not_fall_down(int enemy)
    {
        foreach (var hero in lineup) hero.Rank = 30;
        // The chain is stored for the world lineup before the battle begins, because
        // InitChainAttack is then called for that same kind of lineup. Without a stored chain
        // there would be no attack to recommend.
        LineupManager.Instance.SetChainAttack(LineupManager.KIND.WORLD,
            string.Join(',', LineupManager.FirstChain([.. lineup])));
        var battle = Begin(stage: 1);
        battle.Field.chainAttackManager.InitChainAttack(LineupManager.KIND.WORLD, LineupManager.ENEMY.MAX);
        battle.Place(enemy, isBlue: false, 20, 7);
        battle.Fight();
        Seconds(0.2f);
        ShowResult(battle, isWin: false, item: 0);
        return result.Object.Get<ResultUIDazoAdvice>("Campfire")!.DefeatHelpDesc.Text == Lang.MSG("DAZO_ADVICE_TO_END");
    }

    /// <summary>
    /// Chips are zero in both cases, so only gold counts: 2000 is enough to begin with, while 1000
    /// gives a different text.
    /// </summary>
    [TestCase(2000, ExpectedResult = true)]
    [TestCase(1000, ExpectedResult = false)]
    public bool Defeat_advice_is_to_begin_if_the_gold_is_enough_for_one_rank(int gold)
    {
        GameMaster.Instance.SetSelectedStage(5);
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (5, 5);
        (UserData.Instance.Gold, UserData.Instance.Chip) = (gold, 0);
        // The expected numbers are taken from the stage itself, so the test checks which text is
        // chosen and not the values of the stage table.
        var (rank, tech) = StageDataScript.GET(5)!.AdvisedNow(0);
        return DescribeUpgrades(SceneType.STAGE, lineup) == Lang.Format("DAZO_ADVICE_TO_BEGIN", rank, tech);
    }

    /// <summary>
    /// The slot in question opens at tech 30. At 29 without chips one level is missing and chips
    /// are all it needs; with 1000 chips the level can be paid, and at 30 the slot is open already.
    /// Only the first case gives this text.
    /// </summary>
    [TestCase(29, 0, ExpectedResult = true)]
    [TestCase(29, 1000, ExpectedResult = false)]
    [TestCase(30, 0, ExpectedResult = false)]
    public bool Defeat_advice_is_to_take_things_apart_if_only_chips_are_missing_for_a_mod_slot(int tech, int chips)
    {
        GameMaster.Instance.SetSelectedStage(12);
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (37, tech);
        (UserData.Instance.Gold, UserData.Instance.Chip) = (0, chips);
        // Puts two mods into the bag, so there is something to fill a slot with and something to
        // take apart.
        UserData.Instance.IncMod(mod_id: 1, count: 2);
        return DescribeUpgrades(SceneType.STAGE, lineup)
            == Lang.Format("DAZO_ADVICE_TO_TAKE_APART", 30, Lang.MSG("VIEW_mod"));
    }

    [Test]
    public void Defeat_advice_names_a_hero_who_is_left_behind()
    {
        GameMaster.Instance.SetSelectedStage(5);
        // Four heroes are at 9 and one has rank 1. The text names him with his own rank and that
        // of the others, and no gold has to be fetched, in the league as well as on a stage.
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (9, 9);
        lineup[3].Rank = 1;
        foreach (var kind in (SceneType[])[SceneType.LEAGUE, SceneType.STAGE])
            Assert.That((DescribeUpgrades(kind, lineup), GoldToFetch(kind, lineup)),
                Is.EqualTo((Lang.Format("DAZO_ADVICE_LEFT_BEHIND", lineup[3].GetName(), 1, 9), 0)));

        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (63, 63);
        UserData.Instance.Gold = 100_000;
        // The gap still counts at high levels: ranks 31 and 50 are both far enough behind 63.
        foreach (int rank in (int[])[31, 50])
        {
            lineup[3].Rank = rank;
            Assert.That(DescribeUpgrades(SceneType.LEAGUE, lineup),
                Is.EqualTo(Lang.Format("DAZO_ADVICE_LEFT_BEHIND", lineup[3].GetName(), rank, 63)));
        }

        // Now he is far behind but 100 gold doesn't pay for his next rank. The finished lesson has
        // more waiting, so the text has to give both his name and the amount to be fetched.
        lineup[3].Rank = 4;
        UserData.Instance.Gold = 100;
        FinishLesson();
        int waiting = GoldToFetch(SceneType.STAGE, lineup);
        Assert.That(waiting, Is.GreaterThan(100), "he can't pay for the next rank, but gold waits at the school");
        Assert.That(DescribeUpgrades(SceneType.STAGE, lineup), Does.Contain(lineup[3].GetName()).And.Contain($"{waiting:N0}"));
    }

    [Test]
    public void Defeat_advice_names_a_much_stronger_hero_who_stayed_at_home()
    {
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (40, 40);
        // Somebody the player doesn't own yet can't be in the lineup, so buying him gives a hero
        // who is surely at home.
        var atHome = HeroData.HEROES_LIST.First(hero => !hero.IsOwn);
        atHome.Purchase();
        // At rank 39 he is weaker than the lineup at 40. At 55 he is much stronger, but with ten
        // million gold the lineup can be improved instead. Only rank 55 together with 100 gold
        // leads to a replacement, and the first hero is named because all five are equal.
        foreach (var (rank, gold) in new[] { (39, 100), (55, 10_000_000), (55, 100) })
        {
            (atHome.Rank, UserData.Instance.Gold) = (rank, gold);
            Assert.That(DescribeReplacement(SceneType.STAGE, lineup),
                Is.EqualTo(
                    (rank, gold) == (55, 100)
                        ? Lang.Format("DAZO_ADVICE_AT_HOME", lineup[0].GetName(), 40, atHome.GetName(), 55)
                        : null), $"{rank}, {gold}");
        }
        // This part relies on the last round of the loop, which left him at rank 55 with 100 gold.
        // Resting takes him out of the choice for the league, while the stage still suggests him.
        LineupManager.Instance.SetLeagueRest($"{atHome.ID}");
        foreach (var kind in (SceneType[])[SceneType.STAGE, SceneType.LEAGUE])
            Assert.That(DescribeReplacement(kind, lineup) == null, Is.EqualTo(kind == SceneType.LEAGUE),
                "he rests, but only in the league");
    }

    [Test]
    public void Resting_hero_is_to_be_replaced_only_if_somebody_at_home_is_nearly_as_strong()
    {
        // The lineup is at 63 and its first hero rests. Somebody at home with rank 31 is too weak
        // to take his place, while one with rank 60 is close enough.
        foreach (var hero in lineup) hero.Rank = 63;
        var atHome = HeroData.HEROES_LIST.First(hero => !hero.IsOwn);
        atHome.Purchase();
        LineupManager.Instance.SetLeagueRest($"{lineup[0].ID}");
        foreach (int rank in (int[])[31, 60])
        {
            atHome.Rank = rank;
            string? advice = rank == 60 ? Lang.Format("LINEUP_RESTING", lineup[0].GetName()) : null;
            // Two texts are compared at once. The lineup screen has a text in both cases, a
            // different one if the resting hero is still the best choice; the defeat advice says
            // nothing then, so it is null at rank 31.
            Assert.That((RankGap.Describe(LineupManager.KIND.LEAGUE), DescribeReplacement(SceneType.LEAGUE, lineup)),
                Is.EqualTo((advice ?? Lang.Format("LINEUP_RESTING_BEST", lineup[0].GetName()), advice)), $"{rank}");
        }
    }

    [Test]
    public void Defeat_advice_names_where_gold_waits_or_where_it_is_earned()
    {
        GameMaster.Instance.SetSelectedStage(5);
        foreach (var hero in lineup) (hero.Rank, hero.Tech) = (1, 1);
        UserData.Instance.Gold = UserData.Instance.Chip = 0;
        FinishLesson();
        // Adds up the lessons that can be paid out now, which is the amount the advice has to
        // show.
        int waiting = ClickSchoolScript.CLICK_SCHOOL_ID.Values.Where(ClickSchoolView.IsPayable)
            .Sum(lesson => lesson.rewardGold);
        Assert.That(waiting, Is.Positive);
        Assert.That(DescribeUpgrades(SceneType.STAGE, lineup),
            Does.Contain($"{waiting:N0}").And.Contain(Lang.MSG("VIEW_click_school")));
        // What waits is worth the walk only if it is more than the player has. With equal amounts
        // the result is zero.
        UserData.Instance.Gold = waiting;
        Assert.That(GoldToFetch(SceneType.STAGE, lineup), Is.Zero,
            "he has as much gold already, and can begin with it");
        UserData.Instance.Gold = 0;
        // Marks each lesson as rewarded, so nothing waits at the school and the advice has to name
        // places where gold is earned.
        foreach (var lesson in ClickSchoolScript.CLICK_SCHOOL_ID.Values)
            UserRecord.Instance.AddRewardSchoolID(lesson.id);
        Assert.That(DescribeUpgrades(SceneType.STAGE, lineup),
            Does.Contain(Lang.MSG("LEAGUE")).IgnoreCase.And.Contain(Lang.MSG("VIEW_relayStation")));
        // Without balls of either kind the relay station is no longer named, and the defence takes
        // its place beside the league.
        UserData.Instance.Ball = UserData.Instance.BallSuper = 0;
        Assert.That(DescribeUpgrades(SceneType.STAGE, lineup),
            Does.Contain(Lang.MSG("LEAGUE")).IgnoreCase.And.Contain(Lang.MSG("DEFENCE")));
    }

    [Test]
    public void Defeat_advice_changes_from_equipment_to_upgrades_once_all_is_equipped()
    {
        Change(account =>
        {
            account["Items"] = new JsonObject();
            // A single attack mod is the only thing in the bag. Once it is worn nothing is left to
            // equip, which is what changes the button at the end.
            account["Mods"] = new JsonObject { [$"{ModScript.GET_DIVISIONS(DIVISION.ATTACK, sort: false)[0]}"] = 1 };
            account["Gold"] = 3996;
            foreach (var hero in account["Heroes"]!.AsArray()) (hero!["r"], hero["t"]) = (4, 4);
        });
        DiscardDataAndSignIn();
        End(isWin: false, item: 0);
        var fire = result.Object.Get<ResultUIDazoAdvice>("Campfire")!;
        Assert.That((fire.AutoEquipButton.Active, fire.GoHeroButton.Active), Is.EqualTo((true, false)));
        Ui.Click(fire, "OnClickAutoEquip");
        var room = result.Object.Get<ResultUIAutoEquip>("AutoEquip")!;
        Ui.Click(room.EquipHeroSelectButtons.Object.Children[0]);
        // The same button is pressed twice with a different effect: first it puts the mod on, and
        // after the answer has come it leads back to the campfire.
        Ui.Click(room.Go.Object);
        Until(() => room.Go.Object.Active, "the hero has the item");
        Ui.Click(room.Go.Object);
        // The campfire has to judge the lineup anew when the player returns. If it kept its first
        // advice, the button for equipment would still be there.
        Assert.That((fire.AutoEquipButton.Active, fire.GoHeroButton.Active), Is.EqualTo((false, true)));
    }

    [Test]
    public void Double_click_on_details_after_a_defeat_starts_no_battle()
    {
        End(isWin: false, item: 0);
        // The first click opens the details. The three that follow hit the same spot, whatever has
        // come under the pointer by then.
        Ui.Click(result.Object.Part("Campfire").FindBelow("ToUnitButton")!);
        for (int i = 0; i < 3; i++)
        {
            Seconds(0.2f);
            Ui.Pointer.Down(Ui.Pointer.At);
            Ui.Pointer.Up(Ui.Pointer.At);
        }
        // Leaves time for a battle to start loading, so that a wrong click would be seen as a
        // hidden result or an unfinished load.
        SecondsOnline(1);
        Assert.That((result.Object.ActiveInScene, GameMaster.Instance.isLoadingComplete), Is.EqualTo((true, true)));
    }

    [Test]
    public void Player_with_the_best_equipment_is_shown_other_lineups()
    {
        UserRecord.Instance.UpdateLeague(5000);
        int legend = ModScript.GET_LIST().First(mod => mod.Rank == UIDefine.RANK.LEGENDARY).ID;
        foreach (var hero in lineup)
        {
            hero.Item = ItemScript.GET_LIST().First(item => item.Rank == UIDefine.RANK.LEGENDARY);
            // Fills all the slots with the same legendary mod. Together with a legendary item this
            // leaves nothing to improve, so other lineups are the only advice left.
            Array.Fill(hero.ModID, legend);
        }
        Assert.That(DefeatAdvice.Of(SceneType.LEAGUE, lineup), Is.EqualTo(ADVICE_KIND.GO_BOOK_VIEW));
        // A single empty slot of one hero is enough to bring back the advice about equipment.
        lineup[4].ModID[2] = 0;
        Assert.That(DefeatAdvice.Of(SceneType.LEAGUE, lineup), Is.EqualTo(ADVICE_KIND.MOD_ITEM_EQUIP));
    }

    [Test]
    public void New_item_is_offered_to_suitable_heroes_and_stays_a_reward_if_refused()
    {
        // Takes the first item that improves at least one hero of the lineup, so the list of
        // offered heroes can't be empty.
        var weapon = ItemScript.GET_LIST()
            .First(item => lineup.Exists(hero => EquipmentAdvice.WouldImprove(hero, item)));
        Change(account => account["Items"]![$"{weapon.ID}"] = 1);
        DiscardDataAndSignIn();
        End(isWin: true, weapon.ID);
        // There is no new sign-in after this change, so the game still believes that it owns the
        // weapon and offers it.
        Change(account => account["Items"] = new JsonObject()); // As if another device had used the weapon first.
        Ui.Click("Things/Item");
        Seconds(0.3f);
        var room = result.Object.Get<ResultUIRewardDetail>("RewardDetail")!;
        Assert.That(Offered(room),
            Is.EqualTo(
                lineup.Where(hero => EquipmentAdvice.WouldImprove(hero, weapon)).Select(hero => hero.GetName())));
        Ui.Click(room.EquipHeroSelectButtons.Object.Children[0]);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "the refusal");
        Ui.Click("Answers/Ok");
        Seconds(2);
        // After the refusal the player is still in the detail of the item and can try again. The
        // list of rewards stays hidden behind it.
        Assert.That((room.Object.Active, result.RewardsPanel.Object.Active), Is.EqualTo((true, false)));

        // Gives the weapon back to the account, so the same click succeeds now.
        Change(account => account["Items"]![$"{weapon.ID}"] = 1);
        var wearer = lineup.First(hero => EquipmentAdvice.WouldImprove(hero, weapon));
        Ui.Click(room.EquipHeroSelectButtons.Object.Children[0]);
        Until(() => !room.Object.Active, "the hero has the item");
        // The item has moved from the bag to the hero: he wears it, and it is no longer counted.
        Assert.That((wearer.Item!.ID, UserData.Instance.GetItemCount(weapon.ID, out _)),
            Is.EqualTo((weapon.ID, false)));
        // Signing in again reads the hero from the account, which shows that the change was stored
        // and isn't only in the memory of the game.
        DiscardDataAndSignIn();
        Assert.That(HeroData.GET(wearer.ID)!.Item!.ID, Is.EqualTo(weapon.ID));
    }

    [Test]
    public void Next_battle_of_a_series_waits_until_the_player_has_closed_what_he_reads()
    {
        var mode = BattleMode.Get(SceneType.STAGE);
        // The series must have begun before the battle, because only then does the result start
        // the next one by itself.
        GameMaster.Instance.Series.Set(mode, 3);
        GameMaster.Instance.Series.Begin(mode, isStart: true);
        var battle = Begin(stage: 1);
        int begun = 0;
        // Counts the starts in place of running a new battle. The handler is attached before the
        // result appears, so none can be missed.
        battle.Field.battleManager!.Object.GetBelow<BattleMenu>(hiddenToo: true)!.AutoRetryEvent += () => begun++;
        result = battle.Field.ResultUIManager;
        result.ResultOn(new() { kind = SceneType.STAGE, isWin = true, gold = 50 }, 0);
        while (!Ui.Reaches("Things/Gold")) Seconds(0.1f);
        Ui.Click("Things/Gold");
        // Ten seconds is much longer than the usual pause, yet nothing starts and no countdown is
        // shown while the detail is open.
        SecondsOnline(10);
        Assert.That((begun, result.autoRetryText.Text), Is.EqualTo((0, "")));
        Ui.Press(Key.Back);
        // Closing the detail starts the pause afresh. Nothing has begun after 2.5 seconds, and
        // exactly one battle after 3.5, so the pause ends between the two.
        SecondsOnline(2.5f);
        Assert.That(begun, Is.Zero, "he may want to read something else");
        SecondsOnline(1);
        Assert.That(begun, Is.EqualTo(1));
    }

    [Test]
    public void Next_defence_waits_while_the_player_reads_the_advice()
    {
        End(isWin: true, item: 0);
        // Replaces the result of the stage by that of a defence, which is given as a list because
        // it can sum up several rounds.
        result.ResultOn([new() { kind = SceneType.WARISLAND_DEFENCE, isWin = true, gold = 5 }], isWin: true);
        Seconds(3);
        Ui.Click(result.toGuideButton);
        Seconds(0.5f);
        Assert.That(result.HasPanel());
    }

    [Test]
    public void Last_mod_of_a_rank_leaves_the_rewards_of_a_defence_when_it_is_equipped()
    {
        // The mod has to be rare, because the rewards of a defence are shown in one row for each
        // rank and the test watches the row of this rank.
        int mod = ModScript.GET_DIVISIONS(DIVISION.DEFENCE, sort: false)
            .First(static id => ModScript.GET(id)!.Rank == UIDefine.RANK.RARE);
        Change(account =>
        {
            account["Mods"] = new JsonObject { [$"{mod}"] = 1 };
            foreach (var hero in account["Heroes"]!.AsArray()) (hero!["t"], hero["m0"]) = (1, 11);
        });
        DiscardDataAndSignIn();
        End(isWin: true, item: 0);
        result.ResultOn([new() { kind = SceneType.WARISLAND_DEFENCE, isWin = true, gold = 5, mod_id = mod }],
            isWin: true);
        Seconds(3);
        // The rank serves as the index of the row, so the order of the rows has to follow that of
        // the ranks.
        var row = result.RewardsPanel.RewardMods[(int)UIDefine.RANK.RARE];
        Ui.Click(row.Object);
        Seconds(0.3f);
        var room = result.Object.Get<ResultUIRewardDetail>("RewardDetail")!;
        foreach (string answer in (string[])["No", "Yes"])
        {
            // Stands at the head of the loop so that the second round checks what "No" has done:
            // the room is still open and the mod is still in the bag. Only then is "Yes" given.
            Assert.That((room.Object.Active, UserData.Instance.GetModCount(mod, out _)), Is.EqualTo((true, true)));
            Ui.Click(room.EquipHeroSelectButtons.Object.Children[0]);
            Ui.Click($"Answers/{answer}"); // The game asks, because the hero's present mod would be lost.
            Seconds(0.5f);
        }
        Until(() => !room.Object.Active, "the hero has the mod");
        // It was the only mod of its rank, so its row goes, while the player returns to the list
        // of rewards.
        Assert.That((result.RewardsPanel.Object.Active, row.Object.Active), Is.EqualTo((true, false)));
    }

    [Test]
    public void Item_that_improves_nobody_leads_to_a_hero_who_can_wear_it()
    {
        var wearer = lineup[4];
        var normal = ItemScript.GET_LIST().Where(static item => item.Rank == UIDefine.RANK.NONE);
        End(isWin: true,
            normal.First(item => lineup.FindAll(hero => item.Suits(hero.ID)) is [var only] && only == wearer).ID);
        Ui.Click("Things/Item");
        Seconds(0.3f);
        var room = result.Object.Get<ResultUIRewardDetail>("RewardDetail")!;
        Assert.That(Offered(room), Is.EqualTo(new[] { wearer.GetName() }));
        // There is nothing to gain by wearing it, so the button leads to the hero's page instead.
        Ui.Click(room.Go.Object);
        Until(() => UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.hero, "the hero screen",
            step: 0.1f);
        Seconds(1);
        Assert.That(Loop.Scenes.Get<HeroBookView>()!.LastUpdateHeroData!.GetName(), Is.EqualTo(wearer.GetName()));
    }

    /// <summary>Each ability of the item has a different value, so that none can stand in place of another.</summary>
    [Test]
    public void Gains_by_an_item_are_shown_in_green_and_losses_in_red()
    {
        var hero = lineup[0];
        var plain = new ItemScript(Cells.Blank);
        var good = new ItemScript(Cells.Blank)
        {
            Hp = 700, Atk = 60, Def = 50, AtkSpeed = 4, MoveSpeed = 3, Critical = 9, CriticalDamage = 0.25f,
            RandomDamage = 11, RegenHp = 12, BreakRegenHp = 13,
        };
        hero.Item = plain;
        // The order is that of the lines on the screen and matches the fields above.
        // CriticalDamage is a fraction, so 0.25 is shown as 25%, whereas Critical is a percentage
        // already and 9 becomes 9.00%.
        string[] amounts = ["700", "60", "50", "4", "3", "9.00%", "25%", "11%", "12.00%", "13.00%"];
        Assert.That(Differences(good), Is.EqualTo(amounts.Select(amount => $"greenL +{amount}")));
        // The same two items change places, so each amount has to come back with the opposite sign
        // and colour.
        hero.Item = good;
        Assert.That(Differences(plain), Is.EqualTo(amounts.Select(amount => $"redL -{amount}")));

        // The colour and the last word of each line, which is the difference.
        IEnumerable<string> Differences(ItemScript item) =>
            EquipmentChange.Abilities(hero, item).Split('\n')
                .Select(line => $"{line.Split('=', '>')[1]} {line.Split(' ')[^1].Split('<')[0].Trim('(', ')')}");
    }

    [Test]
    public void Gold_of_repeated_battles_is_shown_as_a_sum()
    {
        End(isWin: true, item: 0);
        var room = result.Object.Get<ResultUIRewardDetail>("RewardDetail")!;
        // Two battles brought 21,650 and 1,330, and the sum of 22,980 is shown with a separator.
        room.ShowDetail(ResultUIManager.Reward.Gold, [new() { gold = 21_650 }, new() { gold = 1_330 }]);
        Assert.That(room.EquipDetailDesc.DisplayedText, Is.EqualTo("22,980"));
    }

    [Test]
    public void Automatic_equipment_fits_the_role_of_the_hero_and_reports_a_refusal()
    {
        int hit = ModScript.GET_DIVISIONS(DIVISION.HIT, sort: false)[0],
            strike = ModScript.GET_DIVISIONS(DIVISION.ATTACK, sort: false)[0],
            shield = ModScript.GET_DIVISIONS(DIVISION.DEFENCE, sort: false)[0];
        // The list is deliberately not in the order of preference: the first one offered is a
        // super mod, which the striker must not get here.
        int[] own = [ModScript.GET_SUPERS(sort: false)[0], shield, hit, strike];
        Change(account =>
        {
            foreach (int id in own) account["Mods"]![$"{id}"] = 1;
            // Tech 19 opens two slots, so of the four mods two have to be left out.
            foreach (var hero in account["Heroes"]!.AsArray()) hero!["t"] = 19;
        });
        DiscardDataAndSignIn();
        Choose();
        var striker = lineup.First(hero => hero.UNIT_SCRIPT.feature == Unit.FEATURE.ATTACK);
        // The striker gets the shield in place 0 and the strike in place 1; the hit mod and the
        // super mod stay in the bag.
        Assert.That(EquipmentAdvice.Mods(striker).Select(one => (one.Place, one.Mod.ID)),
            Is.EqualTo(((int, int)[])[(0, shield), (1, strike)]));

        End(isWin: false, item: 0);
        Ui.Click(result.Object.Get<ResultUIDazoAdvice>("Campfire")!, "OnClickAutoEquip");
        var room = result.Object.Get<ResultUIAutoEquip>("AutoEquip")!;
        Ui.Click(room.EquipHeroSelectButtons.Object.Children[Offered(room).IndexOf(striker.GetName())]);
        // Takes the strike out of the account after the game has planned it. The shield is then
        // accepted and the strike refused, within a single order.
        Change(account => account["Mods"]!.AsObject().Remove($"{strike}"));
        Ui.Click(room.Go.Object);
        Until(() => Loop.Scenes.Get<PopupMessage>() != null, "a popup about the refusal");
        Until(() => room.Go.Object.Active, "the result");
        // The accepted half remains, the second slot stays empty, and the second line of the
        // report names the missing mod as not worn.
        Assert.That((striker.ModID[0], striker.ModID[1], room.EquipDetailDesc.Text.Split('\n')[1]),
            Is.EqualTo((shield, 0,
                $"{UIColor.OnDark(ModScript.GET(strike)!.GetNameWithColor())} {UIColor.OnDark($"<color=redL>{Lang.MSG("NOT_WORN")}</color>")}")));

        int papersOfMyth = 70;
        UserData.Instance.IncMod(papersOfMyth, 1);
        // Mod 70 has a place only with heroes of one race. The check for an empty list is needed
        // because a statement about all of no heroes would be true.
        Assert.That(
            from hero in lineup where EquipmentAdvice.PlaceFor(hero, ModScript.GET(papersOfMyth)!) >= 0
                select hero.UNIT_SCRIPT.race, Is.Not.Empty.And.All.EqualTo(Unit.RACE.MYTHOLOGY));
    }

    /// <summary>
    /// The hero's only slot is empty or holds a mod that suits him, but is of a lower rank than the other one.
    /// </summary>
    [Test]
    public void Automatic_equipment_wastes_no_mod_and_says_if_one_is_lost([Values] bool isWorn)
    {
        // The strike suits the striker but has the lowest rank, while the hit mod is rare. The
        // higher rank wins, so in both runs only the hit mod is proposed.
        int strike = ModScript.GET_DIVISIONS(DIVISION.ATTACK, sort: false)
            .First(static id => ModScript.GET(id)!.Rank == UIDefine.RANK.NONE),
            hit = ModScript.GET_DIVISIONS(DIVISION.HIT, sort: false)
                .First(static id => ModScript.GET(id)!.Rank == UIDefine.RANK.RARE);
        Change(account =>
        {
            account["Items"] = new JsonObject();
            // If the strike is worn it must not be in the bag as well, or it would be a second
            // copy.
            account["Mods"] = new JsonObject { [$"{strike}"] = isWorn ? 0 : 1, [$"{hit}"] = 1 };
        });
        DiscardDataAndSignIn();
        Choose();
        var striker = lineup.First(static hero => hero.UNIT_SCRIPT.feature == Unit.FEATURE.ATTACK);
        if (isWorn) striker.ModID[0] = strike;
        Assert.That(EquipmentAdvice.Mods(striker).Select(static one => one.Mod.ID), Is.EqualTo([hit]));

        End(isWin: false, item: 0);
        Ui.Click(result.Object.Get<ResultUIDazoAdvice>("Campfire")!, "OnClickAutoEquip");
        var room = result.Object.Get<ResultUIAutoEquip>("AutoEquip")!;
        Ui.Click(room.EquipHeroSelectButtons.Object.Children[Offered(room).IndexOf(striker.GetName())]);
        // Putting the hit mod on destroys a worn strike, and the text has to warn of that. An
        // unworn one simply stays in the bag.
        Assert.That(room.EquipDazoDesc.Text,
            Is.EqualTo(Lang.MSG(isWorn ? "DAZO_ADVICE_EQUIP_LOSES" : "DAZO_ADVICE_EQUIP_STAYS")));
        // One line is expected for the gain, and a second with a minus only if the strike is worn
        // and lost.
        string[] effects = [.. new[] { (Sign: '+', Mod: hit), (Sign: '-', Mod: strike) }.Take(isWorn ? 2 : 1)
            .Select(one => $"{one.Sign} {Lang.JoinLines(ModScript.GET(one.Mod)!.GetBuffStrings())}")];
        // Each line is compared with the effect at its own index, so a missing line gives a
        // shorter list and an extra one fails for want of an effect.
        Assert.That(room.Effects.Text.Split('\n').Select((line, i) => line.Contains(UIColor.OnDark(effects[i]))),
            Is.EqualTo(effects.Select(_ => true)));
    }

    [Test]
    public void Detail_of_a_reward_shows_nothing_of_others()
    {
        End(isWin: true, item: 0);
        var room = result.Object.Get<ResultUIRewardDetail>("RewardDetail")!;
        TopRanking[] best = [new() { nickname = "Mio", s = 50 }];
        // Every kind of reward is filled in, so that anything left over from another one would be
        // visible.
        ResultUIData won = new()
        {
            kind = SceneType.STAGE, isWin = true, gold = 5, chip = 6, ball = 7, ball_super = 8, point = 9,
            box_point = 10, spray_id = 1,
            item_id = ItemScript.GET_LIST()[0].ID, mod_id = ModScript.GET_LIST()[0].ID, top_point_ranking_list = best,
            top_league_ranking_list = best,
        };
        // Depends on the order of the enum: the values up to Rank are the ones with a detail to
        // show.
        ResultUIManager.Reward[] rewards = [.. Enum.GetValues<ResultUIManager.Reward>()
            .TakeWhile(reward => reward <= ResultUIManager.Reward.Rank)];
        // Shows all rewards once in order and keeps what is seen. The second pass below goes
        // backwards, so a reward now follows a different neighbour. If the room forgot to hide
        // something of the one before, the two states would differ, and the line would name the
        // reward.
        var first = rewards.ToDictionary(reward => reward, Show);
        Assert.That(
            rewards.Reverse()
                .SelectMany(reward =>
                    StateComparison.Differences(first[reward], Show(reward)).Select(line => $"{reward}: {line}")),
                    Is.Empty);

        Dictionary<string, Dictionary<string, string>> Show(ResultUIManager.Reward reward)
        {
            room.ShowDetail(reward, [won]);
            return StateReader.Read(room.Object);
        }
    }

    [Test]
    public void First_page_after_a_lost_match_shows_gold_yarn_and_points()
    {
        End(isWin: false, item: 0);
        // isWin isn't given and is therefore false, which makes this a lost match. The player
        // still gets gold and a ball, but loses 8 points.
        result.ResultOn(new() { kind = SceneType.LEAGUE, gold = 150, ball = 1, win_point = -8, league_ranking = 60 },
            0);
        Seconds(3);
        var labels = new List<Label>();
        result.Object.Part("Campfire/Gains").CollectBelow(labels);
        // Just three labels may appear, in this order. The space after the "x" is one that doesn't
        // break, so an ordinary space wouldn't match.
        Assert.That(labels.Select(label => label.DisplayedText),
            Is.EqualTo(new[] { "150", "x\u00A01", Lang.Format("BATTLE_RESULT_POINT_RANK", -8, 60) }));
        Assert.That(result.Object.Part<Label>("Campfire/Levels/0/Text").Text,
            Is.EqualTo($"Rank {lineup[0].Rank}\nCraft {lineup[0].Tech}"));
    }

    [Test]
    public void Defeat_advice_leads_to_the_weakest_hero()
    {
        End(isWin: false, item: 0, stage: 5);
        // Goes to the details, to the guide and back to the details. The defeat must survive this
        // and not give way to the list of rewards.
        foreach (string way in (string[])["ToUnitButton", "Guide", "ToUnitButton"])
        {
            Seconds(1); // The buttons come in.
            Ui.Click(way);
        }
        Assert.That((result.DefeatPanel.ActiveInScene, result.RewardsPanel.Object.ActiveInScene),
            Is.EqualTo((true, false)), "the defeat stays visible");
        // Raises the first hero above the fourth, so that he is no longer among the weakest and
        // the page can't be right just by showing the first one.
        lineup[0].Rank = lineup[3].Rank + 1;
        // With no reward waiting at the school, the guide leads to the heroes and not there.
        foreach (var lesson in ClickSchoolScript.CLICK_SCHOOL_ID.Values)
            UserRecord.Instance.AddRewardSchoolID(lesson.id);
        Ui.Click("Guide");
        Seconds(1);
        Ui.Click("GoHeroButton");
        Until(() =>
        {
            Loop.Advance(0); // As in a window while the game loads.
            return UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.hero
                && GameMaster.Instance.isLoadingComplete;
        }, "the heroes", step: 0.1f);
        var shown =
            UIViewManager.Instance.GetUIView(
                View.hero)!.Object.Get<HeroBookView>()!.HeroList.SelectedHeroFace!.heroData;
        // The second hero is the first of those who are equally weak.
        Assert.That(shown, Is.EqualTo(lineup[1]), "the weakest hero is shown");
        Seconds(1);
        var panel = Loop.Scenes.Get<HeroUpgradePanel>()!;
        // The right page isn't enough: the upgrade panel has to be open and fully visible as well.
        Assert.That((panel.Object.ActiveInScene, panel.Object.Get<Group>()?.Alpha), Is.EqualTo((true, 1)),
            "the player can upgrade the hero");
    }

    [Test]
    public void Defeat_advice_leads_to_the_school_if_gold_is_waiting_there()
    {
        // With no gold in hand, whatever waits at the school is more than the player has, so the
        // campfire offers the way there.
        UserData.Instance.Gold = 0;
        FinishLesson();
        End(isWin: false, item: 0, stage: 5);
        Ui.Click("SchoolButton");
        // This wait is the whole check: it has to see the school open and the loading finished.
        Until(() =>
            UIViewManager.IsOpen && UIViewManager.Instance.NowView() == View.click_school
            && GameMaster.Instance.isLoadingComplete, "the school", step: 0.1f);
    }

    /// <summary>Fulfils a lesson of the school: to own five kinds of normal mod.</summary>
    static void FinishLesson() =>
        UserData.Instance.IncResouce(RewardPlace.World, new AddResourceData().AddMod([1, 11, 21, 31, 41]), "", true);

    /// <summary>
    /// Reads the names from the buttons in their order on the screen. Callers use the position of a
    /// name as the index of the button to click, so the order must stay that of the children.
    /// </summary>
    static List<string> Offered(RewardEquipPanel room)
    {
        var heroes = new List<Button>();
        room.EquipHeroSelectButtons.Object.CollectBelow(heroes);
        return [.. heroes.Select(hero => hero.Object.Get<Label>("NameBack/Name")!.Text)];
    }

    /// <summary>Shows the result of a battle of the five heroes.</summary>
    void End(bool isWin, int item, int stage = 1) => ShowResult(Begin(stage), isWin, item);

    TestBattle Begin(int stage)
    {
        // Fetches the heroes again, so a test may sign in anew and call this without doing it
        // itself.
        Choose();
        var battle = new TestBattle(Loop);
        // Places the heroes in a column at 3, 5, 7, 9 and 11, and gives each figure the data of
        // its hero, so the battle works with the same objects that the tests change.
        for (int i = 0; i < lineup.Count; i++)
            battle.Place(lineup[i].ID, isBlue: true, 4, 3 + i * 2).Get<StageUnitStatus>()!.SetHeroData(lineup[i]);
        Seconds(0.2f);
        // Overrides a stage chosen earlier by the test, so another stage has to be passed as the
        // argument.
        GameMaster.Instance.SetSelectedStage(stage);
        return battle;
    }

    void ShowResult(TestBattle battle, bool isWin, int item)
    {
        result = battle.Field.ResultUIManager;
        result.ResultOn(new() { kind = SceneType.STAGE, isWin = isWin, item_id = item }, 0);
        // Gives the panels time to come in, since callers click on them right afterwards.
        Seconds(3);
    }
}
