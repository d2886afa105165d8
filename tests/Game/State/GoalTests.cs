/*
 * Checks the goals a player works towards: research, school lessons, clan research, missions,
 * ranks and attendance. A test usually writes a small table with SetTable, loads it with the
 * script's INIT, changes UserData or UserRecord and then asks the script or record for its
 * verdict. INIT has to follow SetTable, and objects fetched with GET belong to the table loaded
 * last. Row takes the number of columns and then pairs of column index and value. Begin resets
 * both shared player objects before each test.
 */
namespace Fablemarch.Game.Tests;

public sealed class GoalTests : StateBed
{
    static UserRecord Record => UserRecord.Instance;

    static UserData User => UserData.Instance;

    [SetUp]
    public void Begin()
    {
        User.Init("Mio", 0, 1, 0, 0, 0, 0, null, null, null, null, null);
        Record.Init(new(), new(), null, null, null, new(), 0, new(), 0);
        // Lesson 1 counts as rewarded from the start, which the lesson test relies on.
        Record.AddRewardSchoolID(1);
    }

    /// <summary>
    /// Each case names the table columns that set a condition, the values asked for, and the action
    /// that meets it. Conditions with an id and an amount need two neighbouring columns, such as 24
    /// and 25 for spray 2, three times.
    /// </summary>
    static IEnumerable<TestCaseData> Conditions()
    {
        yield return Blocks((3, 20), () => User.UpdateExp(50));
        yield return Blocks((4, 1000), () => User.IncGold(1000));
        yield return Blocks((5, 7), () => User.IncChip(7));
        yield return Blocks((6, 2), () => User.IncBallSuper(2));
        // Normal and challenge battles are added up: 4 + 5 meets the 9 asked for.
        yield return Blocks((7, 9), () => (Record.TotalWorld, Record.TotalWorldChallenge) = (4, 5));
        yield return Blocks((9, 3), () => Record.TotalLeagueKill = 3);
        yield return Blocks((14, 1), () => Record.TotalConquest = 1);
        yield return Blocks((17, 2), () => User.SetStageNow(2, 6));
        // The value 103 is met once stages 1 to 10 have been completed at challenge level 3.
        yield return Blocks((18, 103),
            () => { for (int stage = 1; stage <= 10; stage++) User.SetCompleteChallenge(stage, 3); });
        yield return Blocks((19, "C"), () => { Record.UpdateLeague(90); Record.UpdateResearchClearLeague(); });
        yield return Blocks((20, 9410), () => Record.UpdateSummondRankFellowship(9410, 2), (21, "D"));
        // A fresh record already meets this rank, so there is no action, and the test skips its
        // check that the condition blocks at first.
        yield return Blocks((22, "E"), null);
        yield return Blocks((23, 12), () => Record.UpdateDefenceRound(12));
        yield return Blocks((24, 2), () => User.IncSpray(2, 3), (25, 3));
        yield return Blocks((28, 12), () => User.IncMod(12, 2), (29, 2));
        yield return Blocks((36, 21), () => User.IncItem(21, 1), (37, 1));
        // Columns 26 and 30 each hold a mod id and the column after them its amount. The loop
        // below does the same for items in columns 32 and 34.
        foreach (int thing in (int[])[26, 30])
            yield return Blocks((thing, 13), () => User.IncMod(13, 2), (thing + 1, 2));
        foreach (int thing in (int[])[32, 34])
            yield return Blocks((thing, 22), () => User.IncItem(22, 1), (thing + 1, 1));
        yield return Blocks((8, 3), () => Record.TotalLeague = 3);
        yield return Blocks((10, 3), () => Record.TotalLeagueOne = 3);
        yield return Blocks((12, 3), () => Record.TotalDefence = 3);
        yield return Blocks((13, 3), () => Record.TotalSummon = 3);
        yield return Blocks((15, 3), () => Record.TotalConquestMission = 3);
        yield return Blocks((16, 3), () => Record.TotalConquestHidden = 3);

        static TestCaseData Blocks((int, object) asked, Action? meet, params (int, object)[] more) =>
            new TestCaseData(new[] { asked }.Concat(more).ToArray(), meet).SetArgDisplayNames($"column {asked.Item1}");
    }

    [TestCaseSource(nameof(Conditions))]
    public void Each_research_condition_must_be_met((int, object)[] asked, Action? meet)
    {
        SetTable("research", Row(42, [(0, 1), .. asked]));
        Assert.That(ResearchScript.INIT());
        var research = ResearchScript.GET(1)!;
        // Checking for false first proves that the asked column itself holds the research back, so
        // the later success is due to the action.
        if (meet != null) Assert.That(research.isMeetCondition(), Is.False);
        meet?.Invoke();
        Assert.That(research.isMeetCondition());
    }

