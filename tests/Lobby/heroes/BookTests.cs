/*
 * Walks through the heroes' book by tapping objects by name and waiting with Until for what the
 * screen shows next. The tests reach the pages through Book, which asks the view manager again at
 * each use. Leaf and Marked serve the first test; the other helpers bring a player in, stock his
 * account, await a screen and answer a box. ComeAs has to run again after Fill, because Fill
 * writes to the account database and not to the managers of the running game.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The book of heroes, as one leafs through it.</summary>
public sealed class BookTests : KeptBed
{
    /// <summary>
    /// Nothing is kept between calls, so a test may use it after the screens were rebuilt. It needs
    /// a book view that exists: a missing one ends in a null reference.
    /// </summary>
    static BookView Book => UIViewManager.Instance.GetUIView(View.book)!.Object.Get<BookView>()!;

    [SetUp]
    public Task Register() => Begin();

    [Test]
    public void Everybody_has_a_page_and_the_way_back_leads_to_his_stamp()
    {
        EnterView(View.main);
        Tap("Book");
        Until(() => UIViewManager.Instance.NowView() == View.book && !UIViewManager.Instance.IsChangingView(), "the book");
        // The first round comes before the measurement, so that whatever is built once already
        // counts in the baseline. The second round may then add less than 1,000,000 bytes.
        Leaf();
        long before = GC.GetTotalMemory(forceFullCollection: true);
        Leaf();
        Assert.That(GC.GetTotalMemory(forceFullCollection: true) - before, Is.LessThan(1_000_000), "leafing once more leaves nothing behind");
        Until(() => HeroData.HEROES_LIST[0].WorldCountFromServer > 0, "the footsteps");

        // Whoever comes for one hero alone goes back to where he came from.
        var dressed = SkinScript.skinScripts[0];
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView(), "the square again");
        UIViewManager.Instance.PushView(View.book, BookView.BuildInitData(dressed.HeroID, showCommentView: true, dressed.ID));
        Until(() => !UIViewManager.Instance.IsChangingView(), "his page");
        Assert.That(Book.HeroInfoView.HeroLineupPanel.HeroName.Text, Is.EqualTo(UIColor.OnPaper(dressed.GetNameWithColor())));
        // He was pushed straight onto the page from the square, so one step back must lead to the
        // square. In Leaf the same button leads to the list.
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain(), "the way back");
    }

    /// <summary>
    /// Needs the list to be in sight at the start and leaves it so after each hero. A stamp is
    /// found by the template name of its hero, and after the way back that stamp must be the one
    /// marked.
    /// </summary>
    void Leaf()
    {
        foreach (var hero in HeroData.HEROES_LIST)
        {
            Tap(hero.UNIT_SCRIPT.template);
            Assert.That((Book.ListView.Active, Book.HeroInfoView.HeroLineupPanel.HeroName.Shows), Is.EqualTo((false, hero.UNIT_SCRIPT.name)));
            Tap("BackButton");
            Assert.That((Book.ListView.Active, Marked()), Is.EqualTo((true, hero.UNIT_SCRIPT.template)));
        }
    }

    [Test]
    public void Notes_are_voted_on_written_and_rubbed_out()
    {
        Give("'$.Heroes[0].r', 50, '$.Heroes[0].t', 50");
        // First throws unless the hero raised above is owned and has exactly rank 50.
        int hero = HeroData.HEROES_LIST.First(one => one is { IsOwn: true, Rank: 50 }).ID;
        EnterView(View.book, BookView.BuildInitData(hero, showCommentView: false, 0));
        // Gives null while the row isn't there or carries no note, so the waits below can ask for
        // it before the answer has come.
        BookHeroInfoComment? Note(int row) => Book.HeroInfoView.HeroCommentPanel.UserCommentScrollView.RowOf(row)?.Get<BookHeroInfoComment>();
        Until(() => Note(0) != null, "what others have written");
        Assert.That(Book.HeroInfoView.SelectedHeroData!.Rank, Is.GreaterThanOrEqualTo(50), "the writer's own");
        // Both are read before the vote, as the later checks compare with them.
        string best = Note(0)!.Nickname.Text, votes = Note(0)!.UpCount.Text;
        Note(0)!.OnClickUp();
        Until(() => Note(0)!.RecommendUp.Active, "a vote");
        // The vote up still stands here, and the click down must not take it away: if 7 was shown
        // before, it is 8 now.
        Note(0)!.OnClickDown();
        Assert.That(Note(0)!.UpCount.Text, Is.EqualTo($"{int.Parse(votes, System.Globalization.CultureInfo.InvariantCulture) + 1}"));
        Note(0)!.OnClickUp();
        Until(() => !Note(0)!.RecommendUp.Active, "it is taken back");
        Assert.That((Note(0)!.UpCount.Text, Note(0)!.DownCount.Text), Is.EqualTo((votes, Note(0)!.DownCount.Text)));

        Tap("CommentRegisterButton");
        var sheet = UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.BOOK_COMMENT_REGIST)!;
        var words = sheet.Get<BookCommentRegisterPopup>()!.CommentText;
        Until(() => sheet.Get<BookCommentRegisterPopup>()!.BestCommentWriter.Text.Contains(best), "the model");
        words.Text = "abc";
        Tap("Sheet/Yes");
        // What is closed here must be something other than the sheet, which is checked to be
        // active afterwards with its three letters.
        PopupManager.Instance.ClosePopup();
        Assert.That((sheet.Active, words.Text), Is.EqualTo((true, "abc")), "nothing is lost for a missing letter");
        // The tag and the placeholder must come back as plain text, neither read as markup nor
        // filled in. The hundred characters make the note long enough for its detail button to
        // show.
        words.Text = "<color=red>{0} " + string.Concat(Enumerable.Repeat("字", 100));
        Tap("Sheet/Yes");
        Until(() => Note(0) is { } first && first.Nickname.Text == "Ada", "it stands above all others");
        Assert.That((Note(0)!.Comment.Text.StartsWith("<color=red>{0} 字", StringComparison.Ordinal), Note(0)!.DetailButton.Active,
            Note(0)!.DeleteButton.Active),
            Is.EqualTo((true, true, true)));
        Until(() => !sheet.Active, "the sheet is put away", step: 0.1f);
        PopupManager.Instance.ClosePopup();
        Note(0)!.OnClickDetailButton();
        Seconds(0.3f);
        // The result counts: it must be true, which tells that there was something to close.
        Assert.That(PopupManager.Instance.ClosePopup(), "the back key closes the whole note");
        Note(0)!.OnClickDelete();
        Seconds(0.5f);
        Loop.Scenes.Get<PopupMessage>()!.clickYes();
        Until(() => Note(0) is { } first && first.Nickname.Text == best, "it is gone");
    }

    [Test]
    public void A_setup_is_copied_out_of_the_book_and_put_on_in_one_go()
    {
        const int RedHood = 46;
        // The account has to be known under this nickname before Fill can look it up. The second
        // ComeAs makes the game load what Fill has written.
        ComeAs("찹쌀떡");
        Fill("찹쌀떡");
        ComeAs("찹쌀떡");
        Tap("Book");
        Arrive(View.book);
        Tap("redhood");
        Seconds(0.5f);
        Tap("CommentInfoButton");
        var notes = Book.HeroInfoView.HeroCommentPanel;
        Until(() => notes.UserCommentScrollView.RowOf(1) != null, "what others have written");
        notes.UserCommentScrollView.RowOf(1)!.Get<BookHeroInfoComment>()!.OnClickComment();
        // A new array, so that later changes to the shown hero's mods don't reach the expected
        // value.
        int[] copied = [.. Book.HeroInfoView.SelectedHeroData!.ModID];
        int weapon = Book.HeroInfoView.SelectedHeroData.Item!.ID;
        var own = HeroData.GET(RedHood)!;
        // If his own hero wore the same mods already, the copy below would prove nothing.
        Assert.That(copied, Is.Not.EqualTo(own.ModID), "worth a copy");
        // The first that a battle records.
        string March() => LineupLogText.Write(LineupLogText.Of(LineupManager.Instance.GetLineup(LineupManager.KIND.WORLD, completed: false)!));
        string before = March();
        Tap("HeroScanButton");
        Answer(box => box.clickOk());
        Tap("ScanInfoButton");
        Until(() => notes.ScanComment.Object.Active, "the note behind it");
        Tap("HeroInfoButton");

        UIViewManager.Instance.GoView(View.hero, HeroBookView.BuildInitData(RedHood, LineupManager.KIND.MAX, main_to_hero: false));
        Arrive(View.hero);
        Seconds(1);
        Tap("Friend/ScanInfoButton");
        Tap("ScanInfoButtonPanel/Apply");
        Answer(box => box.clickYes());
        Answer(box => box.clickYes()); // What he wears is worth something.
        Until(() => Loop.Scenes.Get<PopupMessage>()?.Desc!.Text == Lang.MSG("SCAN_APPLY_OK"), "the very image", step: 0.1f);
        Assert.That((own.ModID, own.Item!.ID), Is.EqualTo((copied, weapon)));
        // The text is taken from the World lineup again. That it differs shows that the new
        // equipment has reached the lineup and not just the hero's page.
        string marched = March();
        Assert.That(marched, Is.Not.EqualTo(before));

        // The managers are thrown away and loaded again, so the values below are what was saved
        // and not what the client remembered.
        ComeAs("찹쌀떡");
        Assert.That((HeroData.GET(RedHood)!.ModID, HeroData.GET(RedHood)!.Item!.ID), Is.EqualTo((copied, weapon)));
        Assert.That(March(), Is.EqualTo(marched));
    }

    [Test]
    public void A_five_is_leafed_through_written_about_and_its_copy_ends_with_the_note()
    {
        // The order in which the pages must follow each other. The view is given the same ids
        // backwards, yet it begins with 46, goes right to 10 and 11, and has 7 in cell 0.
        int[] lineup = [7, 28, 46, 10, 11];
        ComeAs("찹쌀떡");
        UIViewManager.Instance.PushView(View.book, BookView.BuildInitData([11, 10, 46, 28, 7], showCommentView: false));
        Arrive(View.book);
        var panel = Book.HeroInfoView.HeroCommentPanel;
        BookHeroInfoComment? Note(int row) => panel.UserCommentScrollView.RowOf(row)?.Get<BookHeroInfoComment>();
        Until(() => Note(0) != null, "in whatever order they are named");
        Assert.That(Book.HeroInfoView.SelectedHeroData!.ID, Is.EqualTo(46), "the one in the middle");
        Tap("RightHeroButton");
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(10));
        // A drag to the left turns to the next hero once it is long enough. The limit lies between
        // the two lengths tried: 99 leaves 10 in place, 101 leads on to 11.
        Ui.Drag("LineupCarousel/Heroes", new(-99, 0));
        Seconds(0.5f);
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(10), "too short");
        Ui.Drag("LineupCarousel/Heroes", new(-101, 0));
        Seconds(0.5f);
        // 11 is the last of the five, so the button to the right must be gone.
        Assert.That((Book.HeroInfoView.SelectedHeroData.ID, Loop.Scenes.Find("RightHeroButton")!.Active), Is.EqualTo((11, false)));
        Tap("LineupCarousel/SelectFormation");
        Tap("FormationPanel/Cells/0");
        Assert.That(Book.HeroInfoView.SelectedHeroData.ID, Is.EqualTo(7));

        Tap("CommentRegisterButton");
        Loop.Scenes.Get<BookCommentRegisterPopup>()!.CommentText.Text = "<b>{0}</b> Five of us.";
        Tap("Sheet/Yes");
        Answer(box => box.clickOk());
        Until(() => Note(0) is { } first && first.Comment.Shows == "<b>{0}</b> Five of us.", "it stands above all others", step: 0.1f);
        // A popup that no longer exists counts as put away: the negation of null stays null, and
        // ?? turns it into true.
        Until(() => !Loop.Scenes.Get<BookCommentRegisterPopup>()?.Object.Active ?? true, "the sheet is put away", step: 0.1f);
        Tap("HeroScanButton");
        Answer(box => box.clickOk());
        Assert.That(RecordManager.Instance.GetScanInfo(lineup), Is.Not.Null);
        Note(0)!.OnClickDelete();
        Answer(box => box.clickYes());
        Answer(box => box.clickOk());
        // The copy is looked for after its button was tapped and the box answered, not right after
        // the note was deleted.
        Tap("ScanInfoButton");
        Answer(box => box.clickOk());
        Assert.That(RecordManager.Instance.GetScanInfo(lineup), Is.Null, "what was rubbed out is no model any more");
    }

    [Test]
    public void The_ledger_is_read_by_place_and_order_and_leads_to_pages_and_back()
    {
        ComeAs("찹쌀떡");
        Tap("Book");
        Arrive(View.book);
        var tables = Book.AnanlyticsView;
        // Each tab must end up with either a first row or the word that there isn't enough data.
        // Without the second choice a tab without fights would run into the time limit.
        foreach (string ribbon in (string[])["World", "League", "Defence", "Summon", "Conquest"])
        {
            Tap($"Ribbons/{ribbon}");
            Until(() => tables.HeroScrollRect.RowOf(0) != null || tables.NotEnoughData.Active, ribbon);
        }
        // The ribbon has to exist and be hidden. If it weren't found, the value would be null,
        // which is not False.
        Assert.That(Loop.Scenes.Find("Ribbons/Competition")?.ActiveInScene, Is.False, "nobody has been there yet");
        Tap("Ribbons/World");
        // Sixteen taps are enough as long as the last stage is at most sixteen steps away. The
        // surplus taps check that the panel doesn't wrap round to the first.
        for (int i = 0; i < 16; i++) Tap("Category1Panel/Next");
        Assert.That(tables.Category1Panel.Get<Label>("Category1")!.Text, Is.EqualTo(StageDataScript.GET_LIST()[^1].Name), "at the last one it stays");
        Tap("HeroPanel/Headers/GiveDamage");
        Until(() => tables.HeroScrollRect.RowOf(0) is { } first && first.Get<Label>("GiveDamage")!.Text != "0", "the hardest first");
        Tap("CategoryLineup");
        Until(() => tables.LineupScrollRect.RowOf(0) != null, "fives");
        // Exactly one of the three numbers may be red, the one by which the rows are sorted.
        Assert.That(((string[])["Comment", "Use", "Win"]).Where(one => tables.LineupScrollRect.RowOf(0)!.Get<Label>(one)!.Color == Ui.Palette["red"]),
            Is.EqualTo(new[] { "Use" }), "the number that gives them their place");
        tables.LineupScrollRect.RowOf(0)!.Get<Button>()!.Tap();
        Seconds(0.5f);
        Assert.That(Book.HeroInfoView.LineupCarousel.Object.ActiveInScene);
        Tap("BackButton");
        // The way back must lead to the table of lineups and not to the first page of the book.
        Assert.That((tables.Object.ActiveInScene, tables.LineupPanel.Active), Is.EqualTo((true, true)));
        Seconds(0.5f);
        Tap("Ribbons/MyComment");
        Until(() => Book.MyView.NotEnoughData.Active, "he has written nothing");
        // Equal values share a rank and the next one skips: two at 90 are both first, so 70 is
        // third.
        Assert.That(BookAnalyticsView.Ranks([90, 90, 70]), Is.EqualTo(new[] { 1, 1, 3 }));
    }

    /// <summary>
    /// Removes the four managers first, so that nothing loaded for the player before is left when
    /// the next one signs in. It can be called for the same nickname to read his account afresh.
    /// </summary>
    void ComeAs(string nickname)
    {
        foreach (Component manager in new Component[] { RecordManager.Instance, LineupManager.Instance, UserRecord.Instance, UserData.Instance })
            manager.Object.DestroyNow();
        SignInAs(nickname);
        EnterView(View.main);
    }

    /// <summary>So many of each thing that nothing is missing.</summary>
    static void Fill(string nickname)
    {
        var content = Fablemarch.Server.GameContent.Find();
        using var store = new Fablemarch.Server.AccountStore(Path.Combine(FileInOutput.Folder, "accounts.db"));
        store.RunTransaction(() =>
        {
            // Needs an account under this nickname; none is created here.
            var account = store.ByNickname(nickname)!;
            foreach (int id in content.ModRanks.Keys) account.Mods.Put(id, 50);
            foreach (int id in content.Items.Keys) account.Items.Put(id, 50);
            return account;
        });
    }

    /// <summary>
    /// Waits for both conditions, because the manager can name the new view while the change to it
    /// is still under way.
    /// </summary>
    void Arrive(View view) =>
        Until(() => UIViewManager.Instance.NowView() == view && !UIViewManager.Instance.IsChangingView(), $"the screen {view}", step: 0.1f);

    /// <summary>
    /// The box is looked up again after the first pause, and the pause after the answer gives it
    /// time to go. Without that, a second Answer in a row could find the same box once more.
    /// </summary>
    void Answer(Action<PopupMessage> answer)
    {
        Until(() => Loop.Scenes.Get<PopupMessage>() is { Destroyed: false }, "a box", step: 0.1f);
        Seconds(0.5f);
        answer(Loop.Scenes.Get<PopupMessage>()!);
        Seconds(0.5f);
    }

    /// <summary>
    /// Joins the names of all marked stamps. None gives an empty text and two give "a b", so
    /// comparing with a single name also proves that no other stamp is marked.
    /// </summary>
    static string Marked()
    {
        var stamps = new List<BookHeroCell>();
        Book.ListView.CollectBelow(stamps);
        return string.Join(' ', stamps.Where(stamp => stamp.HeroFace.Object.Find("Border")!.Active).Select(stamp => stamp.Object.Name));
    }
}
