/*
 * Checks what RecordManager keeps on the device: reward history, marks for new and locked things,
 * notices, battle events and scanned opponents. SignIn fixes the clock and the player and then
 * calls loginComplete, which loads the stored records; tests call it again to see what has
 * survived. The last tests use no stored records but check the texts that Record and
 * RewardSourceText make from a reward's source and a stage's progress.
 */
using static Fablemarch.Game.RecordManager;
using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Tests;

public sealed class RecordTests : GameBed
{
    static RecordManager Records => RecordManager.Instance;

    [SetUp]
    public void SignIn()
    {
        // The age of notices is measured against this time, so the dates in the tests are chosen
        // around it.
        Loop.Clock.Utc = new(2030, 5, 20, 12, 0, 0, DateTimeKind.Utc);
        // Server and nickname must be set before loginComplete, because the records are stored per
        // player: the old file name used in the migration test contains this server name.
        SettingManager.Instance.settingData.server = "abc";
        UserData.Instance.Nickname = "ab";
        Records.loginComplete();
    }

    [Test]
    public void Reward_is_added_to_the_history_and_new_items_are_marked()
    {
        // A reward without content leaves no entry, which is why the history below has a single
        // one.
        Records.ItemGet(RewardPlace.World, new AddResourceData(), "", true);
        Records.ItemGet(RewardPlace.World,
            new AddResourceData().AddSkin(5).AddSpray(12, 2).AddSpray(30).AddBanner(3).AddGold(500), "1,4", true);
        var entry = Records.History.Single();
        // The entry has its own order: gold comes first although it was added last. Things given
        // without a count have count 1.
        Assert.That(entry.itemInfo.Select(item => (item.kind, item.id, item.count)),
            Is.EqualTo(
                new[] { (Kind.Gold, 0, 500), (Kind.Skin, 5, 1), (Kind.Spray, 12, 2), (Kind.Spray, 30, 1),
                    (Kind.Banner, 3, 1) }));
        Assert.That(entry.date, Is.EqualTo(Loop.Clock.Utc.ToLocalTime()).Within(TimeSpan.FromSeconds(1)));
        // Clearing the list in memory saves nothing, so the new login must bring both marks back
        // from the file. Two copies of spray 12 make one mark, hence 2 with spray 30.
        Records.GetNewItemList(Kind.Spray)!.Clear();
        Records.Object.DestroyNow(); // As if the game were closed and started again.
        Records.loginComplete();
        Assert.That(
            (Records.GetNewItemCount(Kind.Spray), Records.isKindNew(Kind.Skin), Records.isKindNew(Kind.Banner),
                Records.isKindNew(Kind.Gold)), Is.EqualTo((2, true, false, false)));
    }

    /// <summary>The player may close the window at any moment.</summary>
    [Test]
    public void Each_mark_and_choice_is_saved_at_once()
    {
        // The reward puts a skin and a spray into the records, which the lock changes below refer
        // to.
        Records.ItemGet(RewardPlace.World, new AddResourceData().AddSkin(5).AddSpray(12), "1,4", recoedSave: true);
        CheckRecordsAreSaved();
        foreach (int number in (int[])[1, 2, 3]) Records.AddNoticeTitle(number, "news", "2030-05-20 08:00:00");
        // The order of the changes matters, as each must find something to change: a skin is
        // unlocked only after it was locked, and marks are removed only after they were set. A
        // change without effect would leave the files equal and fail the test.
        var hero = new ScanHeroData(3, 0, 0, 0, 0, 0, 0);
        (string What, Action Change)[] changes =
        [
            ("the first notice is read", () => Records.SetNoticeRead(1)),
            ("the second notice is removed", () => Records.RemoveNoticeData(2)),
            ("a note is read", Records.ReadSparkNote), ("another note is read", Records.ReadKoreaNotice),
            ("all notices are old", () => Records.CheckOldNotice([9])),
            ("a thing is locked", () => Records.SetLock(Kind.Skin, 5, true)),
            ("another thing is locked", () => Records.SetLock(Kind.Spray, 12, true)),
            ("a thing is unlocked", () => Records.SetLock(Kind.Skin, 5, false)),
            ("a battle has begun", () => Records.PlayEvent(EventRecordKind.DEFENCE_ROUND_START, 7)),
            ("a lineup is analysed", () => Records.SetAnalysis("Bob", [new()])),
            ("a hero is marked", () => Records.SetScanInfo("Bob", 1, "", 0, hero)),
            ("a lineup is marked", () => Records.SetScanInfo("Bob", 1, "", 0, [hero, hero], 2)),
            ("the hero's mark is removed", () => Records.RemoveScanInfo(3)),
            ("the lineup's mark is removed", () => Records.RemoveScanInfo([3, 3])),
        ];
        // The files are compared right after each change, without advancing the game, so a save
        // put off to a later frame would be noticed.
        foreach (var (what, change) in changes)
        {
            string before = Saved();
            change();
            Assert.That(Saved(), Is.Not.EqualTo(before), what);
            CheckRecordsAreSaved();
        }

        // Joins the text of all files in the folder, so a change counts no matter which file it
        // goes to. Sorting by name keeps the text independent of the order in which the system
        // lists the files.
        static string Saved() =>
            string.Concat(Directory.GetFiles(FileInOutput.Folder).Order().Select(File.ReadAllText));
    }

