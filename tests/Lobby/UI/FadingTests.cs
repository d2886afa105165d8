/*
 * Builds small screens from templates and lets time pass in steps, comparing transparency,
 * position and activity at chosen moments. Each test gets its objects from Screen and uses the
 * component directly or through taps. The moments lie just before and after the expected changes,
 * so altered durations in a template need altered waits too.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Fading panels, sliding pages and blinking images.</summary>
public sealed class FadingTests : GameBed
{
    static SceneObject Screen(string template) =>
        Loop.Current.Templates.Read($"<object name='Screen'><Canvas/>{template}</object>").Copy();

    [Test]
    public void Panel_fades_in_real_time_and_only_once()
    {
        var panel = Screen(
            "<object name='Tip' place='fill'><VariableScreen/><object name='Dark' place='fill'><Image color='ink'/><BackPanel/></object></object>")
            .Find("Tip")!;
        // Stops the game clock. The panel has to fade nevertheless, as it does when the game is
        // paused.
        Loop.Clock.Scale = 0;
        Seconds(0.45f);
        var (group, dark) = (panel.Get<Group>()!, panel.Get<Image>("Dark")!);
        Assert.That((group.Alpha, (int)dark.Color.A), Is.EqualTo((1f, 178)));
        Ui.Click("Dark");
        Seconds(0.2f);
        float half = group.Alpha;
        // Asks to close again during the fade. A restart would lift the transparency value above
        // half, and a skipped fade would drop it below 0.2.
        panel.Get<VariableScreen>()!.Done();
        Seconds(FrameTime);
        Assert.That(group.Alpha, Is.LessThan(half).And.GreaterThan(0.2f));
        Seconds(0.25f);
        Assert.That(panel.Active, Is.False);
    }

    [Test]
    public void Panel_with_a_display_time_closes_on_any_tap_or_stays()
    {
        var panel = Screen("<object name='Tip' place='fill'><VariableScreen waitTime='1' startAlpha='0.5'/></object>")
            .Find("Tip")!;
        Seconds(0.5f);
        Ui.Pointer.Down(new(10, 10));
        Ui.Pointer.Up(new(10, 10));
        Seconds(0.5f);
        Assert.That((panel.Active, panel.Get<Group>()!.Alpha), Is.EqualTo((true, 0.5f)));
        // A tap on the hidden panel must not count, or the panel would end its display at once on
        // opening.
        panel.Active = false;
        Ui.Pointer.Down(new(10, 10));
        Ui.Pointer.Up(new(10, 10));
        panel.Active = true; // As if this quick tap had opened it.
        Seconds(0.9f);
        Assert.That(panel.Get<Group>()!.Alpha, Is.EqualTo(1));
        Seconds(0.6f);
        Assert.That(panel.Get<Group>()!.Alpha, Is.EqualTo(0.5f), "the animation ends by itself");
    }

    [Test]
    public void Quick_taps_turn_as_many_pages()
    {
        var pages = Screen(
            "<object name='Book' place='center 100 100'><PageIndicator _pageView='Pages' _width='100' _moveTime='0.3'/><object name='Pages' place='center 300 100'/></object>")
            .Get<PageIndicator>("Book")!;
        pages.MoveRight(true);
        Seconds(0.1f);
        // Comes 0.1 s into a move of 0.3 s. The first move jumps to its end at -100 and the second
        // heads for -200, so one page back gives -100 again.
        pages.MoveRight(true);
        Assert.That(pages._pageView!.Offset.X, Is.EqualTo(-100));
        Seconds(0.4f);
        pages.MoveRight(false);
        Seconds(0.4f);
        Assert.That(pages._pageView.Offset.X, Is.EqualTo(-100));
    }

    [Test]
    public void Blinking_picture_is_visible_at_the_end()
    {
        var lamp = Screen("<object name='Lamp' place='center 9 9'><Image/><ImageBlink delay='0.05'/></object>")
            .Get<ImageBlink>("Lamp")!;
        var image = lamp.Object.Get<Image>()!;
        lamp.StartBlinking();
        Assert.That((int)image.Color.A, Is.Zero);
        Seconds(0.05f);
        Assert.That((int)image.Color.A, Is.Zero, "it blinks at most ten times a second");
        Seconds(0.07f);
        Assert.That((int)image.Color.A, Is.EqualTo(255));
        lamp.StartBlinking();
        // Switching the object off in mid-blink must not leave the picture invisible.
        lamp.Object.Active = false;
        Assert.That(((int)image.Color.A, lamp.Starting), Is.EqualTo((255, false)));
    }
}
