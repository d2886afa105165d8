namespace Fablemarch.Tools;

/// <summary>Development scene that shows the tutorial of a new player, starting at any of its steps.</summary>
public sealed class TutorialExhibit : Exhibit
{
    const float TouchInterval = 3; // Seconds between two touches if the scene presses the buttons by itself.

    public override string About =>
        "the tutorial of a new player: row=1012 starts there, also in a lesson of the click school, touches=3 touches the screen by itself, tap=LeftHeroImage,OkButton presses these";

    public override float Moment => 8;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings)
    {
        int row = (int)settings.Number("row", 1), touches = settings.Number("touches", 0, 0, 1000);
        string[] taps = settings.Text("tap").Split(',', StringSplitOptions.RemoveEmptyEntries);
        ExhibitSignIn.Enter(() => Begin(row, [.. taps, .. Enumerable.Repeat("", touches)]));
    }

    /// <param name="taps">Names of the buttons to press. An empty name stands for the button that continues.</param>
    static void Begin(int row, string[] taps)
    {
        TutorialManager.Instance.isPause = true; // Shows no texts of the rows that are skipped.
        Go(TutorialManager.getActiveTutorialID(), row, () =>
        {
            TutorialManager.Instance.isPause = false;
            // By the time of a lesson, all places of the lobby have been explained.
            bool isLesson = TutorialScript.GET(row)?.IsGuideTutorial() == true;
            TutorialManager.setTutorialInfo(new()
            {
                play_tutorial = [row],
                complete_tutorial = [.. Enum.GetValues<TutorialScript.SORT>()
                    .Where(sort => isLesson && sort != TutorialScript.SORT.FIRST_LOGIN)],
            });
            TutorialManager.Instance.After(0, () => Touch(new(taps)));
            GameMaster.Instance.SceneToUIFlow(View.main);
        });
    }

    /// <summary>
    /// Reports all steps before the wanted one to the server as done. Of two heroes to choose from, the left one is
    /// taken.
    /// </summary>
    static void Go(int at, int wanted, Action there)
    {
        // The game tells the server of the last row by itself.
        bool isThere = at == wanted || at == TutorialScript.LAST_TUTORIAL_ID;
        // Not while the reply is still being handled.
        if (isThere || TutorialScript.GET(at) is not { } row) TutorialManager.Instance.After(0, there);
        else TutorialPlay.Request(at, row.left_hero, TutorialManager.Instance.WhileAlive((TutorialPlay _) =>
        {
            if (row.left_hero != 0) LineupManager.Instance.SetLineupForTutorial(row.left_hero);
            Go(row.next_Id, wanted, there);
        }));
    }

    static void Touch(Queue<string> taps) =>
        TutorialManager.Instance.Every(TouchInterval, () =>
        {
            if (!taps.TryPeek(out string? button) || !TutorialScreens.IsReached()) return;
            if (button == "") button = Next() ?? "";
            else if (Loop.Current.Scenes.Find(button) is not { Destroyed: false, ActiveInScene: true }) return;
            if (button == "") return;
            taps.Dequeue();
            Interface.Get(Loop.Current).Click(button);
        }, first: TouchInterval);

    /// <summary>
    /// Returns the name of the button that continues the tutorial, or null while the tutorial waits for something else.
    /// </summary>
    static string? Next()
    {
        var face = Interface.Get(Loop.Current);
        if (TutorialManager.Instance.tutorialCanvas is { Destroyed: false, IsReady: true } lesson)
            return lesson.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea";
        string choice = Loop.Current.Scenes.Get<TutorialHeroSelectView>() is { selectHeroId: not 0 }
            ? "OkButton"
            : "LeftHeroImage";
        string[] buttons = ["ResumeButton", "More/Leave", "Again/Ok", choice];
        return buttons.FirstOrDefault(face.Reaches);
    }
}
