/*
 * Clicks at fixed intervals on controls that lie on top of each other, and checks which of the
 * clicks count. ShowScreen stacks Over on Under on a list row in the middle of the screen and
 * records the taps of the two buttons in taps. Tests add what a tap changes, such as hiding Over,
 * and then call Click, which lets time pass after each click. The expected results therefore
 * depend on the sum of the pauses, not only on the number of clicks.
 */
namespace Fablemarch.Engine.Tests;

/// <summary>Clicks that follow each other faster than a player can read.</summary>
public sealed class QuickClickTests : InterfaceBed
{
    /// <summary>
    /// Centre of the screen, where Over, Under and the list row overlap.
    /// </summary>
    static readonly Vector2 middle = new(640, 360);

    /// <summary>
    /// Names in the order in which the taps arrived. It is cleared before each test because NUnit
    /// by default uses one instance of the class for its tests.
    /// </summary>
    readonly List<string> taps = [];
    SceneObject screen = null!;

    [SetUp]
    public void ShowScreen()
    {
        taps.Clear();
        screen = Show("""
            <object name="S"><Canvas/>
              <object name="List" place="center 300 300"><Column/><object name="Row" place="topleft 300 300"><Image/><Button/></object></object>
              <object name="Under" place="center 100 100"><Image/><Button/><Label text="Under"/></object>
              <object name="Over" place="center 100 100"><Image/><Button/><Label text="Over"/></object>
            </object>
            """);
        // These handlers are added first, so a tap is recorded before a handler of the test hides
        // or disables the button.
        foreach (string name in new[] { "Under", "Over" }) screen.Get<Button>(name)!.Tapped += () => taps.Add(name);
    }

    /// <summary>
    /// With 0.5 seconds and four clicks, those at 0.5 and 1.0 are ignored and the one at 1.5
    /// reaches Under. A single pause of 1.1 seconds is enough as well. Twelve clicks 0.2 seconds
    /// apart never reach it, although they last more than two seconds.
    /// </summary>
    [TestCase(0.1f, 2, ExpectedResult = "Over")]
    [TestCase(0.3f, 2, ExpectedResult = "Over")]
    [TestCase(0.3f, 3, ExpectedResult = "Over")]
    [TestCase(0.5f, 2, ExpectedResult = "Over")]
    [TestCase(0.5f, 4, ExpectedResult = "Over Under")]
    [TestCase(1.1f, 2, ExpectedResult = "Over Under")]
    [TestCase(0.2f, 12, ExpectedResult = "Over")]
    public string Control_that_was_uncovered_by_the_first_click_ignores_quick_ones(float apart, int clicks)
    {
        screen.Get<Button>("Over")!.Tapped += () => screen.Find("Over")!.Active = false;
        Click(clicks, apart);
        return string.Join(" ", taps);
    }

    [Test]
    public void Button_that_costs_something_needs_a_pause_after_clicks_on_something_else()
    {
        screen.Get<Button>("Under")!.Costs = true;
        screen.Get<Button>("Over")!.Tapped += () => screen.Find("Over")!.Active = false;
        // Eight clicks a second apart reach only Over. Under accepts such a pace in other tests,
        // but not when it costs something.
        Click(8, 1);
        Assert.That(taps, Is.EqualTo(new[] { "Over" }));
        // Together with the second that Click waits after its last click, the pause is 1.6
        // seconds. After it, three quick clicks count, which makes four taps.
        Seconds(0.6f);
        Click(3, 0.1f);
        Assert.That(taps, Has.Count.EqualTo(4));
    }

    /// <summary>Such as "One more", which disappears until the player has seen what he has got.</summary>
    [Test]
    public void Button_that_costs_something_comes_back_and_answers_a_player_who_still_clicks()
    {
        var over = screen.Find("Over")!;
        over.Get<Button>()!.Costs = true;
        // Over gets all three clicks at first. While it is hidden, Under answers one of three;
        // when Over returns, it answers two of three, although the player hasn't paused.
        foreach (bool isShown in new[] { true, false, true })
        {
            over.Active = isShown;
            Click(3, 0.6f);
        }
        Assert.That(taps, Is.EqualTo(new[] { "Over", "Over", "Over", "Under", "Over", "Over" }));
    }

    [Test]
    public void Control_that_stays_in_place_answers_each_click()
    {
        Click(10, 0.1f);
        Assert.That(taps, Has.Count.EqualTo(10));
    }

