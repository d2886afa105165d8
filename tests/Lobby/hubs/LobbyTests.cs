/*
 * Checks how UIViewManager stacks screens and pages, hands them data and recovers when one fails
 * to open. Open runs before each test: it lays two drawn templates over the real assets, prepares
 * the managers and enters the main view. The tests then push views, wait for the change to end,
 * and compare Shown, the names of the active screens, with what should be left. Note records in
 * handed what a screen is given when it is initialised.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>The lobby's screens above each other, their pages, and the one bar over them.</summary>
public sealed class LobbyTests : GameBed
{
    /// <summary>
    /// Cleared in Open, since NUnit by default runs a fixture's tests on one instance.
    /// </summary>
    readonly List<string> handed = [];

    static UIViewManager Lobby => UIViewManager.Instance;

    static string Shown
    {
        get
        {
            // Active names are joined by spaces, so two screens left open together would read as
            // two names and fail a comparison with one.
            var names = new List<string>();
            foreach (var screen in Lobby.Views.Children)
                if (screen.Active) names.Add(screen.Name);
            return string.Join(' ', names);
        }
    }

    /// <summary>Stands in for a screen with two pages that notes what it is handed.</summary>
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
        // Comes before the scene is entered, or the lobby could be built from other templates.
        // Drawn answers for two paths and gives null for the rest, which leaves those to the files
        // beneath.
        Loop.Assets.Files = new LayeredFiles(new Drawn(), Loop.Assets.Files);
        UIDataManager.Instance.Init();
        UserData.Instance.StandardTime = DateTime.MaxValue;
        GameMaster.Instance.SceneToUIFlow(View.main);
        Seconds(4);
    }

    [Test]
    public void Screens_and_their_pages_are_left_in_the_order_in_which_they_were_opened()
    {
        Lobby.PushView(View.book, "a page");
        Lobby.PushView(View.item, "dropped"); // One change at a time.
        Seconds(0.4f);
        Note(View.book);
        Lobby.SaveDataPushView("where I was", View.item, "7");
        Seconds(0.4f);
        Assert.That((Shown, Lobby.NowView(), Title()), Is.EqualTo(("ItemView", View.item, "ItemView")));

        var pages = Lobby.GetUIView(View.item)!;
        pages.PushView(1);
        // The second push of the same page adds no step: one click on the back button shows page 0
        // again.
        pages.PushView(1);
        Seconds(0.4f);
        Ui.Click("TopBar/BackButton");
        Seconds(0.4f);
        Assert.That((Shown, pages.ViewList[0].Object.Active), Is.EqualTo(("ItemView", true)), "first the page");
        GameMaster.Instance.GoBack();
        Seconds(0.4f);
        Assert.That((Shown, string.Join(' ', handed)), Is.EqualTo(("BookView", "where I was")));
        GameMaster.Instance.GoBack();
        Seconds(0.4f);
        Assert.That((Shown, Lobby.IsMain()), Is.EqualTo(("MainViews", true)));
    }

    [Test]
    public void No_screen_can_lock_the_lobby()
    {
        // A view that throws while it is initialised must leave the player in MainViews, with one
        // fault recorded.
        Lobby.GetUIView(View.book)!.InitAction = _ => throw new FormatException("no such page");
        Lobby.PushView(View.book);
        Seconds(0.4f);
        Assert.That((Shown, Faults.Count), Is.EqualTo(("MainViews", 1)));
        Faults.Clear();
        GameMaster.Instance.ToConquestPartyRoom(); // There is no party.
        Seconds(2);
        Assert.That((Shown, Lobby.IsChangingView()), Is.EqualTo(("WarIslandView", false)));
    }

    [Test]
    public void The_first_day_has_a_lobby_of_its_own_and_a_green_beside_it()
    {
        GameMaster.Instance.SceneToUIFlowForTutorial();
        Seconds(4);
        Assert.That((Loop.Scenes.Current.Name, Shown, GameMaster.Instance.isLoadingComplete), Is.EqualTo(("TutorialFlow", "MainViews", true)));
        Assert.That(Loop.Scenes.Find("LeagueScene/League"), Is.Not.Null);
    }

    string Title() => Loop.Scenes.Find("Top/TopBar")!.Get<TopPanel>()!.Title.Shows;

    void Note(View view) => Lobby.GetUIView(view)!.InitAction = data => handed.Add($"{data}");

    /// <summary>Two screens, whatever else is built.</summary>
    sealed class Drawn : IFiles
    {
        /// <summary>
        /// The object is named after its file: templates/ItemView.xml gives ItemView, the name that
        /// Shown and Title are compared with.
        /// </summary>
        public Stream? Open(string path) => path is "templates/BookView.xml" or "templates/ItemView.xml"
            ? new MemoryStream(System.Text.Encoding.UTF8.GetBytes(Screen(Path.GetFileNameWithoutExtension(path))))
            : null;
    }
}
