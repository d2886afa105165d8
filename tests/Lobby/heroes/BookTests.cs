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
        UIViewManager.Instance.PushView(View.book, BookView.BuildInitData(dressed.HeroID, dressed.ID));
        Until(() => !UIViewManager.Instance.IsChangingView(), "his page");
        Assert.That(Book.HeroInfoView.SelectedHeroData!.GetPreviewSkinID(), Is.EqualTo(dressed.ID));
        Tap("BackButton");
        Until(() => UIViewManager.Instance.IsMain(), "the way back");
    }

    static string Marked()
    {
        var stamps = new List<BookStamp>();
        Book.ListView.CollectBelow(stamps);
        return string.Join(' ', stamps.Where(stamp => stamp.HeroFace.Object.Find("Border")!.Active).Select(stamp => stamp.Object.Name));
    }
}
