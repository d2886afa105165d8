namespace Fablemarch.Lobby.Tests;

/// <summary>The book of heroes, as one leafs through it.</summary>
public sealed class BookTests : KeptBed
{
    static BookView Book => UIViewManager.Instance.GetUIView(View.book)!.Object.Get<BookView>()!;

    [SetUp]
    public Task Register() => Begin();

    [Test]
    public void Everybody_has_a_page_and_the_way_back_leads_to_his_stamp()
    {
        GameMaster.Instance.SceneToUIFlow("main");
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView(), "the square", step: 0.1f);
        CloseGreetings();
        Tap("Book");
        Until(() => UIViewManager.Instance.NowView() == View.book && !UIViewManager.Instance.IsChangingView(), "the book");
        foreach (var hero in HeroData.HEROES_LIST)
        {
            Tap(hero.UNIT_SCRIPT.template);
            Assert.That((Book.ListView.Active, Book.HeroInfoView.HeroLineupPanel.HeroName.Shows), Is.EqualTo((false, hero.UNIT_SCRIPT.name)));
            Tap("BackButton");
            Assert.That((Book.ListView.Active, Marked()), Is.EqualTo((true, hero.UNIT_SCRIPT.template)));
        }
        Until(() => HeroData.HEROES_LIST[0].WorldCountFromServer > 0, "the footsteps");

        // Whoever comes for one hero alone goes back to where he came from.
        var dressed = SkinScript.skinScripts[0];
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain() && !UIViewManager.Instance.IsChangingView(), "the square again");
        UIViewManager.Instance.PushView(View.book, BookView.BuildInitData(dressed.HeroID, showCommentView: true, dressed.ID));
        Until(() => !UIViewManager.Instance.IsChangingView(), "his page");
        Assert.That(Book.HeroInfoView.HeroLineupPanel.HeroName.Text, Is.EqualTo(dressed.GetNameWithColor()));
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain(), "the way back");
    }

    [Test]
    public void Notes_are_voted_on_written_and_rubbed_out()
    {
        Give("'$.Heroes[0].r', 50, '$.Heroes[0].t', 50");
        int hero = HeroData.HEROES_LIST.First(one => one is { IsOwn: true, Rank: 50 }).ID;
        GameMaster.Instance.SceneToUIFlow("book", BookView.BuildInitData(hero, showCommentView: false, 0));
        Until(() => UIViewManager.IsOpen && GameMaster.Instance.isLoadingComplete && !UIViewManager.Instance.IsChangingView(), "the book", step: 0.1f);
        CloseGreetings();
        BookHeroInfoComment? Note(int row) => Book.HeroInfoView.HeroCommentPanel.UserCommentScrollView.RowOf(row)?.Get<BookHeroInfoComment>();
        Until(() => Note(0) != null, "what others have written");
        Assert.That(Book.HeroInfoView.SelectedHeroData!.Rank, Is.GreaterThanOrEqualTo(50), "the writer's own");
        string best = Note(0)!.Nickname.Text, votes = Note(0)!.UpCount.Text;
        Note(0)!.OnClickUp();
        Until(() => Note(0)!.RecommendUp.Active, "a vote");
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
        PopupManager.Instance.ClosePopup();
        Assert.That((sheet.Active, words.Text), Is.EqualTo((true, "abc")), "nothing is lost for a missing letter");
        words.Text = "<color=red>{0} " + string.Concat(Enumerable.Repeat("字", 100));
        Tap("Sheet/Yes");
        Until(() => Note(0) is { } first && first.Nickname.Text == "Ada", "it stands above all others");
        Assert.That((Note(0)!.Comment.Text.StartsWith("<color=red>{0} 字", StringComparison.Ordinal), Note(0)!.DetailButton.Active, Note(0)!.DeleteButton.Active), Is.EqualTo((true, true, true)));
        Until(() => !sheet.Active, "the sheet is put away", step: 0.1f);
        PopupManager.Instance.ClosePopup();
        Note(0)!.OnClickDetailButton();
        Seconds(0.3f);
        Assert.That(PopupManager.Instance.ClosePopup(), "the back key closes the whole note");
        Note(0)!.OnClickDelete();
        Seconds(0.5f);
        Loop.Scenes.Get<PopupMessage>()!.clickYes();
        Until(() => Note(0) is { } first && first.Nickname.Text == best, "it is gone");
    }

    static string Marked()
    {
        var stamps = new List<BookStamp>();
        Book.ListView.CollectBelow(stamps);
        return string.Join(' ', stamps.Where(stamp => stamp.HeroFace.Object.Find("Border")!.Active).Select(stamp => stamp.Object.Name));
    }
}
