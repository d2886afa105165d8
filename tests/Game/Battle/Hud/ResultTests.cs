/*
 * Tests the result screen after a battle and the data behind it: rewards, badges, league grades,
 * repeated battles and the way onward. Most tests fill a ResultUIData, pass it to ResultOn, let
 * time run with Seconds and read labels and active flags; a few call the data classes directly.
 * Heroes, the repeat series and the player's data live on the field or in singletons such as
 * GameMaster and UserData, so a test sets them before it opens the result. Fighter, Run, Show and
 * Text are the shared steps for this.
 */
namespace Fablemarch.Game.Tests;

public sealed class ResultTests : BattleBed
{
    static GameMaster Master => GameMaster.Instance;

    ResultUIManager Screen => Field.ResultUIManager;

    /// <summary>
    /// 80 points are grade D and 95 are grade C, so the first case rises. From 95 to 120 the grade
    /// stays C, and from 95 to 85 it falls to D, which is a change but no promotion.
    /// </summary>
    [TestCase(80, 95, "D", "C", true)]
    [TestCase(95, 120, "C", "C", false)]
    [TestCase(95, 85, "C", "D", false)]
    public void Only_a_higher_league_grade_is_a_promotion(int before, int after, string grade, string newGrade,
        bool rises)
    {
        var result = new ResultUIData();
        result.AddLeagueWinPoint(before, after);
        Assert.That((result.league_before_grade, result.league_grade, result.isLeagueGradeUp()),
            Is.EqualTo((grade, newGrade, rises)));
    }

    [Test]
    public void Battle_result_contains_the_battle_and_its_rewards()
    {
        // Two repeats with none left make a finished series of three battles, since the first one
        // counts too.
        Run(2, left: 0);
        var result = new ResultUIData { isWin = true };
        result.initTombstone();
        // A negative amount leaves the gold at 0 instead of lowering it.
        result.AddGold(-5);
        result.AddPoint(1_234_567, 1000);
        // Seven names go in, but the list keeps five.
        result.AddLeagueTopRankingList(["a", "b", "c", "d", "e", "f", "g"], [7, 6, 5, 4, 3, 2, 1]);
        Assert.That((result.repeatCount, result.isFinish, result.gold, result.top_league_ranking_list!.Length),
            Is.EqualTo((3, true, 0, 5)));
        result.kind = GameMaster.SceneType.LEAGUE; // Tombstone battles have no ranking.
        // Rank 999 is still written out, while rank 1000 from AddPoint becomes "999+". The points
        // are cut to whole thousands: 1,234,567 gives "1,234K".
        Assert.That((result.getRankingText(999), result.GetPointString()),
            Is.EqualTo(("999", Lang.Format("BATTLE_RESULT_POINT_RANK", "1,234K", "999+"))));
        Assert.That(result.title, Does.StartWith(Lang.Format("REPEAT_BATTLE_COUNT", 3)));
    }

    [Test]
    public void Result_shows_rewards_one_by_one_and_a_badge_for_each_best_hero()
    {
        // The first two heroes tie at 500 dealt, the second took the most damage, and the equal
        // skill counts leave the third row without a winner.
        foreach (var hero in new[] { Fighter(3, 500, 10), Fighter(53, 500, 20), Fighter(2, 400, 5) })
            hero.UpdateStat(UnitStat.SKILL_USE_COUNT, 2);
        UserData.Instance.Exp = UserData.SYNC_EXP[0];
        Show(ball: 5);
        Assert.That((Shown("Sync"), Shown("Ball")), Is.EqualTo((false, false)));
        // The rewards appear in turn: at 0.4 seconds only the sync is visible, and 0.2 seconds
        // later the ball has followed.
        Seconds(0.4f);
        Assert.That((Shown("Sync"), Shown("Ball"), Shown("Gold")), Is.EqualTo((true, false, false)));
        Seconds(0.2f);
        // The expected text has a no-break space between the x and the number, so a plain space
        // would fail here.
        Assert.That((Shown("Ball"), Text("Rewards/Things/Ball/Text")), Is.EqualTo((true, "x\u00A05")));

        Assert.That((Text("Units/0/Rows/0/Best/Title"), Text("Units/0/Rows/0/Value"), Text("Units/1/Rows/0/Title")),
            Is.EqualTo((Lang.MSG("BEST_ATTACK"), "500", Lang.MSG("GIVE_DAMAGE_VALUE"))),
            "of equal heroes the first one gets the badge");
        // The second hero took 20 against 10 and 5, so the defence badge is not tied to the hero
        // with the attack badge.
        Assert.That((Text("Units/0/Rows/1/Title"), Text("Units/1/Rows/1/Best/Title")),
            Is.EqualTo((Lang.MSG("GET_DAMAGE_VALUE"), Lang.MSG("BEST_DEFENCE"))));
        Assert.That(Screen.units.Any(unit => unit.Rows[2].Part("Best").Active), Is.False,
            "if all heroes are equal, nobody gets the badge");

        // A row that is active but still fully transparent does not count as shown, so both the
        // object and its alpha are checked.
        bool Shown(string reward) => Screen.Object.Find("Sheet/Rewards/Things/" + reward) is { ActiveInScene: true } row
            && row.Get<Group>()!.Alpha > 0;
    }

