/*
 * Checks the world map's pages, buttons, missions and help texts against accounts prepared for
 * each case. Told builds an edit that completes a number of stages, and Enter applies an edit,
 * signs in and opens the map, in that order, because the client reads the account at sign-in.
 * Tests about deadlines set the clock before they enter. Some of the last tests skip the map and
 * call the help or ranking code directly, after changing the client's hero data where ownership
 * matters.
 */
using System.Text.Json.Nodes;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Lobby.Tests;

/// <summary>The world map: its pages, its marks and its battle button.</summary>
public sealed class WorldViewTests : TwoDeviceBed
{
    static WorldView Map => UIViewManager.Instance.GetUIView(View.world)!.Object.Get<WorldView>()!;

    static HeroLineupController March => Map.HeroLineupController;

    /// <summary>
    /// The stage selected in the game's own state, by which the tests see whether a click or drag
    /// turned the page.
    /// </summary>
    static int Open => GameMaster.Instance.SelectedStageID;

    /// <summary>Changes the account as many battles would, signs in again and opens the map.</summary>
    void Enter(Action<JsonNode> lived, WorldView.View view = WorldView.View.none)
    {
        // The edit has to come before the sign-in, or the map would open with the old progress.
        Change(lived);
        DiscardDataAndSignIn();
        EnterView(View.world, WorldView.BuildInitData(view, -1));
    }

    /// <summary>
    /// Returns an edit and doesn't run it, so inside another edit it has to be called as
    /// Told(4)(account). Told(15, atLevel1: 12, atLevel2: 10) completes 15 stages: 1 to 10 have
    /// levels 1 and 2 won, 11 and 12 only level 1, and 13 to 15 neither.
    /// </summary>
    static Action<JsonNode> Told(int stages, int atLevel1 = 0, int atLevel2 = 0) => account =>
    {
        for (int i = 0; i < stages; i++)
        {
            // The entry at index i belongs to the stage with ID i + 1.
            var stage = account["Stages"]![i]!;
            stage["stage_now"] = StageDataScript.GET(i + 1)!.SubStageCount + 1;
            (stage["s_f"]![0], stage["s_f"]![1]) = (i < atLevel1 ? 1 : 0, i < atLevel2 ? 1 : 0);
        }
    };

    [Test]
    public void Map_moves_stage_by_stage_and_only_after_a_long_drag()
    {
        Enter(Told(4));
        Tap("WorldStages/2");
        Seconds(0.6f);
        // The second click comes while the page is still moving.
        for (int i = 0; i < 2; i++) Ui.Click(Map, "OnClickNext");
        // Two clicks from stage 2 lead only to 3, because the one during the movement is ignored.
        Assert.That(Open, Is.EqualTo(3));
        Seconds(0.6f);
        // Exactly 300 is still too short, and 301 is enough. A drag to the right goes back one
        // stage, from 3 to 2.
        Ui.Drag("WorldStageInfo/Info/Words", new(300, 0));
        Assert.That(Open, Is.EqualTo(3));
        Ui.Drag("WorldStageInfo/Info/Words", new(301, 0));
        Assert.That(Open, Is.EqualTo(2));
    }

    [Test]
    public void Button_at_the_edge_of_the_map_leads_to_a_present_beyond_it()
    {
        Enter(Told(6));
        Seconds(0.5f);
        // At first the left present lies outside the visible part, so its button is there. The
        // event stage can't be reached yet.
        Assert.That((Ui.Reaches("PresentLeft"), Ui.Reaches("PresentRight"), Ui.Reaches("EventStages/0")),
            Is.EqualTo((true, false, false)));
        // The limit of four taps ends the loop even if the button stays, and the assertion below
        // then fails instead of the test hanging.
        for (int taps = 0; taps < 4 && Ui.Reaches("PresentLeft"); taps++)
        {
            Ui.Click("PresentLeft");
            Seconds(1);
        }
        Assert.That((Ui.Reaches("PresentLeft"), Ui.Reaches("PresentRight"), Ui.Reaches("EventStages/0")),
            Is.EqualTo((false, true, true)));
        for (int taps = 0; taps < 4 && Ui.Reaches("PresentRight"); taps++)
        {
            Ui.Click("PresentRight");
            Seconds(1);
        }
        Assert.That((Ui.Reaches("PresentLeft"), Ui.Reaches("PresentRight")), Is.EqualTo((true, false)));
        Tap("WorldStages/2");
        Seconds(0.5f);
        // The buttons must be switched off. Ui.Reaches couldn't show that, as it would also be
        // false for a button that is merely covered.
        Assert.That((Shows("PresentLeft"), Shows("PresentRight")), Is.EqualTo((false, false)),
            "the page of a stage covers the map");

        bool Shows(string button) => Loop.Scenes.Find(button)!.ActiveInScene;
    }