    [Test]
    public void Button_that_undoes_its_first_click_or_was_disabled_by_it_ignores_quick_ones()
    {
        var button = screen.Get<Button>("Over")!;
        button.Undoes = true;
        Click(3, 0.3f);
        // Only the first of three clicks counts, and the pointer says that it ignored the last
        // one.
        Assert.That((taps.Count, Ui.Pointer.IsIgnored), Is.EqualTo((1, true)));
        // Click has already waited 0.3 seconds, so the next click comes after 0.8 seconds and
        // counts.
        Seconds(0.5f);
        Click(1, 0.3f);
        Assert.That(taps, Has.Count.EqualTo(2));

        Seconds(0.5f);
        button.Undoes = false;
        button.Refused = () => taps.Add("refused");
        // Runs after the tap is recorded. The first click makes three taps and leaves the button
        // usable, the second makes four and disables it. The remaining two must neither tap nor
        // call Refused.
        button.Tapped += () => button.Usable = taps.Count < 4;
        Click(4, 0.2f);
        Assert.That(taps, Has.Count.EqualTo(4).And.None.EqualTo("refused"));
        Seconds(0.5f);
        Click(1, 0.2f);
        Assert.That(taps[^1], Is.EqualTo("refused"), "a player who asks again is told why");
    }

    [Test]
    public void Second_click_of_a_double_click_leaves_the_caret_in_the_field_that_the_first_one_opened()
    {
        var field = Show("""
            <object name="Name" place="topleft 200 40"><Canvas/><TextInput/><object name="Text"><Label/></object></object>
            """).Get<TextInput>()!;
        // The field is in the corner, away from the clicks. Without the protection the second
        // click, which lands beside it, would take the focus away again.
        screen.Get<Button>("Over")!.Tapped += () =>
        {
            screen.Find("Over")!.Active = false;
            Ui.Focus = field;
        };
        Click(2, 0.2f);
        Assert.That(Ui.Focus, Is.SameAs(field));
        // After a longer pause, a click beside the field counts as usual and removes the focus.
        Seconds(1);
        Click(1, 0.2f);
        Assert.That(Ui.Focus, Is.Null);
    }

    [Test]
    public void Control_ignores_a_quick_click_if_it_has_moved_there_but_not_beside_the_first_one()
    {
        // Hits the list row 100 units to the right of the middle. The quick click on Over that
        // follows counts, because it is in another place.
        Click(1, 0.1f, middle + new Vector2(100, 0));
        Click(1, 0.1f);
        // Moves Over away, so that Under lies below the pointer. The next quick click must not
        // reach it.
        screen.Get<Rect>("Over")!.Offset = new(0, 200);
        Click(1, 0.1f);
        Assert.That(taps, Is.EqualTo(new[] { "Over" }));
    }

    /// <summary>
    /// Rows, windows and texts follow each other as fast as a player can see that there is another one.
    /// </summary>
    [TestCase(1, ExpectedResult = 12)]
    [TestCase(2, ExpectedResult = 12)]
    [TestCase(3, ExpectedResult = 12)]
    [TestCase(5, ExpectedResult = 6)]
    [TestCase(8, ExpectedResult = 4)]
    public int Next_row_takes_a_click_once_it_has_been_visible_for_a_moment(int clicksPerSecond)
    {
        // Leaves only the list, whose current row covers the clicked point. At five clicks a
        // second 6 of 12 count, as if every second one did; at eight a second 4 count, as if every
        // third did. At three a second, 0.33 seconds are enough for each.
        screen.Find("Over")!.Active = screen.Find("Under")!.Active = false;
        // More entries than clicks, so the list can't run out and limit the count.
        var letters = Enumerable.Range(1, 20).Select(static number => $"{number}").ToList();
        var list = screen.Get<Column>("List")!;
        Fill();
        Click(12, 1f / clicksPerSecond, new(640, 500));
        return taps.Count;

        // Shows the rows again after each tap, with the next entry in the place of the removed
        // one. Tapped is assigned and not added to, so a row that is used again keeps no handler
        // of an earlier entry.
        void Fill() => list.Show(letters, (row, letter) => row.Get<Button>()!.Tapped = () =>
        {
            taps.Add(letter);
            letters.Remove(letter);
            Fill();
        });
    }

    [Test]
    public void Quick_click_counts_after_a_drag_and_for_a_player_who_names_his_aim()
    {
        screen.Get<Button>("Over")!.Tapped += () => screen.Find("Over")!.Active = false;
        // Clicks by name count even though Under was uncovered a moment ago, unlike clicks at a
        // point.
        Ui.Click("Over");
        Ui.Click("Under");
        // Gives the drag a receiver. The drag itself must add no tap, and the click right after it
        // counts although Over has only just returned.
        screen.Add<TouchArea>().Dragged = _ => { };
        Ui.Drag("Under", new(20, 0));
        screen.Find("Over")!.Active = true;
        Click(1, 0.1f);
        Assert.That(taps, Is.EqualTo(new[] { "Over", "Under", "Over" }));
    }

    /// <summary>
    /// Presses and releases at one point, the middle if none is given. The pause also follows the
    /// last click, so it adds to a later call of Seconds.
    /// </summary>
    void Click(int times, float apart, Vector2? place = null)
    {
        for (int i = 0; i < times; i++)
        {
            Ui.Pointer.Down(place ?? middle);
            Ui.Pointer.Up(place ?? middle);
            Seconds(apart);
        }
    }
}
