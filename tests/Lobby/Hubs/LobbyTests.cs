/*
 * Opens and closes views through UIViewManager and checks which of them are visible, which one is
 * on top and whether a change is still running. Before each test, Open puts simple templates in
 * front of those of the book and item views, initializes the UI data and enters the main view.
 * Note collects in handed what a view receives when it opens, and LateLoader holds a view back for
 * as long as a test wants. Times matter here: checks after 0.1 seconds look into a change, those
 * after 0.4 seconds at its end.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The stack of views in the lobby, their pages, and the bar that they share.</summary>
public sealed class LobbyTests : GameBed
{
    readonly List<string> handed = [];

    static UIViewManager Lobby => UIViewManager.Instance;

    /// <summary>
    /// Names the active views in the order of their objects, separated by spaces. If a view stayed
    /// visible behind another, both names would appear and the comparison would fail.
    /// </summary>
    static string Shown
    {
        get
        {
            var names = new List<string>();
            foreach (var screen in Lobby.Views.Children)
                if (screen.Active && screen.Get<UIView>() != null) names.Add(screen.Name);
            return string.Join(' ', names);
        }
    }

    /// <summary>The template of a view with two pages, in place of the real one.</summary>
    static string Screen(string name) => $"""
        <object name="{name}">
          <Canvas/><UIView viewList="First; Second"/>
          <object name="First"><UIView/></object><object name="Second"><UIView/></object>
          <object name="TopBar" use="kit/titlebar"><object name="Title" text="{name}"/></object>
        </object>
        """;

    [SetUp]
    public void Open()
    {
        handed.Clear();
        // Drawn is put in front of the files used so far and answers for two paths only. This has
        // to happen before the views are built from their templates.
        Loop.Assets.Files = new LayeredFiles(new Drawn(), Loop.Assets.Files);
        UIDataManager.Instance.Init();
        UserData.Instance.StandardTime = DateTime.MaxValue;
        GameMaster.Instance.SceneToUIFlow(View.main);
        Seconds(4);
    }

    [Test]
    public void Views_and_their_pages_close_in_reverse_order()
    {
        Lobby.PushView(View.book, "a page");
        Lobby.PushView(View.book, "a page"); // Dropped, because this view is already opening.
        Seconds(0.4f);
        // Noted only now, after the view has opened, so the first "a page" isn't collected and
        // handed contains just what the return brings.
        Note(View.book);
        // The first argument is kept for the view that is being left, and BookView gets it back on
        // return. The last one goes to the new view.
        Lobby.SaveDataPushView("where I was", View.item, "7");
        Seconds(0.4f);
        Assert.That((Shown, Lobby.NowView(), Title()), Is.EqualTo(("ItemView", View.item, "ItemView")));

        var pages = Lobby.GetUIView(View.item)!;
        pages.PushView(1);
        // Like a doubled press. The page must open once, because a single press of the back button
        // has to close it below.
        pages.PushView(1);
        Seconds(0.4f);
        Ui.Click("TopBar/BackButton");
        Seconds(0.4f);
        Assert.That((Shown, pages.ViewList[0].Object.Active), Is.EqualTo(("ItemView", true)),
            "the page closes before the view");
        GameMaster.Instance.GoBack();
        Seconds(0.4f);
        Assert.That((Shown, string.Join(' ', handed)), Is.EqualTo(("BookView", "where I was")));
        GameMaster.Instance.GoBack();
        Seconds(0.4f);
        Assert.That((Shown, Lobby.IsMain()), Is.EqualTo(("MainViews", true)));
    }

    /// <summary>Each press counts on what the player sees, even if a view is just loading or appearing.</summary>
    [Test]
    public void Press_during_a_change_of_views_is_not_lost()
    {
        // The book view now counts as loading until IsReady is set, so the main view stays visible
        // after the push.
        var late = Lobby.GetUIView(View.book)!.Object.Add<LateLoader>();
        Lobby.PushView(View.book);
        Seconds(0.1f);
        Assert.That(Shown, Is.EqualTo("MainViews"));
        Lobby.PushView(View.item); // The player has changed his mind.
        Seconds(0.1f);
        Assert.That(Shown, Is.EqualTo("ItemView"));
        // The book view never appeared, so the way back skips it and ends in the main view.
        GameMaster.Instance.GoBack();
        Seconds(0.1f);
        Assert.That((Shown, Lobby.IsMain()), Is.EqualTo(("MainViews", true)));

        Lobby.PushView(View.book);
        Seconds(0.1f);
        Lobby.Object.Active = false; // A battle begins.
        // The assignment runs from right to left: the lobby becomes active first, and only then is
        // the view ready. The opening that was interrupted must not continue.
        late.IsReady = Lobby.Object.Active = true;
        Assert.That((Shown, Lobby.IsMain(), Lobby.IsChangingView()), Is.EqualTo(("MainViews", true, false)));

        Lobby.PushView(View.book);
        Seconds(0.1f);
        // The loader is ready by now, so the book view is already appearing when the next one is
        // pushed. Unlike above, it therefore keeps its place in the stack, and the way back leads
        // to it.
        Lobby.PushView(View.item);
        Seconds(0.1f);
        Assert.That((Shown, Lobby.NowView()), Is.EqualTo(("ItemView", View.item)));
        GameMaster.Instance.GoBack();
        Seconds(0.1f);
        Assert.That((Shown, Lobby.NowView()), Is.EqualTo(("BookView", View.book)));
        Seconds(0.4f);
        Assert.That((Shown, Lobby.NowView(), Lobby.IsChangingView()), Is.EqualTo(("BookView", View.book, false)));
    }

    [Test]
    public void No_view_can_block_the_lobby()
    {
        // The failure must be reported once and leave the player in the main view, without a
        // change that never ends.
        Lobby.GetUIView(View.book)!.InitAction = _ => throw new FormatException("no such page");
        Lobby.PushView(View.book);
        Seconds(0.4f);
        Assert.That((Shown, Faults.Count), Is.EqualTo(("MainViews", 1)));
        Faults.Clear();
        GameMaster.Instance.ToConquestPartyRoom(); // No party exists, so the game opens the view in front of it.
        Seconds(2);
        Assert.That((Shown, Lobby.IsChangingView()), Is.EqualTo(("WarIslandView", false)));
    }

    [Test]
    public void Tutorial_has_its_own_lobby_and_league_scene()
    {
        GameMaster.Instance.SceneToUIFlowForTutorial();
        Seconds(4);
        Assert.That((Loop.Scenes.Current.Name, Shown, GameMaster.Instance.isLoadingComplete),
            Is.EqualTo(("TutorialFlow", "MainViews", true)));
        Assert.That(Loop.Scenes.Find("LeagueScene/League"), Is.Not.Null);
    }

    string Title() => Loop.Scenes.Find("Top/TopBar")!.Get<TopPanel>()!.Title.DisplayedText;

    /// <summary>
    /// Replaces the view's InitAction. If a view opens without data, an empty text is collected.
    /// </summary>
    void Note(View view) => Lobby.GetUIView(view)!.InitAction = data => handed.Add($"{data}");

    /// <summary>
    /// Stands for a view that needs time to load. IsReady is false at first, and the data passed in
    /// plays no role.
    /// </summary>
    sealed class LateLoader : Component, IEarlyLoader
    {
        public bool IsReady { get; set; }

        public bool IsLoaded(string? data) => IsReady;
    }

    /// <summary>Replaces the templates of two views, so that the test doesn't depend on their content.</summary>
    sealed class Drawn : IFiles
    {
        /// <summary>
        /// Null means that this layer doesn't have the file, so other views still get their real
        /// templates.
        /// </summary>
        public Stream? Open(string path) => path is "templates/BookView.xml" or "templates/ItemView.xml"
            ? new MemoryStream(System.Text.Encoding.UTF8.GetBytes(Screen(Path.GetFileNameWithoutExtension(path))))
            : null;
    }
}