    [Test]
    public void All_rewards_of_a_finished_stage_are_shown_beside_the_sync()
    {
        UserData.Instance.Exp = UserData.SYNC_EXP[0];
        Screen.ResultOn(new()
        {
            kind = GameMaster.SceneType.STAGE, isWin = true, gold = 9, ball = 3, ball_super = 2, spray_id = 1,
            mod_id = 2, item_id = 2013,
        }, 0);
        // The rows appear one after another, so the test waits until the whole list stands before
        // it measures positions.
        Seconds(4);
        Ui.LayOutNow();
        Assert.That(Text("Rewards/Things/BallSuper/Text"), Is.EqualTo("x\u00A02"));
        // The item's right edge must lie left of the sync's left edge, so a full list does not run
        // into the sync.
        Assert.That(Screen.RewardsPanel.RewardItem.Rect.ScreenBox().Right,
            Is.LessThan(Screen.RewardsPanel.RewardSync.Rect.ScreenBox().Left));
    }

    [Test]
    public void Result_lists_what_each_hero_did_with_badges_for_the_best()
    {
        var joan = Fighter(3, dealt: 500, taken: 10);
        var hare = Fighter(53, dealt: 400, taken: 20);
        var giant = Fighter(2, dealt: 600, taken: 30);
        // Three attacks and one miss give 3 / (3 + 1) = 75%, the fourth value in Joan's line.
        joan.UpdateStat(UnitStat.COMMON_ATTACK_COUNT, 3);
        joan.UpdateStat(UnitStat.COMMON_NOT_ACCURACY_COUNT, 1);
        hare.UpdateStat(UnitStat.SKILL_USE_COUNT, 2);
        // One evaded attack and seven that hit give 1 / (1 + 7) = 12.5%, the last value in the
        // hare's line.
        hare.UpdateStat(UnitStat.COMMON_DAMAGE_EVADE_COUNT, 1);
        hare.UpdateStat(UnitStat.COMMON_DAMAGE_COUNT, 7);
        // Without hit points the giant counts as fallen. It keeps the badge for 600 damage dealt,
        // but the one for damage taken passes to the hare with 20, although the giant took 30.
        giant.SetHP(0);
        Show();
        // The values are damage dealt, damage taken, skills used, accuracy and evasion, and a star
        // marks a badge. The fourth slot has no hero and so no active rows, which gives an empty
        // string.
        Assert.That(Enumerable.Range(0, 4).Select(Deeds),
            Is.EqualTo(new[] { "500 10 0 75%* 0%", "400 20 2* 0% 12.5%*", "600* 30 0 0% 0%", "" }),
            "the fallen hero gets no badge for the most damage taken");
        // The giant has the highest value in both respects but takes only the first place. The
        // second goes to the hare, whose 20 taken beats Joan's 10.
        Assert.That(Screen.winners.Take(2).Select(winner => winner.Outfit?.Hero),
            Is.EqualTo(new[] { giant.herodata, hare.herodata }), "most damage dealt, then most taken by another");

        string Deeds(int unit) =>
            string.Join(' ',
                Screen.units[unit].Rows.Where(row => row.Active).Select(row =>
                    row.Part<Label>("Value").Text + (row.Part("Best").Active ? "*" : "")));
    }