    [Test]
    public void History_keeps_only_the_newest_entries()
    {
        // The gold amount numbers the entries. Of 1001, the newest 999 stay, so 1 and 2 are
        // dropped and the list runs from 3 to 1001. Only the last call asks for a save.
        for (int i = 1; i <= 1001; i++)
            Records.ItemGet(RewardPlace.Ball, new AddResourceData().AddGold(i), "", i == 1001);
        Assert.That(
            (Records.History.Count, Records.History[0].itemInfo[0].count, Records.History[^1].itemInfo[0].count),
            Is.EqualTo((999, 3, 1001)));
    }

    [Test]
    public void Records_of_older_versions_are_taken_over()
    {
        // The position in this array is the event kind. The second file has an event list too,
        // with 7, but the value 4 from this file must win.
        FileInOutput.writeStringToFile("[4,1,0]", "RC1abcYWI=3");
        // The position in the outer lists is the item kind: 6 for skins, 8 for sprays. Null stands
        // for a kind without entries, and the repeated 9 must do no harm.
        FileInOutput.writeStringToFile(
            """{"newCheckList":[null,null,null,null,null,null,[8]],"lockList":[null,null,null,null,null,null,null,null,[9,9]],"eventRecordList":[7]}""", "RC711094253");
        Records.loginComplete();
        Assert.That(
            (Records.GetPlayEvent(EventRecordKind.DEFENCE_ROUND_START), Records.IsNewItem(Kind.Skin, 8),
                Records.IsLockItem(Kind.Spray, 9)), Is.EqualTo((4, true, true)));
        Assert.That(FileInOutput.readStringFromFile("RC2110942533"), Is.Null,
            "the new file is written at the first change");
        // The first change writes all events to the new file, including the 4 and 1 taken over
        // from the old one.
        Records.PlayEvent(EventRecordKind.LEAGUE_BEFORE_RANK, 6);
        Assert.That(FileInOutput.readStringFromFile("RC2110942533"), Is.EqualTo("[4,1,6]"));
    }

    [Test]
    public void Lineups_are_equal_in_any_order()
    {
        // Both calls name the same five heroes, so the second replaces the first. After one
        // removal nothing may be found, which shows that no second entry was kept.
        Records.SetScanInfo("Bob", 1, "", 0, Heroes(5, 4, 3, 2, 1), 2);
        Records.SetScanInfo("Eve", 2, "", 0, Heroes(1, 2, 3, 4, 5), 3);
        Assert.That(Records.GetScanInfo([3, 1, 2, 5, 4])?.nickname, Is.EqualTo("Eve"));
        Records.RemoveScanInfo([5, 4, 3, 2, 1]);
        Assert.That(Records.GetScanInfo([1, 2, 3, 4, 5]), Is.Null);

        static ScanHeroData[] Heroes(params int[] ids) => [.. ids.Select(id => new ScanHeroData(id, 0, 0, 0, 0, 0, 0))];
    }