    [Test]
    public void Open_ranking_changes_with_the_stage()
    {
        Enter(account =>
        {
            // Told runs first, because it would overwrite the special progress of stage 3.
            Told(4)(account);
            // Two more than the number of sub-stages puts stage 3 at level 1, while the other
            // completed stages have no challenge level.
            account["Stages"]![2]!["stage_now"] = StageDataScript.GET(3)!.SubStageCount + 2;
        });
        Tap("WorldStages/3");
        Seconds(0.6f);
        var page = Map.WorldStageInfo;
        Ui.Click(page.RankingTab.Object);
        Assert.That(page.NoChallengeText.Active, Is.False, "stage 3 has a challenge level");
        Ui.Drag("Paper", new(301, 0));
        Seconds(0.6f);
        // The ranking tab stays open during the drag, so the notice has to follow the change from
        // stage 3 to stage 2.
        Assert.That((Open, page.NoChallengeText.Active), Is.EqualTo((2, true)));
    }

    /// <summary>
    /// Stage 1 has three sub-stages, and the number given is the one being played. At 2, one of
    /// three is done, which makes 33%. At 4 all three are done, and from there each further step
    /// adds one percent.
    /// </summary>
    [TestCase(1, "0%")]
    [TestCase(2, "33%")]
    [TestCase(4, "100%")]
    [TestCase(5, "101%")]
    public void Stage_progress_continues_beyond_the_last_sub_stage(int now, string progress) =>
        Assert.That(WorldStage.GetStageProgress(StageDataScript.GET(1)!, now), Is.EqualTo(progress));

    [Test]
    public void Hero_back_from_an_exploration_is_marked_at_once()
    {
        int[] heroes = [.. HeroData.GET_HERO_DATAS().Where(hero => hero.UNIT_SCRIPT.race == Unit.RACE.MYTHOLOGY).Take(2)
            .Select(hero => hero.ID)];
        // Ends are stored as text in Unix seconds, so they are reckoned from the test's clock and
        // not from the computer's.
        long now = new DateTimeOffset(Loop.Clock.Utc).ToUnixTimeSeconds();
        Enter(account =>
        {
            for (int i = 0; i < 2; i++)
            {
                account["Work"]!["exploration_hero"]![i] = heroes[i];
                account["Work"]!["exploration_hour"]![i] = 8;
                // The first hero comes back after 900 seconds and the second after 20, so the wait
                // below ends between the two.
                account["Work"]!["exploration_time"]![i] = $"{now + (i == 0 ? 900 : 20)}";
            }
        });
        var post = Map.Object.FindBelow("ExplorationEffect")!.Get<ExplorationStatus>($"{(int)Unit.RACE.MYTHOLOGY}")!;
        (bool, bool) Marks() => (post.ExplorationOnEffect.Active, post.ExplorationRewardEffect.Active);
        Assert.That(Marks(), Is.EqualTo((true, false)));
        Seconds(20);
        // Both marks are on: one hero has a reward waiting while the other is away. The map stays
        // open, so the mark has to appear without a new visit.
        Assert.That(Marks(), Is.EqualTo((true, true)), "the first hero is still exploring");
    }

    [Test]
    public void Treasure_hunt_makes_explorations_cheap_and_counts_its_points()
    {
        Loop.Clock.Utc = Loop.Clock.Utc.AddDays(43);
        // Signs in on the new date before Enter edits Today, so the points go into the account as
        // it stands on that day.
        DiscardDataAndSignIn();
        Enter(account => account["Today"]!["TreasurePoints"] = 1080);
        Tap("ExplorationEffect/1");
        // The panel may still be hidden after the tap, so it is searched for among hidden objects
        // too and then waited for.
        var porch = Map.Object.GetBelow<WorldExplorationInfo>(hiddenToo: true)!;
        Until(() => porch.TresureHuntProgress.Active, "the progress of the treasure hunt");
        var tag = porch.ActiveParent.Children[0];
        // Shows and fills the first entry by hand, so that its price can be read without choosing
        // a hero.
        tag.Active = true;
        tag.Get<HeroExplorationPanel>()!.SetData(HeroData.GET(1)!);
        Assert.That(
            (porch.TresureHuntProgress.Get<Label>("Label")!.Text,
                tag.Get<HeroExplorationPanel>()!.Long.Get<Label>("Price")!.DisplayedText),
                Is.EqualTo((Lang.Format("EVENT_TRESURE_HUNT_PROGRESS", "1,080"), "28,000")));
    }