    [Test]
    public void Mods_can_be_researched_repeatedly_but_heroes_only_once()
    {
        SetTable("research", Row(42, (0, 1), (26, 11), (28, 12)),
            Row(42, (0, 2), (1, (int)ResearchScript.KIND.HERO), (26, 12), (30, 13), (32, 21), (24, 2)));
        ResearchScript.INIT();
        // Both researches are marked as done. The first can still be repeated, while the hero
        // research no longer meets its condition.
        Record.AddResearch(1);
        Record.AddResearch(2);
        Assert.That(ResearchScript.GET_LIST(ResearchScript.KIND.HERO).Single().isMeetCondition(), Is.False);
        Assert.That(ResearchScript.GET(1)!.isMeetCondition());
        ResearchScript.OutIngredients(out var mods, out var items, out var sprays);
        // Mods 11 and 12 come from the repeatable research. Mod 13, item 21 and spray 2 belong to
        // the finished hero research and must be missing.
        Assert.That((string.Join(",", mods), items.Count, sprays.Count), Is.EqualTo(("11,12", 0, 0)),
            "a completed research needs no mods");

        SetTable("research", Row(42, (0, 1), (1, (int)ResearchScript.KIND.SKIN), (39, 7), (26, 12)));
        ResearchScript.INIT();
        User.AddSkin(7);
        ResearchScript.OutIngredients(out mods, out _, out _);
        Assert.That(mods, Is.Empty, "a reward that the player already owns needs no mods");

        SetTable("research", Row(42, (0, 1), (1, (int)ResearchScript.KIND.ETC), (39, 11)));
        // A research of this kind with 11 in column 39 makes the whole load fail, and the reported
        // fault mentions super balls.
        Assert.That(ResearchScript.INIT(), Is.False);
        Assert.That(TakeFaults(), Does.Contain("super balls"));
    }

    [Test]
    public void Lesson_opens_after_the_previous_ones_and_closes_with_its_reward()
    {
        SetTable("click_school", Lesson(1, "0", ClickSchoolScript.SORT.LEARNING, (7, 2)),
            Lesson(2, "1;10", ClickSchoolScript.SORT.VICTORY, (17, 1), (56, 10)),
            Lesson(3, "0", ClickSchoolScript.SORT.STATISTICS_FIRST, (56, 999)),
            Lesson(4, "53", ClickSchoolScript.SORT.COLLECT, (16, "1;2")));
        ClickSchoolScript.INIT();
        var guide = ClickSchoolScript.GET(1)!;
        var second = ClickSchoolScript.GET(2)!;
        var last = ClickSchoolScript.GET(3)!;
        var heroes = ClickSchoolScript.GET(4)!;
        // Lesson 2 is closed although lesson 1 is rewarded, since its opening text also names 10.
        // Lesson 3 counts as complete even though it asks for 999.
        Assert.That((guide.IsOpen(), second.IsOpen(), last.IsComplete()), Is.EqualTo((true, false, true)),
            "a guide's lesson stays open after its reward");
        User.SetStageNow(1, 6);
        // Finishing stage 1 opens lesson 2, but it is not complete until the mod and the
        // experience have been added below.
        Assert.That((second.IsOpen(), second.IsComplete()), Is.EqualTo((true, false)));
        User.IncMod(1, 1);
        User.UpdateExp(10);
        Assert.That(second.IsComplete());
        Record.AddRewardSchoolID(2);
        // Unlike the guide's lesson, this one closes as soon as its reward is recorded.
        Assert.That(second.IsOpen(), Is.False);

        int done = 7;
        // The lambda reads the variable at each call, so changing done from 7 to 8 alters the
        // tutorial's answer without installing another service.
        ITutorial.Current = new OneTutorial(() => done);
        Assert.That(heroes.IsOpen(), Is.False);
        done = 8;
        Assert.That(heroes.IsOpen());
        Assert.That(heroes.GetHeroIDs(), Is.EqualTo(new[] { 1, 2 }));

        string Lesson(int id, string opens, ClickSchoolScript.SORT sort, params (int, object)[] goals) =>
            Row(61, [(0, id), (1, opens), (2, (int)sort), .. goals]);
    }