    [Test]
    public void Complete_result_accepts_input_after_half_a_second()
    {
        int left = 0;
        // The menu may be hidden at this point, so the search includes hidden objects.
        Field.battleManager!.Object.GetBelow<BattleMenu>(hiddenToo: true)!.ExitEvent += () => left++;
        Show(ball: 5);
        Ui.Pointer.Down(new(640, 48)); // The button is where a hero slot was a moment ago.
        Ui.Pointer.Up(new(640, 48));
        // The back key is pressed while the rewards are still appearing. It has to be dropped, not
        // kept for later, so the check follows a full second afterwards.
        Ui.Press(Key.Back);
        Seconds(1);
        Assert.That(left, Is.Zero);
        // After this second the result is complete, and the same key leaves the battle once.
        Seconds(1);
        Ui.Press(Key.Back);
        Seconds(0.1f);
        Assert.That(left, Is.EqualTo(1));
    }

    [Test]
    public void Repeated_battles_start_by_themselves_and_can_be_repeated_again()
    {
        int begun = 0;
        Field.battleManager!.Object.GetBelow<BattleMenu>(hiddenToo: true)!.AutoRetryEvent += () => begun++;
        Run(3, left: 3);
        Assert.That((Master.GetRetryCount(LineupManager.KIND.WORLD), Master.GetRetryCount(LineupManager.KIND.LEAGUE)),
            Is.EqualTo((3, 0)), "tombstone battles have their own count");
        Show();
        Assert.That((Screen.autoRetryText.Text, Screen.startButton.Usable),
            Is.EqualTo((Lang.Format("AUTO_RETRY_DESC", 3, 3), false)));
        // The next battle starts about 3 seconds after the result: not yet at 2.9, but by 3.2.
        Seconds(2.9f);
        Assert.That(begun, Is.Zero);
        Seconds(0.3f);
        Assert.That(begun, Is.EqualTo(1));

        // With no battles left nothing starts by itself. The button offers the same series again,
        // and its 3 repeats plus the first battle make the +4.
        Run(3, left: 0);
        Show();
        Assert.That((Screen.occupyButton.Object.ActiveInScene, Screen.occupyButton.Object.GetBelow<Label>()!.Text),
            Is.EqualTo((true, Lang.MSG("OccupyBattle") + " +4")));

        Run(3, left: 3);
        Show();
        // Stopping clears the countdown text and makes the start button usable again, which it is
        // not while the countdown runs.
        Screen.StopAutoRetry();
        Assert.That((Screen.autoRetryText.Text, Screen.startButton.Usable), Is.EqualTo(("", true)),
            "the player can go on");

        // The pass lasts one minute and the clock then moves on by two, so it has run out between
        // the start of the series and its result.
        UserData.Instance.SuperPassTime = ServerTime.Now.AddMinutes(1);
        Run(3, left: 3);
        Loop.Clock.Utc = Loop.Clock.Utc.AddMinutes(2);
        Show();
        Assert.That(Screen.startButton.Usable, "without the pass, the next battles cost gold");

        Run(3, left: 3);
        Show();
        // The player leaves half a second before the countdown would end. The wait that follows
        // passes that moment, and the count must stay at the 1 from the first series.
        Seconds(2.5f);
        Master.SceneToUIFlow(View.main);
        Seconds(1);
        Assert.That(begun, Is.EqualTo(1), "no battle follows a player who leaves");
    }

    /// <summary>
    /// The parts are the expected numbers from the largest unit down, without leading zero units:
    /// 60 seconds are "1 0", one minute and no seconds. Zero seconds have no parts, so the time is
    /// empty.
    /// </summary>
    [TestCase(0, "")]
    [TestCase(59, "59")]
    [TestCase(60, "1 0")]
    [TestCase(3600, "1 0 0")]
    public void Duration_of_a_long_defence_includes_hours(int seconds, string parts)
    {
        string[] units = ["TIME", "TIME_M", "TIME_S"],
            numbers = parts.Split(' ', StringSplitOptions.RemoveEmptyEntries);
        // The numbers are matched to the units from the end. With two numbers the index starts at
        // 0 + 3 - 2 = 1, which is TIME_M.
        string time = string.Join(' ',
            numbers.Select((number, i) => Lang.Format(units[i + units.Length - numbers.Length], number)));
        Assert.That(ResultHeader.TimeText(seconds), Is.EqualTo(Lang.Format("TOTAL_TIME", time)));
    }

