/*
 * Checks how a popup panel opens, leaves and fades, using small panels built in code. Open gives
 * each panel a sheet that slides in over 0.3 seconds and out over 0.2, and the tests step time
 * with Seconds to stop partway through a slide. They then compare sheet height, active state,
 * callback counts and PopupManager's newest panel, so the expected results depend on those two
 * durations.
 */
namespace Fablemarch.Game.Tests;

public sealed class PopupTests : StateBed
{
    [Test]
    public void Disappearing_panel_counts_as_closed_and_can_be_opened_again()
    {
        Popup below = Open("Below", 0), above = Open("Above", 1);
        Seconds(0.1f);
        float height = Height(above);
        Assert.That(height, Is.GreaterThan(10), "the panel is still sliding in");
        int left = 0;
        above.Leave(() => left++);
        Assert.That(Height(above), Is.EqualTo(height), "it turns back where it is");
        Assert.That((Ui.Reaches("Below/Sheet"), PopupManager.Instance.Newest), Is.EqualTo((true, below)));
        Seconds(0.1f);
        // This call comes 0.1 seconds into the 0.2-second slide. The check follows 0.15 seconds
        // later, 0.25 after the first call, so a slide restarted here would still be running and
        // the panel still active.
        above.Leave(() => left++);
        Seconds(0.15f);
        Assert.That((above.Object.Active, left), Is.EqualTo((false, 1)), "the second call changes nothing");

        above.Object.Active = true;
        above.Leave();
        above.FinishLeaving();
        // Reactivating right after FinishLeaving must cancel the old departure: a full second
        // later the panel still has to be open and the newest.
        above.Object.Active = true;
        Seconds(1);
        Assert.That((Ui.Reaches("Above/Sheet"), PopupManager.Instance.Newest), Is.EqualTo((true, above)));
    }

    [Test]
    public void Panel_whose_screen_is_hidden_while_it_disappears_is_closed_when_the_screen_returns()
    {
        var screen = new SceneObject("Screen");
        var panel = Open("Panel", 0);
        panel.Object.SetParent(screen);
        int left = 0;
        panel.Leave(() => left++);
        Seconds(0.1f);
        screen.Active = false;
        Seconds(1);
        screen.Active = true;
        Seconds(1);
        Assert.That((panel.Object.ActiveInScene, left), Is.EqualTo((false, 1)));
    }

    [Test]
    public void Panel_that_is_hidden_at_once_fades([Values] bool hasLeft)
    {
        var panel = Open("Panel", 0);
        Seconds(0.5f);
        Ui.Draw();
        if (hasLeft) panel.Leave();
        else panel.Object.Active = false;
        // Leaving takes 0.2 seconds, so 0.3 covers it and no afterimage may exist. Hiding the
        // panel directly must leave one after a single frame.
        Seconds(hasLeft ? 0.3f : FrameTime);
        Assert.That(Loop.Scenes.Get<Afterimage>() != null, Is.EqualTo(!hasLeft));
        Seconds(0.2f);
        Assert.That(Loop.Scenes.Get<Afterimage>() == null);
    }

    static float Height(Popup panel) => panel.Object.Part<Rect>("Sheet").ScreenBox().Center.Y;

    static Popup Open(string name, int order)
    {
        var panel = new SceneObject(name);
        panel.Add<Canvas>().Order = order;
        var sheet = new SceneObject("Sheet", panel);
        sheet.Add<Rect>().Size = new(100, 100);
        sheet.Add<Image>();
        sheet.Add<Button>();
        panel.Add<TweenPlayer>().Tweens = new(
        [
            new("on", 0.3f, false, [new("Sheet", TweenProperty.Y, 300, 0, 0, 0.3f, Ease.Even, 0)], []),
            new("off", 0.2f, false, [new("Sheet", TweenProperty.Y, 0, 300, 0, 0.2f, Ease.Even, 0)], []),
        ]);
        panel.Get<TweenPlayer>()!.Play("on");
        return panel.Add<Popup>();
    }
}
