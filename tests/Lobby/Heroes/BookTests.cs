/*
 * Tests the book of heroes through its screens: the hero pages, the reviews with votes and
 * deletion, copying equipment or a whole line-up from a review, and the statistics. Most steps
 * follow the same path: enter a view, wait until it has stopped changing, tap, and wait for the
 * server's data to fill the rows. Some tests write to the server's database directly and then sign
 * in again, because the client learns of such changes only at login. Arrive waits for a view and
 * Answer for a popup, while ComeAs changes the player.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The book of heroes: its pages, comments, and copying the equipment of other players.</summary>
public sealed class BookTests : AccountBed
{
    /// <summary>
    /// Looked up at each use, so a view that was built anew is found as well.
    /// </summary>
    static BookView Book => UIViewManager.Instance.GetUIView(View.book)!.Object.Get<BookView>()!;

    [SetUp]
    public Task Register() => Begin();

    [Test]
    public void Every_hero_has_a_page_in_the_book_and_the_way_back_leads_to_its_entry()
    {
        EnterView(View.main);
        Tap("Book");
        Until(() => UIViewManager.Instance.NowView() == View.book && !UIViewManager.Instance.IsChangingView(),
            "the book");
        // The first pass loads what the pages need, so that the measurements below see only what a
        // repetition adds.
        Leaf();
        // The game's background work can need memory in between, but not each time.
        Assert.That(Enumerable.Range(0, 3).Any(_ => Growth(Leaf) < 1_000_000),
            "opening all pages again uses no more memory");
        Until(() => HeroData.HEROES_LIST[0].WorldCountFromServer > 0, "the number of battles");

        // When the book was opened for one hero, Back leads to the view from which it was opened.
        var dressed = SkinScript.skinScripts[0];
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView(), "the main view again");
        // Here the hero and one of its skins are named in advance, so the list of heroes is
        // skipped.
        UIViewManager.Instance.PushView(View.book,
            BookView.BuildInitData(dressed.HeroID, showCommentView: true, dressed.ID));
        Until(() => !UIViewManager.Instance.IsChangingView(), "the hero's page");
        // The name shown is that of the skin and not the hero's plain name.
        Assert.That(Book.HeroInfoView.HeroLineupPanel.HeroName.Text,
            Is.EqualTo(UIColor.OnPaper(dressed.GetNameWithColor())));
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain(), "the main view");
    }

    /// <summary>
    /// Collects garbage before and after, so only objects that are still referenced count. The
    /// result can be negative.
    /// </summary>
    static long Growth(Action action)
    {
        long before = GC.GetTotalMemory(forceFullCollection: true);
        action();
        return GC.GetTotalMemory(forceFullCollection: true) - before;
    }

    void Leaf()
    {
        foreach (var hero in HeroData.HEROES_LIST)
        {
            // The list must hide behind the page, and after Back the entry of just this hero must
            // be marked.
            Tap(hero.UNIT_SCRIPT.template);
            Assert.That((Book.ListView.Active, Book.HeroInfoView.HeroLineupPanel.HeroName.DisplayedText),
                Is.EqualTo((false, hero.UNIT_SCRIPT.name)));
            Tap("BackButton");
            Assert.That((Book.ListView.Active, Marked()), Is.EqualTo((true, hero.UNIT_SCRIPT.template)));
        }
    }

    [Test]
    public void Reviews_can_be_rated_written_and_deleted()
    {
        ChangeAndSignIn("'$.Heroes[0].r', 50, '$.Heroes[0].t', 50");
        // First throws if no owned hero has this rank, so the change above must have reached the
        // client.
        int hero = HeroData.HEROES_LIST.First(one => one is { IsOwn: true, Rank: 50 }).ID;
        EnterView(View.book, BookView.BuildInitData(hero, showCommentView: false, 0));
        // Gives null as long as the row doesn't exist. The tests call it again at each step,
        // because the rows are rebuilt when the comments change.
        BookHeroInfoComment? Note(int row) =>
            Book.HeroInfoView.HeroCommentPanel.UserCommentScrollView.RowOf(row)?.Get<BookHeroInfoComment>();
        Until(() => Note(0) != null, "the comments");
        Assert.That(Book.HeroInfoView.SelectedHeroData!.Rank, Is.GreaterThanOrEqualTo(50),
            "the player's own hero is shown");
        // Nickname and votes of the first comment serve as the reference for all later steps.
        string best = Note(0)!.Nickname.Text, votes = Note(0)!.UpCount.Text;
        // With 12 votes, the first click gives 13, a click on Down changes nothing while the vote
        // stands, and a second click on Up goes back to 12.
        Ui.Click(Note(0)!, "OnClickUp");
        Until(() => Note(0)!.RecommendUp.Active, "the vote");
        Ui.Click(Note(0)!, "OnClickDown");
        Assert.That(Note(0)!.UpCount.Text,
            Is.EqualTo($"{int.Parse(votes, System.Globalization.CultureInfo.InvariantCulture) + 1}"));
        Ui.Click(Note(0)!, "OnClickUp");
        Until(() => !Note(0)!.RecommendUp.Active, "the vote is withdrawn");
        Assert.That((Note(0)!.UpCount.Text, Note(0)!.DownCount.Text), Is.EqualTo((votes, Note(0)!.DownCount.Text)));

        Tap("CommentRegisterButton");
        var sheet = UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.BOOK_COMMENT_REGIST)!;
        var words = sheet.Get<BookCommentRegisterPopup>()!.CommentText;
        Until(() => sheet.Get<BookCommentRegisterPopup>()!.BestCommentWriter.Text.Contains(best),
            "the best comment as an example");
        // Too short to be accepted. The back key then closes the message about it, and the form
        // must remain with its text.
        words.Text = "abc";
        Tap("Sheet/Yes");
        PopupManager.Instance.ClosePopup();
        Assert.That((sheet.Active, words.Text), Is.EqualTo((true, "abc")), "a too short text stays in the form");
        // The tag and the placeholder must come back as plain characters, neither applied nor
        // filled in. The 100 characters make the comment long enough for its detail button.
        words.Text = "<color=red>{0} " + string.Concat(Enumerable.Repeat("字", 100));
        Tap("Sheet/Yes");
        // The player's own comment is put first and carries a special name, by which it is
        // recognized.
        Until(() => Note(0) is { } first && first.Nickname.Text == Lang.Format("REVIEW_OWN", "Ada"),
            "the own comment comes first");
        Assert.That(
            (Note(0)!.Comment.Text.StartsWith("<color=red>{0} 字", StringComparison.Ordinal),
                Note(0)!.DetailButton.Active,
                Note(0)!.DeleteButton.Active),
            Is.EqualTo((true, true, true)));
        Until(() => !sheet.Active, "the form is closed", step: 0.1f);
        PopupManager.Instance.ClosePopup();
        // Opens the whole text as a popup of its own, which the back key must find.
        Ui.Click(Note(0)!, "OnClickDetailButton");
        Seconds(0.3f);
        Assert.That(PopupManager.Instance.ClosePopup(), "the back key closes the whole comment");

        EnterView(View.book);
        Tap("Ribbons/MyComment");
        Until(() => Book.MyView.HeroScrollRect.RowOf(0) != null, "the own comments");
        // A row in the list of own comments leads to the page of the hero it is about.
        Ui.Click(Book.MyView.HeroScrollRect.RowOf(0)!);
        Until(() => Note(0) is { DeleteButton.Active: true }, "the hero's page");
        Ui.Click(Note(0)!, "OnClickDelete");
        Seconds(0.5f);
        Ui.Click("Answers/Yes");
        // The comment that was first at the beginning is first again.
        Until(() => Note(0) is { } first && first.Nickname.Text == best, "the comment is deleted");
        PopupManager.Instance.ClosePopup();
        Tap("BackButton");
        Until(() => Book.MyView.HeroScrollRect.RowOf(0) == null && Book.MyView.NotEnoughData.Active,
            "the deleted comment isn't listed any more", realSeconds: 5);
    }

    /// <summary>
    /// The new review moves all others down by one row. If the second page were counted from the
    /// top, it would begin with the last review of the first page.
    /// </summary>
    [Test]
    public void Review_is_listed_once_although_a_newer_one_was_written_before_the_next_page()
    {
        const int RedHood = 46;
        EnterView(View.book, BookView.BuildInitData(RedHood, showCommentView: false, 0));
        var panel = Book.HeroInfoView.HeroCommentPanel;
        var list = panel.UserCommentScrollView;
        panel.OnClickNewRegister();
        Until(() => list.RowOf(0) != null, "the first page");
        // Writes past the client, in the name of a bot, after the first page was loaded. The store
        // is closed again before the game goes on.
        using (var store = new Fablemarch.Server.AccountStore(Accounts))
        {
            long writer = -Fablemarch.Server.GameContent.Find().Bots.All[0].id;
            store.RunTransaction(() => store.Reviews.Write(
                new(0, writer, Time.GetUtcNow().UtcDateTime, "Stands well in front", [new() { id = RedHood }])));
        }
        // Keyed by row, because only rows near the visible part exist and the whole list has to be
        // gathered while scrolling.
        var notes = new SortedDictionary<int, string>();
        for (int step = 0; step <= 20; step++) // At the end, the second page arrives.
        {
            // Scrolls down in ten steps of 0.1 and then stays at the end for ten more, which gives
            // the second page time to arrive.
            list.Area.RelativeOffset = new(0, MathF.Min(step / 10f, 1));
            SecondsOnline(0.1f);
            for (int row = 0; row < 20; row++)
                if (list.RowOf(row)?.Get<BookHeroInfoComment>() is { } note)
                    notes[row] = $"{note.Nickname.Text}: {note.Comment.Text}";
        }
        // More than ten rows prove that the second page has come, and a repeated review would
        // break the uniqueness.
        Assert.That(notes.Values, Has.Count.GreaterThan(10).And.Unique);
    }

    [Test]
    public void Equipment_from_a_review_can_be_copied_in_one_step()
    {
        const int RedHood = 46;
        // The first login makes sure that the account is there, Fill adds mods and items to its
        // stored state, and the second login loads them.
        ComeAs("찹쌀떡");
        Fill("찹쌀떡");
        ComeAs("찹쌀떡");
        Tap("Book");
        Arrive(View.book);
        Tap("redhood");
        Seconds(0.5f);
        Tap("CommentInfoButton");
        var notes = Book.HeroInfoView.HeroCommentPanel;
        Until(() => notes.UserCommentScrollView.RowOf(1) != null, "the comments");
        Ui.Click(notes.UserCommentScrollView.RowOf(1)!.Get<BookHeroInfoComment>()!, "OnClickComment");
        // Copies the numbers into a new array, so that later changes to the shown hero can't alter
        // what is expected.
        int[] copied = [.. Book.HeroInfoView.SelectedHeroData!.ModID];
        int weapon = Book.HeroInfoView.SelectedHeroData.Item!.ID;
        // The tooltip appears while the pointer is held down on the slot, so it is checked before
        // the release.
        Ui.Pointer.Down(Loop.Scenes.Find("HeroCommentPanel/Setup/ItemSlot")!.Get<Rect>()!.ScreenBox().Center);
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Find("HeroCommentPanel/ToolTip")!.GetBelow<Label>()?.Text,
            Does.Contain(ItemScript.GET(weapon)!.GetName()));
        Ui.Pointer.Up(Ui.Pointer.At);
        var own = HeroData.GET(RedHood)!;
        // Otherwise the comparison after copying would prove nothing.
        Assert.That(copied, Is.Not.EqualTo(own.ModID), "the other equipment differs");
        // The line-up with its equipment, as the log of a battle records it first.
        string March() =>
            LineupLogText.Write(
                LineupLogText.Of(LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)!));
        string before = March();
        // This just remembers the review's equipment; the hero changes only when it is applied
        // further below.
        Tap("HeroScanButton");
        Answer(_ => Ui.Click("Answers/Ok"));
        Tap("ScanInfoButton");
        Until(() => notes.ScanComment.Object.Active, "the comment of the copied equipment");
        Tap("HeroInfoButton");

        UIViewManager.Instance.GoView(View.hero,
            HeroBookView.BuildInitData(RedHood, LineupManager.KIND.MAX, main_to_hero: false));
        Arrive(View.hero);
        Seconds(1);
        Tap("Friend/ScanInfoButton");
        var slot = Loop.Scenes.Find("ScanInfoButtonPanel/Setup/ItemSlot")!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(slot);
        Seconds(0.5f);
        Assert.That(Loop.Scenes.Find("ScanInfoButtonPanel/ToolTip")!.GetBelow<Label>()?.Text,
            Does.Contain(ItemScript.GET(weapon)!.GetName()));
        Ui.Pointer.Up(slot);
        Tap("ScanInfoButtonPanel/Apply");
        Answer(_ => Ui.Click("Answers/Yes"));
        Answer(_ => Ui.Click("Answers/Yes")); // The game asks again because the equipment that is replaced is valuable.
        Until(() => Loop.Scenes.Get<PopupMessage>()?.Desc!.Text == Lang.MSG("SCAN_APPLY_OK"),
            "a popup: the equipment is copied", step: 0.1f);
        // The variable own was fetched before the copy, so the client's hero has been changed in
        // place.
        Assert.That((own.ModID, own.Item!.ID), Is.EqualTo((copied, weapon)));
        string marched = March();
        Assert.That(marched, Is.Not.EqualTo(before));

        // Loads everything from the server again, which shows that the equipment was stored and
        // that the line-up uses it.
        ComeAs("찹쌀떡");
        Assert.That((HeroData.GET(RedHood)!.ModID, HeroData.GET(RedHood)!.Item!.ID), Is.EqualTo((copied, weapon)));
        Assert.That(March(), Is.EqualTo(marched));
    }

    [Test]
    public void Lineup_can_be_viewed_reviewed_and_copied_and_the_copy_ends_with_its_review()
    {
        // The order in which the page shows the heroes, from left to right.
        int[] lineup = [7, 28, 46, 10, 11];
        ComeAs("찹쌀떡");
        // The same five heroes in reverse must lead to the same comments.
        UIViewManager.Instance.PushView(View.book, BookView.BuildInitData([11, 10, 46, 28, 7], showCommentView: false));
        Arrive(View.book);
        var panel = Book.HeroInfoView.HeroCommentPanel;
        BookHeroInfoComment? Note(int row) => panel.UserCommentScrollView.RowOf(row)?.Get<BookHeroInfoComment>();
        Until(() => Note(0) != null, "the comments, whatever the order of the heroes");
        Assert.That(Book.HeroInfoView.SelectedHeroData!.ID, Is.EqualTo(46), "the hero in the middle is shown");
        Tap("RightHeroButton");
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(10));
        // A drag of 99 is too short and one of 101 moves on by one hero, so the limit lies between
        // them. Dragging to the left shows the hero on the right.
        Ui.Drag("LineupCarousel/Heroes", new(-99, 0));
        Seconds(0.5f);
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(10), "a short drag changes nothing");
        Ui.Drag("LineupCarousel/Heroes", new(-101, 0));
        Seconds(0.5f);
        // 11 is the last of the five, so there is no button to go further.
        Assert.That((Book.HeroInfoView.SelectedHeroData.ID, Loop.Scenes.Find("RightHeroButton")!.Active),
            Is.EqualTo((11, false)));
        Ui.Drag("LineupCarousel/Heroes", new(101, 0));
        Seconds(0.5f);
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(10), "back");
        Tap("LineupCarousel/SelectFormation");
        // The first cell belongs to hero 7, the leftmost.
        Tap("FormationPanel/Cells/0");
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(7));

        Tap("CommentRegisterButton");
        Loop.Scenes.Get<BookCommentRegisterPopup>()!.CommentText.Text = "<b>{0}</b> Five of us.";
        Tap("Sheet/Yes");
        Answer(_ => Ui.Click("Answers/Ok"));
        Until(() => Note(0) is { } first && first.Comment.DisplayedText == "<b>{0}</b> Five of us.",
            "the own comment comes first", step: 0.1f);
        // A form that no longer exists gives null, which counts as closed too.
        Until(() => !Loop.Scenes.Get<BookCommentRegisterPopup>()?.Object.Active ?? true, "the form is closed",
            step: 0.1f);
        Tap("HeroScanButton");
        Answer(_ => Ui.Click("Answers/Ok"));
        // The remembered copy is found by the heroes of the line-up.
        Assert.That(RecordManager.Instance.GetScanInfo(lineup), Is.Not.Null);
        Ui.Click(Note(0)!, "OnClickDelete");
        Answer(_ => Ui.Click("Answers/Yes"));
        Answer(_ => Ui.Click("Answers/Ok"));
        // The copy is looked up again here; since its review is gone, a message comes instead, and
        // the copy is dropped.
        Tap("ScanInfoButton");
        Answer(_ => Ui.Click("Answers/Ok"));
        Assert.That(RecordManager.Instance.GetScanInfo(lineup), Is.Null, "a deleted comment can't be copied any more");
    }

    [Test]
    public void Review_from_the_hero_screen_stores_the_formation_of_the_lineup_that_is_shown()
    {
        // The stored line-ups are indexed by this number.
        const int Defence = (int)LineupManager.KIND.DEFENCE;
        Change(account =>
        {
            foreach (var hero in account.Heroes) (hero.r, hero.t) = (50, 50);
            // The formation is set in the first slot of the defence line-up, which must also be
            // listed among the player's own ones. The login below brings both to the client.
            account.Lineups[Defence].formation[0] = "30,31,32,33,34";
            account.OwnLineups.Add(Fablemarch.Server.Account.LineupNumber(Defence, 0));
        });
        DiscardDataAndSignIn();
        EnterView(View.hero);
        // Switches the hero screen to the defence line-up, whose formation the review must take
        // over.
        Loop.Scenes.Get<HeroBookView>()!.HeroList.OnClickLineup(LineupManager.KIND.DEFENCE);
        Seconds(0.5f);
        Tap("Friend/RegisterCommentButton");
        Loop.Scenes.Get<BookCommentRegisterPopup>()!.CommentText.Text = "All stand behind.";
        Tap("Sheet/Yes");
        Answer(_ => Ui.Click("Answers/No"));
        // The review is read from the database, since the screen wouldn't reveal which formation
        // was stored.
        using var store = new Fablemarch.Server.AccountStore(Accounts);
        Assert.That(store.RunTransaction(() => store.Reviews.Of(store.ByNickname("ada")!.Id))[0].Formation,
            Is.EqualTo(FormationCode.Encode([30, 31, 32, 33, 34])));
    }

    [Test]
    public void Statistics_can_be_filtered_and_sorted_and_lead_to_hero_pages_and_back()
    {
        ComeAs("찹쌀떡");
        Tap("Book");
        Arrive(View.book);
        var tables = Book.AnanlyticsView;
        foreach (string ribbon in (string[])["World", "League", "Defence", "Summon", "Conquest"])
        {
            Tap($"Ribbons/{ribbon}");
            // A category may have no data, so the notice about it counts as an answer too.
            Until(() => tables.HeroScrollRect.RowOf(0) != null || tables.NotEnoughData.Active, ribbon);
        }
        // The ribbon must exist and be hidden; if it were missing, null would fail the check.
        Assert.That(Loop.Scenes.Find("Ribbons/Competition")?.ActiveInScene, Is.False, "no statistics without battles");
        Tap("Ribbons/World");
        // Goes further than there are stages, to show that the choice stops at the last one and
        // doesn't start over.
        for (int i = 0; i < 16; i++) Tap("Category1Panel/Next");
        Assert.That(tables.Category1Panel.Get<Label>("Category1")!.Text,
            Is.EqualTo(StageDataScript.GET_LIST()[^1].Name), "the last stage stays selected");
        Tap("HeroPanel/Headers/GiveDamage");
        // Before sorting, the first row may have no damage, so a value other than 0 shows that the
        // sorted rows have come.
        Until(() => tables.HeroScrollRect.RowOf(0) is { } first && first.Get<Label>("GiveDamage")!.Text != "0",
            "the heroes, sorted by damage");
        Tap("CategoryLineup");
        Until(() => tables.LineupScrollRect.RowOf(0) != null, "the line-ups");
        Assert.That(
            ((string[])["Comment", "Use", "Win"]).Where(one =>
                tables.LineupScrollRect.RowOf(0)!.Get<Label>(one)!.Color == Ui.Palette["red"]),
                Is.EqualTo(new[] { "Use" }), "the sorted column is highlighted");
        Ui.Click(tables.LineupScrollRect.RowOf(0)!);
        Seconds(0.5f);
        Assert.That(Book.HeroInfoView.LineupCarousel.Object.ActiveInScene);
        Tap("BackButton");
        // Back returns to the statistics with the line-ups still selected, and not to the table of
        // heroes.
        Assert.That((tables.Object.ActiveInScene, tables.LineupPanel.Active), Is.EqualTo((true, true)));
        Seconds(0.5f);
        Tap("Ribbons/MyComment");
        Until(() => Book.MyView.NotEnoughData.Active, "the empty list of own comments");
        // Equal values share a rank and the next one skips: 90, 90, 70 gives 1, 1, 3.
        Assert.That(BookAnalyticsView.Ranks([90, 90, 70]), Is.EqualTo(new[] { 1, 1, 3 }));
    }

    /// <summary>
    /// Destroys the managers that hold the previous player's data before signing in, so nothing of
    /// it is carried over.
    /// </summary>
    void ComeAs(string nickname)
    {
        foreach (Component manager in new Component[] { RecordManager.Instance, LineupManager.Instance,
            UserRecord.Instance, UserData.Instance })
            manager.Object.DestroyNow();
        SignInAs(nickname);
        EnterView(View.main);
    }

    /// <summary>Gives the player enough of each mod and item.</summary>
    static void Fill(string nickname)
    {
        var content = Fablemarch.Server.GameContent.Find();
        // Opens the server's database file directly. A client that is signed in doesn't notice, so
        // the caller has to sign in again.
        using var store = new Fablemarch.Server.AccountStore(Path.Combine(FileInOutput.Folder, "accounts.db"));
        store.RunTransaction(() =>
        {
            var account = store.ByNickname(nickname)!;
            foreach (int id in content.ModRanks.Keys) account.Mods.Put(id, 50);
            foreach (int id in content.Items.Keys) account.Items.Put(id, 50);
            return account;
        });
    }

    /// <summary>
    /// The view is reported as current while it is still changing, so both conditions are needed
    /// before tapping.
    /// </summary>
    void Arrive(View view) =>
        Until(() => UIViewManager.Instance.NowView() == view && !UIViewManager.Instance.IsChangingView(),
            $"the screen {view}", step: 0.1f);

    /// <summary>
    /// The pauses let a popup finish appearing and disappearing. Without the second one, two calls
    /// in a row could both meet the same popup.
    /// </summary>
    void Answer(Action<PopupMessage> answer)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Destroyed: false }, "a popup", step: 0.1f);
        Seconds(0.5f);
        answer(Loop.Scenes.Get<PopupMessage>()!);
        Seconds(0.5f);
    }

    /// <summary>
    /// Joins the names of all marked entries, so a second mark left behind makes the result differ
    /// from a single name.
    /// </summary>
    static string Marked()
    {
        var stamps = new List<BookHeroCell>();
        Book.ListView.CollectBelow(stamps);
        return string.Join(' ',
            stamps.Where(stamp => stamp.HeroFace.Object.Find("Border")!.Active).Select(stamp => stamp.Object.Name));
    }
}