    [Test]
    public void Rewards_that_were_equipped_are_removed_from_the_list()
    {
        // The player owns one piece of mod 2, but the run below gave three, so two of them count
        // as missing. Mod 3 is not owned here and goes as well.
        UserData.Instance.IncMod(2, 1);
        List<ResultUIData> run = [new() { mod_id = 2 }, new() { mod_id = 3, item_id = 1001 }, new() { mod_id = 2 },
            new() { mod_id = 2 }];
        EquippedRewardFilter.RemoveMissing(run);
        Assert.That(run.Select(result => result.mod_id), Is.EqualTo(new[] { 0, 0, 0, 2 }),
            "the earliest rewards are removed first");
        // 1001 is the item of the second result and 2 the mod of the last one. After the call the
        // item is gone and the mod remains.
        EquippedRewardFilter.TakeFirst(run, 1001, 2);
        Assert.That((run[1].item_id, run[3].mod_id), Is.EqualTo((0, 2)), "one reward is removed at a time");
    }

    /// <summary>
    /// Page 3 is the last of stage 1. Its result leads back to the map and offers a repeat, while
    /// page 1 leads to the next battle.
    /// </summary>
    [TestCase(1, "NEXT_BATTLE", false)]
    [TestCase(3, "VIEW_world", true)]
    public void Result_of_a_won_sub_stage_shows_the_progress_and_the_last_leads_to_the_map(int page, string start,
        bool isToldOut)
    {
        Master.SelectedBattle.StageID = 1;
        Master.SelectedBattle.StageNow = page;
        Master.SelectedBattle.Progress = page;
        // This lobby gives the bare number of a sub stage as its progress, so the title can be
        // compared with text such as "1 → 2".
        ILobby.Current = new CountingLobby();
        UserData.Instance.SetStageNow(1, page + 1);
        Show();
        Assert.That((Text("Title"), Screen.startButton.Object.GetBelow<Label>()!.Text, Screen.repeatButton.Active),
            Is.EqualTo(
                ($"{Lang.Format("WORLD_RESULT_TITLE", StageDataScript.GET(1)!.Name)}\n{page} → {page + 1}",
                    Lang.MSG(start), isToldOut)));
        GameMaster.SceneType? to = null;
        Master.SceneLoadStarted += scene => to = scene;
        // The button can be clicked only once nothing covers it, so the test waits for that, up to
        // 10 seconds.
        for (int i = 0; i < 100 && !Ui.Reaches("Buttons/Start"); i++) Seconds(0.1f);
        Ui.Click(Screen.startButton.Object);
        Seconds(0.2f);
        // If no scene load was started, the variable is still null, which also counts as not going
        // to the map.
        Assert.That(to == GameMaster.SceneType.UIFLOW, Is.EqualTo(isToldOut));
    }

    [TestCase(true)]
    [TestCase(false)]
    public void Only_a_defeat_offers_advice(bool isWin)
    {
        Screen.AdviceOpened += (_, _) => { };
        Screen.ResultOn(new() { kind = GameMaster.SceneType.STAGE, isWin = isWin, gold = 300 }, 0);
        Assert.That((Screen.toGuideButton.Active, Screen.DefeatPanel.Active, Screen.RewardsPanel.Object.Active),
            Is.EqualTo((!isWin, !isWin, isWin)));
    }

    [TestCase(GameMaster.SceneType.LEAGUE, true)]
    [TestCase(GameMaster.SceneType.CONQUEST, false, TestName = "Lost battle of a conquest shows no rewards, because they come later")]
    public void Defeat_shows_the_gold_and_yarn_that_it_gave(GameMaster.SceneType kind, bool isPaid)
    {
        // isWin stays false here, so this is a defeat.
        Screen.ResultOn(new() { kind = kind, gold = 150, ball = 1 }, 0);
        // The gold label is read in both cases, because its text is set even where the row is
        // hidden.
        Assert.That(
            (Screen.defeatGains.Gold.Active, Screen.defeatGains.Ball.Active, Text("Advice/Bubble/Gains/Gold/Label")),
            Is.EqualTo((isPaid, isPaid, "150")));
    }

    /// <summary>
    /// The player's experience already includes the gain, so the progress reads the same in each
    /// case. Taking 5 off the 100 above SYNC_EXP[0] stays in the level, while taking off 200 falls
    /// below it, so that battle brought a new level.
    /// </summary>
    [TestCase(0, "-  (110/500)", false)]
    [TestCase(5, "+5  (110/500)", false)]
    [TestCase(200, "+200  (110/500)", true)]
    public void Result_shows_the_experience_and_how_far_the_next_level_is(int exp, string text, bool isNewLevel)
    {
        UserData.Instance.Exp = UserData.SYNC_EXP[0] + 100;
        Screen.ResultOn(new() { kind = GameMaster.SceneType.STAGE, isWin = true, exp = exp }, 0);
        Seconds(1);
        Assert.That((Screen.RewardsPanel.RewardSync.Text!.Text, Screen.RewardsPanel.Sync.Text.Contains('→')),
            Is.EqualTo((text, isNewLevel)));
    }

