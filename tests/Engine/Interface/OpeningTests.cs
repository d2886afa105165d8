/*
 * Checks the animations of panels, pages and list rows by the left and right end of what is drawn.
 * Tests build a small screen, start an animation, let time pass with Seconds, Frame or
 * Loop.Advance and compare Ends with the expected edges. Besides the movement they check that
 * touches follow the new state at once and that no picture or object remains at the end.
 */
namespace Fablemarch.Engine.Tests;

public sealed class OpeningTests : InterfaceBed
{
    /// <summary>
    /// Has to agree with the width in the markup of NewPanel, as the expected edges are calculated
    /// from it.
    /// </summary>
    const float Whole = 400; // Width of the panel.

    SceneObject screen = null!, panel = null!;

    /// <summary>
    /// The panel starts inactive, so that activating it in a test starts the opening. The screen
    /// itself has no picture and adds nothing to Ends.
    /// </summary>
    [SetUp]
    public void NewPanel()
    {
        screen = Show("""
            <object name="S" place="fill"><Canvas/>
              <object name="Panel" place="center 400 300" active="no"><Image/><Opening/></object>
            </object>
            """);
        panel = screen.Part("Panel");
    }

    /// <summary>Left and right end of everything that is drawn.</summary>
    (float Left, float Right) Ends()
    {
        // If nothing is drawn, DefaultIfEmpty supplies a single 0 and the result is (0, 0). The
        // tests use this as the sign of an empty screen.
        float[] places = [.. Ui.Draw().Corners.ToArray().Select(static corner => corner.At.X)];
        return (places.DefaultIfEmpty().Min(), places.DefaultIfEmpty().Max());
    }

    [Test]
    public void Panel_grows_out_of_the_touched_point_and_can_be_used_at_once()
    {
        var (middle, touched) = (Ui.Size / 2, new Vector2(200, 100));
        Ui.Pointer.Down(touched);
        Ui.Pointer.Up(touched);
        panel.Active = true;
        var (left, right) = Ends();
        // The panel starts at half its size, drawn towards the touched point. On a screen 1280
        // wide it will lie between 440 and 840; with the touch at 200 it starts at (440 + 200) / 2
        // = 320 and is 200 wide.
        Assert.That((left, right - left), Is.EqualTo(((middle.X - Whole / 2 + touched.X) / 2, Whole / 2)));
        // This point is one unit inside the right edge of the full panel and outside the half that
        // is drawn. Touches must already use the final size.
        Assert.That(Ui.At(middle + new Vector2(Whole / 2 - 1, 0)), Is.EqualTo(panel));
        Seconds(0.3f);
        Assert.That(Ends(), Is.EqualTo((middle.X - Whole / 2, middle.X + Whole / 2)));
    }

    [Test]
    public void Hidden_panel_fades_and_leaves_nothing_behind([Values] bool isScreenHidden)
    {
        panel.Active = true;
        Seconds(0.3f);
        panel.Active = false;
        // The hidden panel gives up touches at once, although its picture remains visible for a
        // while.
        Assert.That(Ui.At(Ui.Size / 2), Is.Not.EqualTo(panel));
        Frame();
        Assert.That(Ends(), Is.EqualTo(((Ui.Size.X - Whole) / 2, (Ui.Size.X + Whole) / 2)), "its picture still fades");
        // Hiding the screen interrupts the fading. The picture must not come back when the screen
        // is shown again.
        if (isScreenHidden) screen.Active = false;
        Seconds(0.3f);
        screen.Active = true;
        Frame();
        // One child means that only the panel itself is left and the fading has added no lasting
        // object.
        Assert.That((Ends(), screen.Children.Count), Is.EqualTo(((0f, 0f), 1)));
    }

