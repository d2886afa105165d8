/*
 * Checks that an event page survives a refusal. The client is made to show a reward as available
 * that the server knows nothing about; the test presses the button, Answer confirms whatever
 * popups follow, and then the same button must be usable and the page must close.
 */
using static Fablemarch.Tools.EventExhibit;

namespace Fablemarch.Lobby.Tests;

public sealed class RefusedEventTests : OnlineBed
{
    /// <summary>The game shows a reward as available, and the server refuses it.</summary>
    [Test]
    public void Refused_event_reward_leaves_the_page_usable(
        [Values(EVENT_KIND.WORD, EVENT_KIND.JPN_DAZO_PRESENT, EVENT_KIND.APRIL_FOOL, EVENT_KIND.JOE_TRADE,
            EVENT_KIND.TRESURE_HUNT, EVENT_KIND.BINGO, EVENT_KIND.MONITORING_ROBOT)]
        EVENT_KIND kind)
    {
        SignIn(() => new GuestLoginHandler().register("Aladdin"));
        OpenPopups();
        // Changes only what the client shows, which is why the server will refuse the request.
        Show(Loop, kind, State.ripe);
        Answer();
        var page = Loop.Scenes.Find($"Pages/{kind}")!;
        var buttons = new List<Button>();
        page.CollectBelow(buttons);
        // Looks through the buttons collected once above, but checks their present state at each
        // call.
        Button? Awake() => buttons.Find(button => button.Usable && button.Object.ActiveInScene);
        var pressed = Awake();
        // A page without an enabled button skips the press, and just its closing is checked.
        if (pressed != null)
        {
            Ui.Click(pressed.Object);
            Seconds(0.3f);
            if (Loop.Scenes.Find($"{kind}/RewardQuestionPanel") is { ActiveInScene: true })
                Ui.Click("RewardQuestionPanel/Box/Yes");
            Answer();
            Assert.That(pressed.Usable, "the button can be pressed again");
        }
        Ui.Click("EventPopup/Close");
        Seconds(0.1f);
        Assert.That(Loop.Scenes.Find("EventPopup")!.ActiveInScene, Is.False);
    }

    /// <summary>Waits for responses and confirms every popup.</summary>
    void Answer()
    {
        // Twelve rounds with a short wait in each, because a popup can come late or follow another
        // one.
        for (int looks = 0; looks < 12; looks++)
        {
            int waits = 0;
            Until(() => ++waits > 1, "a response", step: 0.1f);
            if (Loop.Scenes.Get<PopupMessage>() is { } box)
                (box.YesButton!.Object.ActiveInScene ? (Action)box.clickYes : box.clickOk)();
        }
    }
}