    [Test]
    public void Result_lists_exactly_what_the_battles_gave()
    {
        var panel = Screen.RewardsPanel;
        (ResultUIData Given, ResultRow? Row)[] cases =
        [
            (new(), null), (new() { gold = 5 }, panel.RewardGold), (new() { chip = 5 }, panel.RewardChip),
            (new() { ball = 5 }, panel.RewardBall),
            (new() { spray_id = 1 }, panel.RewardSpray), (new() { mod_id = 2 }, panel.RewardMod),
            (new() { item_id = 1001 }, panel.RewardItem),
        ];
        // The list holds the rows of all cases and those for mods by rank, so a row that appears
        // without a reward fails the test too.
        List<ResultRow> things = [.. cases.Select(one => one.Row).OfType<ResultRow>(), .. panel.RewardMods];
        foreach (var (given, row) in cases)
        {
            (given.kind, given.isWin) = (GameMaster.SceneType.STAGE, true);
            // The same screen is used for each case, so a row left over from the previous case
            // would be noticed.
            Screen.ResultOn(given, 0);
            Seconds(1);
            Assert.That(things.Where(one => one.Object.Active), Is.EqualTo(row == null ? [] : new[] { row }));
            Assert.That(panel.Head.Active, Is.EqualTo(row != null), "the heading");
        }
        int rank = (int)ModScript.GET(2)!.Rank;
        // Several battles are added up: 700 + 800 gives 1,500 gold. The two mods are counted in
        // the row of their rank, not in the row for a single mod.
        Screen.ResultOn([new() { gold = 700, mod_id = 2 }, new() { gold = 800, mod_id = 2, isWin = true }],
            isWin: true);
        Seconds(1);
        Assert.That(things.Where(one => one.Object.Active).Select(one => (one, one.Text!.Text)),
            Is.EqualTo(new[] { (panel.RewardGold, "1,500"), (panel.RewardMods[rank], "2") }));
        Assert.That(panel.RewardPoint.Object.Active);
        Screen.ResultOn([new() { gold = 700 }], isWin: false);
        Seconds(1);
        Assert.That(panel.RewardPoint.Object.Active, Is.False, "a single lost round has no points");
    }

    [TestCase(5, "+5", 2, true)]
    [TestCase(-3, "-3", 0, false)]
    public void League_result_shows_its_points_and_its_part_of_the_box(int points, string text, int box, bool hasBox)
    {
        var panel = Screen.RewardsPanel;
        Screen.ResultOn(new()
        {
            kind = GameMaster.SceneType.LEAGUE, isWin = true, win_point = points, league_ranking = 7, box_point = box,
            point = 900,
            isGradeUp = points > 0, league_before_grade = "D", league_grade = "C",
        }, 0);
        Seconds(1.5f);
        // The plus is put in front only for a gain, as a loss brings its own minus sign.
        Assert.That(panel.RewardRank.Text!.Text,
            Is.EqualTo((points > 0 ? "+" : "") + Lang.Format("BATTLE_RESULT_POINT_RANK", points, 7)).And.StartsWith(
                text));
        // A box part of 0 hides its row, while the points are listed after a gain and a loss
        // alike.
        Assert.That((panel.RewardBoxPoint.Object.Active, panel.RewardPoint.Object.Active), Is.EqualTo((hasBox, true)));
        Assert.That((Screen.GradePanel.Active, Screen.BeforeGrade.Object.Active && Screen.BeforeGrade.Sprite != null),
            Is.EqualTo((points > 0, points > 0)), "the new grade");
    }

    [TestCase(2, false)]
    [TestCase(3, true)]
    public void Button_to_fight_a_boss_again_shows_its_face(int page, bool isBoss)
    {
        (Master.SelectedBattle.StageID, Master.SelectedBattle.StageNow) = (1, page);
        // The template is set for both pages, so only the page decides whether the button shows
        // the face or the plain icon.
        Screen.SetBossTemplateName(StageUnitScript.GET(1004)!.template);
        Screen.ResultOn(new() { kind = GameMaster.SceneType.STAGE }, 0);
        Assert.That((Screen.startButtonFaceImage.Object.Active, Screen.startButtonIconImage.Object.Active),
            Is.EqualTo((isBoss, !isBoss)));
    }

