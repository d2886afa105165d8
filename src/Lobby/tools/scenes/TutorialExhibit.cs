/*
 * Starts the tutorial of a new player at a chosen row and, where the settings ask for it, touches
 * its way on. Once signed in, Open pauses the tutorial and lets Go request the rows before the
 * wanted one, each after the answer to the last. Only then does it lift the pause, set that row as
 * the one to play and enter the main view. Touch runs beside the lesson on a timer and works off a
 * queue of buttons.
 */
namespace Fablemarch.Lobby;

/// <summary>The first day of somebody new, from any of its rows on.</summary>
public sealed class TutorialExhibit : Exhibit
{
    const float BetweenTouches = 3;

    public override string About =>
        "somebody new on his first day; row=1012 begins there, also within a lesson of the school, touches=3 goes on by itself, tap=LeftHeroImage,OkButton touches these";

    public override float Moment => 8;

    public override bool IsGame => true;

    public override void Open(Loop loop, Settings settings) => ExhibitSignIn.Enter(() =>
    {
        TutorialManager.Instance.isPause = true; // On the way there nobody speaks.
        Go(TutorialManager.getActiveTutorialID(), (int)settings.Number("row", 1), () =>
        {
            TutorialManager.Instance.isPause = false;
            int row = (int)settings.Number("row", 1);
            bool isLesson = TutorialScript.GET(row)?.IsGuideTutorial() == true; // By then every place has been explained.
            // The filter asks isLesson for every sort: a lesson's row marks all sorts but
            // FIRST_LOGIN as complete, while any other row, or an unknown one, leaves the list
            // empty.
            TutorialManager.setTutorialInfo(new()
            {
                play_tutorial = [row],
                complete_tutorial = [.. Enum.GetValues<TutorialScript.SORT>().Where(sort => isLesson && sort != TutorialScript.SORT.FIRST_LOGIN)],
            });
            TutorialManager.Instance.After(0, () => Touch(settings));
            GameMaster.Instance.SceneToUIFlow(View.main);
        });
    });

    /// <summary>Tells the server of every row before the wanted one; of two heroes the left one comes along.</summary>
    static void Go(int at, int wanted, Action there)
    {
        // Each answer calls Go again with next_Id. A chain that ends in an unknown row before it
        // meets the wanted one stops here too, and the callback still runs.
        if (at == wanted || TutorialScript.GET(at) is not { } row) TutorialManager.Instance.After(0, there); // Not within the answer.
        else TutorialPlay.Request(at, row.left_hero, TutorialManager.Instance.WhileAlive((TutorialPlay _) =>
        {
            if (row.left_hero != 0) LineupManager.Instance.SetLineupForTutorial(row.left_hero);
            Go(row.next_Id, wanted, there);
        }));
    }

    static void Touch(Settings settings)
    {
        // Named buttons come first, then one empty text for each free touch: tap=A,B with
        // touches=3 gives A, B and three empty ones.
        var taps = new Queue<string>(settings.Text("tap").Split(',', StringSplitOptions.RemoveEmptyEntries)
            .Concat(Enumerable.Repeat("", (int)settings.Number("touches", 0))));
        // One look, and at most one touch, each three seconds. An entry leaves the queue only when
        // its target is there, so the order holds, and a button that never appears holds up all
        // after it.
        TutorialManager.Instance.Every(BetweenTouches, () =>
        {
            if (!taps.TryPeek(out string? button) || !TutorialScreens.IsReached()) return;
            if (button == ""
                ? TutorialManager.Instance.tutorialCanvas is not { Destroyed: false, IsReady: true }
                : Loop.Current.Scenes.Find(button) is not { Destroyed: false, ActiveInScene: true })
                return;
            taps.Dequeue();
            // A free touch goes to the light if there is one, otherwise to the area around it, as
            // clickCanvas accepts nothing while ClickPoint is active.
            if (button == "") button = TutorialManager.Instance.tutorialCanvas!.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea";
            Interface.Get(Loop.Current).Click(button);
        }, first: BetweenTouches);
    }
}
