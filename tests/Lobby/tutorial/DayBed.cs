using Fablemarch.Game.Net.Http;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>Somebody new, who is led through his first day by clicks alone.</summary>
public abstract class DayBed : OnlineBed
{
    /// <summary>A match and a march with their endings, in seconds of the game.</summary>
    const float LongestBattle = 400;

    protected static string Accounts => Path.Combine(FileInOutput.Folder, "accounts.db");

    protected static TutorialManager Guide => TutorialManager.Instance;

    protected static int Row => Guide.getTutorialID();

    static bool IsAsked => UIPopupManager.GET_TRANSFORM() != null && UIPopupManager.GET_POPUP(UIPopupManager.POP_UP_KIND.TUTORIAL_SKIP) is { ActiveInScene: true };

    /// <summary>The open book, while a hero can be chosen.</summary>
    static TutorialHeroSelectView? Book
    {
        get
        {
            if (!UIViewManager.IsOpen || UIViewManager.Instance.NowView() != View.tutorialHeroSelect || !Guide.isPause || Guide.CheckPlayForWorldEnd()) return null;
            var book = UIViewManager.Instance.GetUIView(View.tutorialHeroSelect)!.Object.Get<TutorialHeroSelectView>()!;
            return book.Object.ActiveInScene && !book.IsSendLock ? book : null;
        }
    }

    /// <summary>Whether the first day is behind him.</summary>
    protected static bool IsOver => Guide.IsFirstLoginTutorialEnd() && !Guide.isPlayTutorial();

    protected async Task Begin()
    {
        await ServeFrom(Accounts, firstDay: true);
        SignIn(() => new GuestLoginHandler().register("Ada"));
        GameMaster.Instance.SceneToUIFlow("main");
    }

    /// <summary>What the server knows of him.</summary>
    internal static Account Known()
    {
        using var store = new AccountStore(Accounts);
        return store.Together(() => store.ByNickname("ada")!);
    }

    /// <summary>Does what the day asks for, until something holds.</summary>
    protected void Follow(Func<bool> holds, string what)
    {
        float end = (float)Loop.Clock.Now + LongestBattle * 3;
        while (!holds())
        {
            Assert.That(Loop.Clock.Now, Is.LessThan(end), $"at row {Row} still not: {what}");
            Until(() => holds() || CanTouch(), $"row {Row} can be touched on the way to {what}", step: 0.2f);
            if (!holds()) Touch();
        }
    }

    static bool CanTouch() => !IgnoreClicks.isOn && GameMaster.Instance.isLoadingComplete && (IsAsked || Book != null || Guide.tutorialCanvas is { Destroyed: false, IsReady: true });

    protected void Touch()
    {
        if (IsAsked) Ui.Click("ResumeButton");
        else if (Guide.tutorialCanvas is { Destroyed: false, IsReady: true } lesson) Ui.Click(lesson.ClickPoint.Object.Active ? "ClickPoint" : "FocusArea");
        else
        {
            Seconds(1); // The page is still being turned.
            Ui.Click(Book!.selectHeroId == 0 ? "LeftHeroImage" : "OkButton");
        }
        Seconds(0.1f);
    }
}