    [Test]
    public void Page_returns_from_where_it_is_if_the_player_goes_back_while_it_turns()
    {
        var book = Show("""
            <object name="S" place="fill"><Canvas/>
              <object name="First" place="fill"><Image/></object>
              <object name="Turning" place="fill"><object name="Page" place="left 0 0 * *" active="no"><Afterimage/></object></object>
            </object>
            """);
        var (first, page) = (book.Part("First"), book.Part("Turning/Page").Get<Afterimage>()!);
        page.TurnPage(Ui.Capture(first), isBack: false, page: first);
        Seconds(0.12f);
        float width = page.Transform.LocalScale.X;
        // Makes sure that the page is in the middle of its turn; otherwise going back would prove
        // nothing.
        Assert.That(width, Is.InRange(0.1f, 0.9f));
        Assert.That(page.TurnBack(first, Ui.Capture(first), null));
        Frame();
        // After one frame the page may have grown only a little from its current width. A jump to
        // the full or the empty page would fall outside this range.
        Assert.That(page.Transform.LocalScale.X, Is.InRange(width, width + 0.2f));
        Seconds(0.3f);
        // The page has been deactivated and is still the only child of its parent.
        Assert.That((page.Object.Active, page.Object.Parent!.Children.Count), Is.EqualTo((false, 1)));
        Assert.That(page.TurnBack(first, Ui.Capture(first), null), Is.False, "nothing turns any more");
    }

    [Test]
    public void Previous_row_of_a_list_fades_although_it_is_already_hidden()
    {
        var list = Show("""
            <object name="L" place="fill"><Canvas/>
              <object name="List" place="center 400 300">
                <object name="Row" place="left 0 0 100 100"><Image/></object>
              </object>
            </object>
            """).Part("List");
        // The row is 100 wide and starts at the left edge of the list, which is as wide as the
        // panel.
        var row = ((Ui.Size.X - Whole) / 2, (Ui.Size.X - Whole) / 2 + 100);
        Assert.That(Ends(), Is.EqualTo(row));
        // The row is hidden before Play is called, so its picture has to be available from earlier
        // frames.
        list.Part("Row").Active = false;
        SlideIn.Play(list);
        Frame();
        Assert.That(Ends(), Is.EqualTo(row));
        Seconds(0.2f);
        Assert.That(Ends(), Is.EqualTo((0f, 0f)));
    }

    [Test]
    public void Turned_page_becomes_narrower_towards_the_edge_to_which_it_turns([Values] bool isBack,
        [Values] bool isSlow)
    {
        // Builds the page in code where the panel is. Its pivot is in the middle of its left edge,
        // so the position is half a width left of the centre.
        var place = new SceneObject("Place", screen);
        place.GetOrAdd<Rect>();
        var page = new SceneObject("Page", place).Add<Afterimage>();
        page.Rect.Size = new(Whole, 300);
        page.Rect.Pivot = new(0, 0.5f);
        page.Transform.LocalPosition = new(-Whole / 2, 0, 0);
        panel.Active = true;
        // Waits until the panel has opened, so that the captured picture shows it at full size.
        // The panel is then destroyed and Ends measures only the page.
        Seconds(0.3f);
        var picture = Ui.Capture(panel);
        panel.DestroyNow();
        page.TurnPage(picture, isBack);
        var whole = ((Ui.Size.X - Whole) / 2, (Ui.Size.X + Whole) / 2);
        // The slow case lets 0.18 seconds pass in two steps without measuring a whole page first.
        // The other one draws the whole page and then waits 0.12 seconds.
        if (isSlow)
            for (int i = 0; i < 2; i++) Loop.Advance(0.09f); // The page turns before it is drawn.
        else
        {
            Assert.That(Ends(), Is.EqualTo(whole));
            Seconds(0.12f);
        }
        var (left, right) = Ends();
        // Turning back keeps the right edge in place, turning forward the left one. The width must
        // have shrunk below 300 of 400 by now.
        Assert.That(isBack ? right : left, Is.EqualTo(isBack ? whole.Item2 : whole.Item1).Within(0.1f));
        Assert.That(right - left, Is.LessThan(Whole * 0.75f));
        Seconds(0.2f);
        Assert.That(Ends(), Is.EqualTo((0f, 0f)));
    }
}