    [Test]
    public void Only_a_completed_stage_can_be_repeated_and_a_battle_starts_once()
    {
        Enter(Told(1));
        Tap("WorldStages/1");
        // The count starts at 1, so four clicks make 5.
        for (int i = 0; i < 4; i++) Ui.Click(March.BattlePlusButton);
        Assert.That((March.BattleCountText.DisplayedText, March.BattlePlusButton.Active), Is.EqualTo(("5", true)));
        // A message says why there can't be more.
        while (Loop.Scenes.Get<PopupMessage>() == null) Ui.Click(March.BattlePlusButton);
        // Clicks went on until the message came, so this is the highest count allowed. One click
        // on minus must change it, which shows that the message no longer blocks the buttons.
        string most = March.BattleCountText.DisplayedText;
        Tap("Answers/Ok");
        Until(() => Ui.Reaches("BattleMinusButton"), "the message is gone", step: 0.1f);
        Ui.Click(March.BattleMinusButton);
        Assert.That(March.BattleCountText.DisplayedText, Is.Not.EqualTo(most), "the buttons work again");
        Seconds(0.6f); // The map moves.
        Tap("WorldStages/2");
        // Stage 2 isn't completed, so the count chosen for stage 1 falls back to 1 and the plus
        // button disappears.
        Assert.That((March.BattleCountText.DisplayedText, March.BattlePlusButton.Active), Is.EqualTo(("1", false)));

        Until(() => !IgnoreClicks.isOn, "clicks are possible again");
        Ui.Click("BattleButton");
        // The first click blocks touches at once, so Ui.Click throws on the second one and no
        // other battle can start.
        Assert.That(() => Ui.Click("BattleButton"), Throws.InvalidOperationException);
        Seconds(0.9f);
        // Loading hasn't begun yet at this moment, but touches must already be blocked.
        Assert.That((GameMaster.Instance.isLoadingComplete, IgnoreClicks.isOn), Is.EqualTo((true, true)));
        Until(() =>
            GameMaster.Instance.LoadedScene == GameMaster.SceneType.STAGE && GameMaster.Instance.isLoadingComplete,
            "the battle");
    }

    [Test]
    public void World_mission_reward_depends_on_the_challenge_level()
    {
        Enter(account =>
        {
            // Level 2 is won on only 10 of the 15 stages, and the mission below still has to stand
            // at 102%.
            Told(15, atLevel1: 12, atLevel2: 10)(account);
            account["Stages"]![0]!["stage_reward"] = true;
            var stored = account["Today"]!["WorldMissions"]![0]!;
            stored["c"] = WorldMissionScript.GET((int)stored["i"]!)!.count; // The server counts no further.
        }, WorldView.View.weekMission);
        Tap("EventStages/0"); // The first open mission was selected.
        Seconds(0.5f);
        var mission = Map.Object.GetBelow<WorldMissionInfo>()!;
        Assert.That((mission.ChallengeLevel.Text, mission.RewardGold.Text, mission.AddReward.Text, mission.Words.Text),
            Is.EqualTo(("102%", "50,000", Lang.Format("MAGNIFICATION", 5), Lang.MSG("FAVOUR_DONE_SPARK"))));
        // Rewards are compared as a difference, so the gold the account starts with doesn't
        // matter.
        int gold = UserData.Instance.Gold;
        Ui.Click(mission, "OnClickReward");
        Until(() => mission.ReceiveCompleteButton.Object.Active, "the reward");
        Assert.That((UserData.Instance.Gold - gold, mission.ReceiveButton.Object.Active), Is.EqualTo((50_000, false)));

        Map.OnClickChallengeButton();
        Seconds(1);
        var night = Map.Object.GetBelow<WorldChallengeInfo>()!;
        // The expected text has a no-break space before the number. An ordinary space would fail.
        Assert.That((night.TitleText.Text.Contains("102%"), night.RemainClearRewardText.Text),
            Is.EqualTo((true, "x\u00A010")));
        while (night.UpgradeButton.Active) Ui.Click(night.UpgradeButton);
        // At the highest grade there is no next one to name, so the text is empty and the button
        // is gone.
        Assert.That((night.NextGradeText.Text, night.UpgradeButton.Active), Is.EqualTo(("", false)));
    }

    /// <summary>
    /// The mission ends when Monday begins. From Sunday at 22:00 that is two hours away. On Monday
    /// the 11th a new week has begun, so the end is the 18th, six days and two hours later.
    /// </summary>
    [TestCase(10, 11)] // A Sunday.
    [TestCase(11, 18)]
    public void World_mission_lasts_until_the_next_Monday(int today, int end)
    {
        Loop.Clock.Utc = new(2026, 5, today, 22, 0, 0);
        Time.Reach(Loop.Clock.Utc);
        Enter(account =>
        {
            Told(1)(account);
            account["Stages"]![0]!["stage_reward"] = true;
        });
        Ui.Click(Map.Object.GetBelow<EventStage>()!, "OnClick");
        var mission = Map.Object.GetBelow<WorldMissionInfo>(hiddenToo: true)!;
        Until(() => mission.TimeLeft.Text != "", "the mission", step: 0.1f);
        // Computed only after the mission is shown, because the clock has moved on while the test
        // waited.
        double left = (new DateTime(2026, 5, end) - Loop.Clock.Utc).TotalSeconds;
        Assert.That(mission.TimeLeft.Text,
            Is.EqualTo(UIDefine.COUNTDOWN_STRING(left, addText: true, onlyDay: false)));
    }

