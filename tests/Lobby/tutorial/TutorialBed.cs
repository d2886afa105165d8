using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests with a new player who plays the tutorial by clicks alone.</summary>
public abstract class TutorialBed : AccountBed
{
    const string Given = "Again/Ok";

    protected static TutorialManager Guide => TutorialManager.Instance;

    protected static int Row => Guide.getTutorialID();

    /// <summary>Whether the tutorial is completed and no dialogue is open.</summary>
    protected static bool IsOver => Guide.IsFirstLoginTutorialEnd() && !Guide.isPlayTutorial();

    protected static bool IsFighting => Guide.isPause && BattleContext.IsOpen && !BattleContext.IsOver && GameMaster.Instance.isLoadingComplete;

    static bool IsAsked =>
        UIPopupManager.GET_TRANSFORM() != null && UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.TUTORIAL_SKIP) is { ActiveInScene: true };

    /// <summary>Whether the content of the first ball is shown and the lesson waits until the player leaves it.</summary>
    protected static bool IsRevealed =>
        Guide.isPause && PopupReward.IsOn() && Interface.Get(Loop.Current).Reaches("More/Leave");

    /// <summary>The book, if a hero can be chosen there now; otherwise null.</summary>
    static TutorialHeroSelectView? Book
    {
        get
        {
            if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.tutorialHeroSelect || !Guide.isPause || Guide.CheckPlayForWorldEnd())
                return null;
            var book = UIViewManager.Instance.GetUIView(View.tutorialHeroSelect)!.Object.Get<TutorialHeroSelectView>()!;
            return book.Object.ActiveInScene && !book.IsSendLock ? book : null;
        }
    }

    protected override async Task Begin()
    {
        await ServeFrom(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        GameMaster.Instance.SceneToUIFlow(View.main);
    }

    protected async Task BeginAtGate()
    {
        await ServeFrom(Accounts, firstDay: true);
        EnterByGate("eng");
    }

    /// <summary>Goes through the first start: language, terms and nickname.</summary>
    protected void EnterByGate(string language)
    {
        Gallery.Open("gamestart");
        Press("language", $"{language}/Paper", "Ok");
        Press("promises", "ToggleUse/Toggle", "ToggleInfo/Toggle", "Sheet/Agree");
        Press("name");
        Loop.Scenes.Get<TextInput>()!.Text = "Ada";
        Ui.Click("CreateIdBtn");

        void Press(string place, params ReadOnlySpan<string> buttons)
        {
            Until(() => Loop.Scenes.Get<StartScreens>()?.Name == place, place);
            Seconds(1); // Wait for the animation that shows the screen.
            foreach (string button in buttons) Ui.Click(button);
        }
    }

    /// <summary>Restarts both game and server.</summary>
    protected async Task Return()
    {
        StartAgain();
        await ServeFrom(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().login("", null, false));
        GameMaster.Instance.SceneToUIFlow(View.main);
    }

    /// <summary>Follows the tutorial until the condition holds.</summary>
    /// <param name="touch">Called instead of <see cref="Touch"/>.</param>
    protected void Live(Func<bool> until, string what, Action? touch = null)
    {
        while (!until())
        {
            Until(() => until() || CanTouch || IsGiven, $"row {Row} can be clicked {what}", step: 0.2f);
            if (until()) return;
            if (IsGiven) Ui.Click(Given);
            else if (CanTouch) (touch ?? Touch)();
        }
    }

    /// <summary>Whether a reward from before a restart is shown. The tutorial continues after it.</summary>
    protected static bool IsGiven => PopupReward.IsOn() && !IgnoreClicks.isOn && Interface.Get(Loop.Current).Reaches(Given);

    protected static bool CanTouch => !IgnoreClicks.isOn
        && GameMaster.Instance.isLoadingComplete
        && Loop.Current.Scenes.Get<PopupMessage>() == null
        && (IsAsked || IsRevealed || Book != null || Guide.tutorialCanvas is { Destroyed: false, IsReady: true });

    protected void Touch()
    {
        if (IsAsked) Ui.Click("ResumeButton");
        else if (IsRevealed) Ui.Click("More/Leave");
        else if (Guide.tutorialCanvas is { Destroyed: false, IsReady: true } lesson) Ui.Click(lesson.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea");
        else
        {
            Seconds(1); // The animation of the page is still running.
            if (!CanTouch) return;
            Ui.Click(Book!.selectHeroId == 0 ? "LeftHeroImage" : "OkButton");
        }
        Seconds(0.1f);
    }
}