    [Test]
    public void Notices_are_unread_for_two_weeks_and_sorted_newest_first()
    {
        // Seen from the clock at noon on 20 May, this notice is 16 days old and left out. The next
        // is exactly 14 days old and still counts.
        Records.AddNoticeTitle(3, "old", "2030-05-04 12:00:00");
        Records.AddNoticeTitle(4, "still", "2030-05-06 12:00:00");
        Records.AddNoticeTitle(6, "new", "2030-05-20 08:00:00");
        Assert.That(Records.GetNoticeDataList().Select(notice => notice.number), Is.EqualTo(new[] { 6, 4 }));
        Records.SetNoticeRead(6);
        Records.ReadSparkNote();
        // Loading the records again shows that the read marks were stored and not only held in
        // memory.
        Records.loginComplete();
        Assert.That(
            (Records.GetNewestNoticeNumber(), Records.isNoticeRead(6), Records.isNoticeRead(4),
                Records.isReadSparkNote(), Records.isReadKoreaNotice()), Is.EqualTo((6, true, false, true, false)));
        // One number shared with the stored notices is enough: 6 stays the newest although it is
        // not in the list. With [9] nothing is shared, and the newest number becomes 0.
        Records.CheckOldNotice([4, 9]);
        Assert.That(Records.GetNewestNoticeNumber(), Is.EqualTo(6));
        Records.CheckOldNotice([9]);
        Assert.That(Records.GetNewestNoticeNumber(), Is.Zero);
    }

    [Test]
    public void Every_reward_source_has_texts_in_every_language()
    {
        UIDataManager.Instance.Init();
        foreach (string language in Texts.Languages)
        {
            InterfaceLanguage.Get(Loop).SetLanguage(language);
            foreach (var place in Enum.GetValues<RewardPlace>().Where(place => place != RewardPlace.None))
            {
                Assert.That(Record.GET_PLACE_SPRITE(place), Is.Not.Null, $"{place}");
                // These two sources are described by a word, the others by numbers, so each gets a
                // sample of its own form.
                string title = Record.GET_PLACE_TITLE(place, "1,2"),
                    about = Record.GET_PLACE_DESC(place,
                        place is RewardPlace.ToChips or RewardPlace.Combination ? "mod" : "1,2");
                // A title of two characters would be only its brackets, and a brace left in the
                // description would be a placeholder that was not filled in.
                Assert.That((title.Length > 2, about.Contains('{')), Is.EqualTo((true, false)),
                    $"{place} in {language}: {title} {about}");
            }
        }
        // The number in a Ball source is not the amount shown: "5" appears as 1,000.
        Assert.That((Record.GET_PLACE_TITLE(RewardPlace.None, ""), Record.GET_PLACE_TITLE(RewardPlace.Ball, "5")),
            Is.EqualTo(("", $"[{Lang.MSG("PlaceBall")} x\u00A01,000]")));
    }

    [TestCase(RewardPlace.Ball, "", "[Yarn balls]", "It was inside the yarn.")]
    [TestCase(RewardPlace.Ball, "1000", "[Yarn balls x\u00A01,000]", "It was inside the yarn.")]
    [TestCase(RewardPlace.Combination, "mod", "[Four make one]", "Four became one: Bookmark.")]
    [TestCase(RewardPlace.TimeBox, "normal", "[Free Snack box]", "A bite for the road from the Yarn House.")]
    public void Letter_about_things_without_room_says_where_they_are_from(RewardPlace place, string source,
        string title, string text)
    {
        UIDataManager.Instance.Init();
        // The letter's subject is not passed on as it is. Words first turns it into the form that
        // the two text methods expect, such as "1000" for a ball of 1,000.
        string words = new Rules.MessageData { kind = (int)place, subject = source }.Words;
        Assert.That((Record.GET_PLACE_TITLE(place, words), Record.GET_PLACE_DESC(place, words)),
            Is.EqualTo((title, text)));
    }

    /// <summary>
    /// With 10 substages, reached 6 means five are done: 5 * 100 / 10 = 50. Reached 11 gives 100,
    /// and from there each step adds one, so 12 gives 101.
    /// </summary>
    [TestCase(1, 0)]
    [TestCase(6, 50)]
    [TestCase(11, 100)]
    [TestCase(12, 101)]
    public void Stage_progress_is_shown_in_percent_and_beyond_it_as_challenges(int reached, int percent) =>
        Assert.That(RewardSourceText.Progress(new StageDataScript(Cells.Blank) { SubStageCount = 10 }, reached),
            Is.EqualTo(percent));
}
