using System.Text.Json;
using Kind = Fablemarch.Lobby.BookAnalyticsView.Kind;

namespace Fablemarch.Lobby;

/// <summary>
/// The book of heroes: an album of all heroes, statistics for each mode, the player's own reviews, and a page about
/// each hero and lineup.
/// </summary>
public sealed class BookView : Screen
{
    HeroFace? beforeSelectFace;
    Kind openDivision;

    /// <summary>Whether the page was opened from a list of the book, to which going back then returns.</summary>
    bool isFromList;

    /// <summary>Parameter with which the book is opened.</summary>
    /// <param name="kind">
    /// Section that opens if no hero or lineup is given. <c>category1 </c> and <c>category2 </c> select a place and a
    /// difficulty in it.
    /// </param>
    /// <param name="category">0 for heroes, 1 for lineups.</param>
    /// <param name="heroId">ID of the hero whose page opens; 0 for none.</param>
    /// <param name="skinId">Skin in which the hero is shown at first; 0 for his own clothes.</param>
    /// <param name="showCommentView">True opens the page with skills and records, false with the reviews.</param>
    public sealed record InitData(int kind = 0, int category = 0, int category1 = 0, int category2 = 0, int heroId = 0,
        int skinId = 0, bool showCommentView = false, int lineup1 = 0, int lineup2 = 0, int lineup3 = 0,
        int lineup4 = 0, int lineup5 = 0);

    public required Layout HistoryContent { get; set; }
    public required Layout MythlogyContent { get; set; }
    public required Layout LiteratureContent { get; set; }
    public required SceneObject ListView { get; set; }
    public required SceneObject HeroesView { get; set; }
    public required BookAnalyticsView AnanlyticsView { get; set; }
    public required BookMyView MyView { get; set; }
    public required BookHeroInfoView HeroInfoView { get; set; }

    SceneObject Ribbons => ListView.Part("Book/Ribbons");

    public static string BuildInitData(int hero_id, bool showCommentView, int skin_id) =>
        JsonSerializer.Serialize(new InitData(heroId: hero_id, showCommentView: showCommentView, skinId: skin_id));

    public static string BuildInitData(int[] lineup, bool showCommentView) =>
        JsonSerializer.Serialize(
            new InitData(category: 1, showCommentView: showCommentView, lineup1: lineup[0], lineup2: lineup[1],
                lineup3: lineup[2], lineup4: lineup[3], lineup5: lineup[4]));

    public static string BuildInitData(int kind, int category, int category1, int category2) =>
        JsonSerializer.Serialize(new InitData(kind, category, category1, category2));

    public void InitAction(string? data)
    {
        var opened = string.IsNullOrEmpty(data) ? new() : JsonSerializer.Deserialize<InitData>(data)!;
        int[] lineup = [opened.lineup1, opened.lineup2, opened.lineup3, opened.lineup4, opened.lineup5];
        if (opened.category == 0 && IsHero(opened.heroId))
        {
            ShowPage(isPage: true);
            HeroInfoView.SetData(opened.heroId, opened.showCommentView, opened.skinId);
        }
        else if (opened.category == 1 && lineup.All(IsHero))
        {
            ShowPage(isPage: true);
            HeroInfoView.SetData(lineup, opened.showCommentView);
        }
        else OnClickDivisionButton((Kind)opened.kind, opened.category, opened.category1, opened.category2);
    }

    public void OnClickDivisionButton(Kind division, int category = -1, int category1 = 0, int category2 = 0)
    {
        if (!Enum.IsDefined(division)) division = Kind.Heroes;
        openDivision = division;
        ShowPage(isPage: false);
        for (int i = 0; i < Ribbons.Children.Count; i++)
        {
            var (ribbon, isChosen) = (Ribbons.Children[i], i == (int)division);
            ribbon.Get<Rect>()!.Size = new(isChosen ? 166 : 150, ribbon.Get<Rect>()!.Size.Y);
            ribbon.Get<Image>()!.Color = Interface.Palette[isChosen ? "red" : "redD"];
        }
        bool isAlbum = division == Kind.Heroes, isMine = division == Kind.MyComment;
        HeroesView.Active = isAlbum;
        ListView.Part("Book/Leaves").Active = isAlbum;
        ListView.Part("Book/Ledger").Active = !isAlbum;
        (MyView.Object.Active, AnanlyticsView.Object.Active) = (isMine, !isAlbum && !isMine);
        if (isMine) MyView.SetData();
        else if (!isAlbum) AnanlyticsView.SetData(division, category, category1, category2);
    }