    [Test]
    public void Guide_without_a_world_mission_says_so()
    {
        Enter(account =>
        {
            Told(1)(account);
            account["Stages"]![0]!["stage_reward"] = true;
            // With 0 as its number the stored mission refers to none, so the click has to open an
            // explanation instead of a mission.
            account["Today"]!["WorldMissions"]![0]!["i"] = 0;
        });
        Ui.Click(Map.Object.GetBelow<EventStage>()!, "OnClick");
        Until(() => Loop.Scenes.Get<TutorialCanvas>() != null, "the explanation");
        Assert.That(TutorialManager.Instance.getTutorialID(), Is.EqualTo(60));
    }

    [Test]
    public void World_mission_without_a_suitable_hero_explains_which_one_it_needs()
    {
        var mission = WorldMissionScript.GET_LIST()
            .First(one =>
                one is { type: WorldMissionScript.Type.HeroLineupFeature, npc: WorldMissionScript.Npc.SPARK });
        // Changes who is owned in the client's hero data before it asks for help, so the result
        // depends on the latest call.
        int Lesson(bool hasAll)
        {
            foreach (var hero in HeroData.GET_HERO_DATAS()) hero.IsOwn = hasAll;
            return (int)WorldMissionHelp.Of(mission)!.Value.Tutorial;
        }
        // The call with false comes last and leaves no hero owned. The loop below checks the names
        // in that state.
        Assert.That((Lesson(true), Lesson(false)),
            Is.EqualTo(((int)TutorialScript.SORT.GUIDE_WORLD_MISSION_TYPE_1_OK, 101)));
        // Only help with exactly two texts is checked here, and the second one holds the names.
        foreach (var each in WorldMissionScript.GET_LIST())
            if (WorldMissionHelp.Of(each) is (_, [_, var names]))
                Assert.That(names, Is.Not.Empty, $"world mission {each.id} names no hero who could join");
    }

    [TestCase(true, 5)]
    [TestCase(false, 2)]
    public void Help_for_each_world_mission_names_only_heroes_who_fit(bool hasAll, int most)
    {
        foreach (var hero in HeroData.GET_HERO_DATAS()) hero.IsOwn = hasAll;
        int checkedMissions = 0;
        foreach (var mission in WorldMissionScript.GET_LIST())
        {
            // Picks the property that the mission demands of its heroes. Other kinds of mission
            // give null and are skipped.
            Func<StageUnitScript, int>? quality = mission.type switch
            {
                WorldMissionScript.Type.HeroLineupFeature => static unit => (int)unit.feature,
                WorldMissionScript.Type.HeroLineupSex => static unit => (int)unit.sex,
                _ => null,
            };
            if (quality == null || WorldMissionHelp.Of(mission) is not (_, [var first, var second])) continue;
            // With all heroes owned the first text is checked, with none owned the second.
            string[] names = (hasAll ? first : second).Split(Lang.GET_COMMA_WITH_SPACE());
            // Turns the shown names back into heroes. A name that belongs to nobody makes First
            // throw.
            var heroes = names.Select(name =>
                HeroData.GET_HERO_DATAS().First(hero => hero.GetName(isUnitName: true) == name));
            Assert.That(heroes.Select(hero => quality(hero.UNIT_SCRIPT)),
                Is.All.EqualTo(int.Parse(mission.type_value)), $"world mission {mission.id}");
            Assert.That(names, Has.Length.AtMost(most));
            checkedMissions++;
        }
        // Skipped missions don't count, so the test can't pass without having compared at least
        // two.
        Assert.That(checkedMissions, Is.GreaterThan(1));
    }

    [Test]
    public void Ranking_is_requested_only_after_an_interval()
    {
        // No real interval is negative, so -1 left at the end would show that the callback was
        // never called.
        float since = -1;
        void Ask() => LeagueRankList.Request(null, seconds => since = seconds);
        Ask();
        WaitForReplies(); // A request whose response was lost may be repeated.
        Seconds(30);
        Ask();
        // The second request comes too early and reports the seconds since the first. The
        // tolerance covers the time spent waiting for the reply.
        Assert.That(since, Is.EqualTo(30).Within(0.5f));
    }
}