    [Test]
    public void Clan_research_shows_what_is_missing()
    {
        SetTable("clan_research", Row(18, (0, 1), (1, "0"), (7, 12), (8, 5)),
            Row(18, (0, 2), (1, "1"), (4, 1), (5, 12), (6, 5)));
        ClanResearchScript.INIT();
        var (passive, second) = (ClanResearchScript.GET(1)!, ClanResearchScript.GET(2)!);
        // Having 5 of the 5 needed mods shows the amount in green, and the text starts on a new
        // line. The second research has 3 of 5, shown in red and without a line break.
        Assert.That(passive.GetNeedMods(0, 5, 0),
            Does.StartWith("\n").And.EndsWith($"({UIColor.SetColorHtml(UIColor.Color.GREEN, "5")})"));
        Assert.That(second.GetNeedMods(3, 0, 0),
            Does.Contain(" x\u00A0<color=#E29D3B>5</color> ").And.EndsWith(
                $"({UIColor.SetColorHtml(UIColor.Color.RED, "3")})").And.Not.Contain("\n"));
        ClanResearchScript.OutIngredients(out var mods, out var items);
        // Both researches ask for mod 12, yet Single holds because the list names it once.
        Assert.That((mods.Single(), items.Count, passive.IsPassive(), second.IsPassive()),
            Is.EqualTo((12, 0, true, false)));
    }

    [Test]
    public void Daily_missions_count_battles_and_a_weekly_mission_lists_its_giver_once()
    {
        SetTable("mission", "1,0,100,0", "11,10,5,2000", "32,30,3,5000");
        SetTable("world_mission", "7,2,10,1,0,0");
        MissionScript.INIT();
        WorldMissionScript.INIT();
        // The first four numbers are the mission ids of slots 0 to 3, the last four their states.
        // Id 99 is not in the table, which gives slot 3 the value -1.
        Record.UpdateMission(1, 11, 32, 99, 0, 2, 0, 1);
        User.UpdateBalls(100, 0);
        Record.SetDailyWorld(4, 4);
        Assert.That(Enumerable.Range(0, 4).Select(Record.GetMissionValue), Is.EqualTo(new[] { 100, 4, 0, -1 }));
        // Slot 0 has 100 of 100 and state 0, so its reward is waiting. Slot 1 has 4 of 5, but its
        // state 2 already counts as completed, as does state 1 in slot 3.
        Assert.That(Enumerable.Range(0, 4).Select(Record.IsMissionReward),
            Is.EqualTo(new[] { true, false, false, false }));
        Assert.That(Enumerable.Range(0, 4).Select(Record.IsCompletedMission),
            Is.EqualTo(new[] { false, true, false, true }));

        Record.UpdateWorldMission(0, new WorldMission { i = 7, c = 9 });
        // The second argument is the new count. Going from 9 to 10 reaches the goal of 10 and
        // returns the giver; slot 1 has no mission and returns NONE.
        Assert.That((Record.GetCompleteWorldMissionNPC(0, 10), Record.GetCompleteWorldMissionNPC(1, 10)),
            Is.EqualTo((WorldMissionScript.Npc.ANN, WorldMissionScript.Npc.NONE)));
        Record.UpdateWorldMission(new WorldMission { i = 7, c = 10 });
        // The stored count is already 10, so going on to 11 does not report the giver again.
        Assert.That(Record.GetCompleteWorldMissionNPC(0, 11), Is.EqualTo(WorldMissionScript.Npc.NONE));
    }

    [Test]
    public void Grades_decryptions_and_weekly_attendance_are_found_by_index()
    {
        // Rank names that are not known, such as "?" and "none", count as cleared.
        Assert.That(
            (Record.IsClearSummonRank(9400, "?"), Record.IsClearSummonRank(9400, "E"), Record.IsClearLeagueRank("none"),
                Record.IsClearConquestRank("D")),
            Is.EqualTo((true, false, true, false)));
        var steps = Enumerable.Range(0, 5).Select(value => new AttendaceWeekReward { value = value }).ToArray();
        // The five rewards repeat by attendance count, with index (count - 1) % 5: day 5 gives 4
        // and day 6 starts again at 0.
        Assert.That(new[] { 1, 5, 6, 10 }.Select(count =>
        {
            Record.UpdateAttendance(1, true, count, steps);
            return Record.GetWeekReward().value;
        }), Is.EqualTo(new[] { 0, 4, 0, 4 }));

        // These mods have the ranks 1 to 3.
        foreach (int mod in new[] { 2, 3, 4 }) Record.UpdateDecryptionMod(mod, mod * 100);
        Assert.That((Record.TombstoneDecryptionLegendaryID, Record.TombstoneDecryptionSuperTime),
            Is.EqualTo((3, 400L)));
        // The argument is a rank, not a mod id: 3 clears the super mod 4, while the legendary mod,
        // whose id happens to be 3, stays.
        Record.RemoveDecryptionMod(3);
        Assert.That((Record.TombstoneDecryptionLegendaryID, Record.TombstoneDecryptionSuperID), Is.EqualTo((3, 0)));
    }

    sealed class OneTutorial(Func<int> completed) : TutorialService
    {
        /// <summary>
        /// Exactly one tutorial is complete at a time, the one whose number the delegate returns at
        /// that moment.
        /// </summary>
        public override bool IsComplete(TutorialScript.SORT sort) => (int)sort == completed();
    }
}
