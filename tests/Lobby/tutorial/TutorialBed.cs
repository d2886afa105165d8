using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Somebody new, who is led through his first day by clicks alone.</summary>
public abstract class TutorialBed : KeptBed
{
    const string Given = "Again/Ok";

    protected static TutorialManager Guide => TutorialManager.Instance;

    protected static int Row => Guide.getTutorialID();

    /// <summary>Whether the first day is behind him, and nobody speaks any more.</summary>
    protected static bool IsOver => Guide.IsFirstLoginTutorialEnd() && !Guide.isPlayTutorial();

    protected static bool IsFighting => Guide.isPause && BattleContext.IsOpen && !BattleContext.IsOver && GameMaster.Instance.isLoadingComplete;

    static bool IsAsked =>
        UIPopupManager.GET_TRANSFORM() != null && UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.TUTORIAL_SKIP) is { ActiveInScene: true };

    /// <summary>What was in the first ball lies open, and the lesson waits until he has seen it.</summary>
    protected static bool IsRevealed =>
        Guide.isPause && PopupReward.IsOn() && Interface.Get(Loop.Current).Reaches("More/Leave");

    /// <summary>The open book, while a hero can be chosen.</summary>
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

    /// <summary>From an empty folder: a language, both promises, a name.</summary>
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
            Seconds(1); // Until all has moved in.
            foreach (string button in buttons) Ui.Click(button);
        }
    }

    /// <summary>Game and server were closed, and are there again.</summary>
    protected async Task Return()
    {
        StartAgain();
        await ServeFrom(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().login("", null, false));
        GameMaster.Instance.SceneToUIFlow(View.main);
    }

    /// <summary>Does what the day asks for, until something holds.</summary>
    /// <param name="touch">In place of a mere touch.</param>
    protected void Live(Func<bool> until, string what, Action? touch = null)
    {
        while (!until())
        {
            Until(() => until() || CanTouch || IsGiven, $"row {Row} can be touched on the way {what}", step: 0.2f);
            if (until()) return;
            if (IsGiven) Ui.Click(Given);
            else if (CanTouch) (touch ?? Touch)();
        }
    }

    /// <summary>What he had been given before he closed the game is shown, and nobody speaks until he has seen it.</summary>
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
            Seconds(1); // The page is still being turned.
            if (!CanTouch) return;
            Ui.Click(Book!.selectHeroId == 0 ? "LeftHeroImage" : "OkButton");
        }
        Seconds(0.1f);
    }
}