    [Test]
    public void Details_open_when_all_rewards_are_shown_but_not_for_points_without_a_ranking()
    {
        var opened = new List<ResultUIManager.Reward>();
        Screen.RewardOpened += (reward, _) => opened.Add(reward);
        Show(ball: 5);
        // Only one frame has passed since the result opened, so this click comes too early and
        // must be ignored.
        Screen.OnClickReward(ResultUIManager.Reward.Gold);
        Seconds(2);
        // The rewards are complete by now, but a stage has no ranking, so a click on the points
        // opens nothing.
        Screen.OnClickReward(ResultUIManager.Reward.Point);
        Assert.That((opened.Count, Screen.RewardsPanel.Object.Active), Is.EqualTo((0, true)));
        Ui.Click("Things/Ball");
        Assert.That((opened.Count, Screen.RewardsPanel.Object.Active), Is.EqualTo((1, false)),
            "the details take the place of the rewards");
        Screen.OnClickRewardDetail(); // As the panel with the details does.
        Assert.That(Screen.RewardsPanel.Object.Active);
    }

    /// <summary>
    /// Round 100 is the last one, so a win there leaves nothing to advise. After round 99 the
    /// advice is still offered, even though the result is a win.
    /// </summary>
    [TestCase(99, true)]
    [TestCase(100, false)]
    public void Defence_offers_advice_until_its_last_round_is_won(int round, bool isOffered)
    {
        Screen.AdviceOpened += (_, _) => { };
        DefenceManager.Instance.SetStartRound(round);
        Screen.ResultOn([new() { isWin = true }], isWin: true);
        Assert.That(Screen.toGuideButton.Active, Is.EqualTo(isOffered));
    }

    /// <summary>
    /// Places a blue hero and writes its damage straight into the statistics, without a fight, so
    /// that tests know the exact numbers. Further statistics can be added to the returned status
    /// before the result opens.
    /// </summary>
    StageUnitStatus Fighter(int id, int dealt, int taken)
    {
        var status = Place(id, isBlue: true, 5, 5).Get<StageUnitStatus>()!;
        status.UpdateStat(UnitStat.COMMON_GIVE_DAMAGE, dealt);
        status.UpdateStat(UnitStat.SKILL_GET_DAMAGE, taken);
        return status;
    }

    /// <summary>
    /// Opens the result of a won stage and runs a single frame, so a test starts while the rewards
    /// are still about to appear.
    /// </summary>
    void Show(int ball = 0)
    {
        Screen.ResultOn(new() { kind = GameMaster.SceneType.STAGE, isWin = true, ball = ball }, 0);
        Seconds(FrameTime);
    }

    /// <summary>
    /// The path is relative to Sheet, and a missing part or label fails the test with a null
    /// reference.
    /// </summary>
    string Text(string part) => Screen.Object.Find("Sheet/" + part)!.Get<Label>()!.Text;

    /// <summary>Sets up repeated tombstone battles.</summary>
    static void Run(int length, int left)
    {
        Master.IsTombstone = true;
        var tombstone = BattleMode.Get(LineupManager.KIND.WORLD);
        // Begin must come between the two calls of Set: the series starts with its full length,
        // and only then is the number of battles still left put in.
        Master.Series.Set(tombstone, length);
        Master.Series.Begin(tombstone, isStart: true);
        Master.Series.Set(tombstone, left);
    }

    sealed class CountingLobby : LobbyService
    {
        /// <summary>
        /// Returns the number alone, without the stage, to keep the expected titles short.
        /// </summary>
        public override string GetStageProgress(StageDataScript stage, int subStage) => $"{subStage}";
    }

    [Test]
    public void Advice_after_a_battle_is_about_the_players_own_heroes()
    {
        // Both heroes fought, but only the first belongs to the player, so the advice may use only
        // that one.
        Fighter(3, dealt: 5, taken: 5).GetHeroData().IsOwn = true;
        Fighter(53, dealt: 5, taken: 5).GetHeroData().IsOwn = false;
        Assert.That(Screen.GetHeroDataList().Select(hero => hero.ID), Is.EqualTo(new[] { 3 }));
    }
}