    /// <summary>Opens the page of a hero. Going back leads to the album, where his face is still marked.</summary>
    public void OnClickFace(HeroFace face)
    {
        if (beforeSelectFace != face) beforeSelectFace.OrNull()?.Deselected();
        beforeSelectFace = face;
        Open(() => HeroInfoView.SetData(face.heroData!.ID, isFace: true, 0));
    }

    protected override void OnCreate()
    {
        if (Object.Get<UIView>() is { } view)
        {
            view.InitAction = InitAction;
            view.ReturnAction = RenewList;
            view.StepBack = LeavePage;
        }
        AnanlyticsView.Chosen = MyView.Chosen = heroes => Open(() =>
        {
            if (heroes.Length == 1) HeroInfoView.SetData(heroes[0], isFace: false, 0);
            else HeroInfoView.SetData(heroes, isFace: false);
        });
        for (int i = 0; i < Ribbons.Children.Count; i++)
        {
            var division = (Kind)i;
            Ribbons.Children[i].Get<Button>()!.Tapped = () =>
            {
                if (division == openDivision) OnClickDivisionButton(division); // Loads it again.
                else Turn(() => OnClickDivisionButton(division), isBack: division < openDivision);
            };
        }
    }

    /// <summary>Fills the album again, because the player may have new heroes.</summary>
    protected override void OnShow()
    {
        // Hidden until the player has taken part in a competition.
        Ribbons.Find(nameof(Kind.Competition))!.Active = UserRecord.Instance.TotalCompetition > 0;
        Fill(HistoryContent, Unit.RACE.HISTORY);
        Fill(MythlogyContent, Unit.RACE.MYTHOLOGY);
        Fill(LiteratureContent, Unit.RACE.LITERATURE);
    }

    /// <summary>Turns the page on which the book is open, with what the change shows below it.</summary>
    void Turn(Action change, bool isBack)
    {
        List<SceneObject> page = [HeroesView, AnanlyticsView.Object, MyView.Object];
        foreach (var book in (ReadOnlySpan<SceneObject>)[ListView.Part("Book"), HeroInfoView.Object.Part("Book")])
            foreach (var part in book.Children)
                if (part.Name is not ("Cover" or "Ribbons")) page.Add(part);
        var before = Interface.Capture([.. page]);
        var ribbonsOfHero = HeroInfoView.Object.Part("Book/Ribbons");
        var ribbons = Interface.Capture(Ribbons, ribbonsOfHero);
        bool wasList = ListView.Active;
        change();
        if (wasList != ListView.Active)
        {
            Afterimage.FadeInFrontOf(Object.Part("TurningPage"), ribbons);
            SlideIn.Appear(wasList ? ribbonsOfHero : Ribbons);
        }
        Part<Afterimage>("TurningPage/Page").TurnPage(before, isBack);
    }

    static bool IsHero(int id) => StageUnitScript.GET(id) is { kind: Unit.KIND.HERO };

    void Open(Action show)
    {
        var bookworm = HeroesView.Part("Bookworm");
        bookworm.Active = false; // He is already waiting beside the next page.
        Turn(() =>
        {
            ShowPage(isPage: true);
            isFromList = true;
            show();
        }, isBack: false);
        bookworm.Active = true;
    }

    bool LeavePage()
    {
        if (!isFromList) return false;
        Turn(() => ShowPage(isPage: false), isBack: true);
        RenewList();
        return true;
    }

    /// <summary>Updates the visible list, because the player may have voted, or written or deleted a review.</summary>
    void RenewList()
    {
        foreach (var list in (ReadOnlySpan<BookAnalyticsPanel>)[AnanlyticsView, MyView])
            if (list.Object.ActiveInScene) list.Renew();
    }

    void ShowPage(bool isPage)
    {
        ListView.Active = !isPage;
        HeroInfoView.Object.Active = isPage;
        isFromList = false;
    }

    void Fill(Layout album, Unit.RACE race) =>
        album.Show(Array.FindAll(HeroData.HEROES_LIST, hero => hero.UNIT_SCRIPT.race == race),
            (stamp, hero) => stamp.Get<BookHeroCell>()!.SetData(hero, OnClickFace));

    /// <summary>Opens the book at the reviews of a hero or a lineup.</summary>
    internal static void OpenReview(int[] heroes) => UIViewManager.Instance.PushView(View.book,
        heroes.Length == 1
            ? BuildInitData(heroes[0], showCommentView: false, 0)
            : BuildInitData(heroes, showCommentView: false));
}
