using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Base of tests with a new player who plays the tutorial by clicks alone.</summary>
public abstract class TutorialBed : AccountBed
{
    const string Given = "Again/Ok";

    protected static TutorialManager Tutorial => TutorialManager.Instance;

    protected static int StepId => Tutorial.getTutorialID();

    /// <summary>Whether the tutorial is completed and no dialogue is open.</summary>
    protected static bool IsOver => Tutorial.IsFirstLoginTutorialEnd() && !Tutorial.isPlayTutorial();

    protected static bool IsFighting =>
        Tutorial.isPause && BattleContext.IsOpen && !BattleContext.IsOver && GameMaster.Instance.isLoadingComplete;

    protected static bool IsSkipQuestionShown =>
        UIPopupManager.GET_TRANSFORM() != null
        && UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.TUTORIAL_SKIP) is { ActiveInScene: true };

    /// <summary>
    /// Whether the content of the first ball is shown and the lesson waits until the player leaves it.
    /// </summary>
    protected static bool IsBallContentShown =>
        Tutorial.isPause && PopupReward.IsOn() && Interface.Get(Loop.Current).Reaches("More/Leave");

    /// <summary>The book, if a hero can be chosen there now; otherwise null.</summary>
    static TutorialHeroSelectView? Book
    {
        get
        {
            if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.tutorialHeroSelect
                || !Tutorial.isPause || Tutorial.CheckPlayForWorldEnd())
            {
                return null;
            }
            var book = UIViewManager.Instance.GetUIView(View.tutorialHeroSelect)!.Object.Get<TutorialHeroSelectView>()!;
            return book.Object.ActiveInScene && !book.IsSendLock ? book : null;
        }
    }

    protected override async Task Begin()
    {
        await StartServer(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        GameMaster.Instance.SceneToUIFlow(View.main);
    }

    protected async Task BeginAtTitle()
    {
        await StartServer(Accounts, firstDay: true);
        EnterFromTitle("eng");
    }

    /// <summary>Goes through the first start: language, terms and nickname.</summary>
    protected void EnterFromTitle(string language)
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
    protected async Task Restart()
    {
        StartAgain();
        await StartServer(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().login("", null, false));
        GameMaster.Instance.SceneToUIFlow(View.main);
    }

    /// <summary>Follows the tutorial until the condition holds.</summary>
    /// <param name="touch">Called instead of <see cref="Touch"/>.</param>
    protected void PlayUntil(Func<bool> until, string what, Action? touch = null)
    {
        while (!until())
        {
            Until(() => until() || CanTouch || IsRewardShown, $"row {StepId} can be clicked {what}", step: 0.2f);
            if (until()) return;
            if (IsRewardShown) Ui.Click(Given);
            else if (CanTouch) (touch ?? Touch)();
        }
    }

    /// <summary>Whether a reward from before a restart is shown. The tutorial continues after it.</summary>
    protected static bool IsRewardShown =>
        PopupReward.IsOn() && !IgnoreClicks.isOn && Interface.Get(Loop.Current).Reaches(Given);

    protected static bool CanTouch => !IgnoreClicks.isOn
        && GameMaster.Instance.isLoadingComplete
        && Loop.Current.Scenes.Get<PopupMessage>() == null
        && Loop.Current.Scenes.Get<ControlLock>() == null // The game waits for the server.
        && (IsSkipQuestionShown || IsBallContentShown || Book != null
            || Tutorial.tutorialCanvas is { Destroyed: false, IsReady: true });

    protected void Touch()
    {
        if (IsSkipQuestionShown) Ui.Click("ResumeButton");
        else if (IsBallContentShown) Ui.Click("More/Leave");
        else if (Tutorial.tutorialCanvas is { Destroyed: false, IsReady: true } canvas)
            Ui.Click(canvas.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea");
        else
        {
            Seconds(1); // The animation of the page is still running.
            if (!CanTouch) return;
            Ui.Click(Book!.selectHeroId == 0 ? "LeftHeroImage" : "OkButton");
        }
        Seconds(0.1f);
    }
}
