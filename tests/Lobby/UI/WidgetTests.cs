/*
 * Tries small screen elements one at a time. Each element test builds a scene from a short inline
 * template or opens the widgets exhibit through Exhibited, sends clicks or pointer events, lets
 * game time pass and then reads the element's state. The waits belong to the checks: many asserts
 * hold only because of how long the steps before them took, so changing one wait can change what a
 * later line proves.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Small elements that many views share.</summary>
public sealed class WidgetTests : GameBed
{
    /// <summary>
    /// The rows raise all three values together, so they pin the total for a weak, a middling and a
    /// strong device (0, 4 and 8 points), not what each part adds.
    /// </summary>
    [TestCase(3072, 1800, 1024, 4)]
    [TestCase(8192, 3000, 2048, 8)]
    [TestCase(2048, 1600, 512, 0)]
    public void Device_gets_points_for_its_hardware(int memory, int speed, int graphics, int points)
    {
        Loop.Device.Memory = memory;
        Loop.Device.ProcessorSpeed = speed;
        Loop.Device.GraphicsMemory = graphics;
        Assert.That(DeviceSpec.getDeviceSpecPoint(), Is.EqualTo(points));
    }

    /// <summary>
    /// Both endings, "Boss" and "(Clone)", have to be ignored to arrive at "joan". Not.Null is
    /// needed because two missing sprites would also be the same.
    /// </summary>
    [Test]
    public void Copied_unit_and_boss_have_the_face_of_their_unit() =>
        Assert.That(ThumbnailManager.getThumbnail("joanBoss(Clone)"),
            Is.SameAs(HeroFace.GET_FACE_SPRITE("joan")).And.Not.Null);

    [Test]
    public void Frame_rate_is_that_of_the_pictures_and_not_of_the_game()
    {
        var label =
            Loop.Templates.Read(
                "<object name='Screen'><Canvas/><object name='Speed' place='center 90 30'><Label/><FPSCounter/></object></object>")
                .Copy().Get<Label>("Speed")!;
        // Each round moves the game on by an extra half frame before Frame, so counting game steps
        // would give another figure than counting pictures.
        for (int frame = 0; frame < 40; frame++)
        {
            Loop.Advance(FrameTime / 2);
            Frame();
        }
        Assert.That(label.Text, Is.EqualTo("20 FPS"));
    }

    [Test]
    public void Progress_bar_started_again_keeps_its_speed()
    {
        var bar =
            Loop.Templates.Read(
                "<object name='Screen'><Canvas/><object name='Bar' place='center 90 30'><Image/><ProgressBar/></object></object>")
                .Copy().Get<ProgressBar>("Bar")!;
        // The template does not fill _bar, so the image of the same object is put in before the
        // bar starts.
        bar._bar = bar.Object.Get<Image>();
        bar.SetPercentage();
        bar.SetPercentage();
        Seconds(1);
        // Two runs filling the bar at once would carry it further than one; a bar that stood still
        // would stay below 0.2.
        Assert.That(bar._bar!.Amount, Is.InRange(0.2f, 0.45f));
    }

    [Test]
    public void Tapped_button_bounces_and_a_held_one_shows_a_tooltip()
    {
        var screen = Loop.Templates.Read("""
            <object name='Screen'><Canvas/>
              <object name='Buy' place='center 90 90'><Image/><Button/></object>
              <object name='Fact' place='left 0 0 90 90'><Image/><ToolTipGenerator tooltip='/Tip'/></object>
              <object name='Tip' place='top 0 0 90 30'><Label text='so'/></object>
            </object>
            """).Copy();
        var (button, tip) = (screen.Find("Buy")!, screen.Find("Tip")!);
        Ui.Click("Buy");
        // Starts at the resting scale. The smallest value is looked for frame by frame, because
        // the bounce is over when the loop ends and the final scale no longer shows it.
        float least = 1;
        for (int frame = 0; frame < 10; frame++)
        {
            Seconds(FrameTime);
            least = MathF.Min(least, button.Transform.LocalScale.X);
        }
        Assert.That((least, button.Transform.LocalScale),
            Is.EqualTo((0.75f, Vector3.One)).Using<float>((a, b) => MathF.Abs(a - b) < 0.001f));

        Ui.Click("Buy");
        Seconds(0.1f);
        // Set in the middle of the bounce. The bounce must give way to this scale instead of
        // writing its own resting scale over it at the end.
        button.Transform.LocalScale = new(2, 2, 1);
        Seconds(0.4f);
        Assert.That(button.Transform.LocalScale, Is.EqualTo(new Vector3(2, 2, 1)), "an animation has enlarged it");

        Ui.Click("Fact");
        // Waits after the release, so that a tooltip that came late would be noticed.
        Seconds(0.3f);
        Assert.That(tip.Active, Is.False, "a short tap shows no tooltip");
        var at = screen.Get<Rect>("Fact")!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        // Long enough for both the delay and the fading in, so Alpha has reached 1.
        Seconds(0.4f);
        Assert.That(tip.Get<Group>()!.Alpha, Is.EqualTo(1));
        Ui.Pointer.Up(at);
        Seconds(0.3f);
        Assert.That(tip.Active, Is.False);
    }

    [Test]
    public void Tap_on_a_picker_list_takes_an_entry_and_a_drag_does_not()
    {
        var list = Exhibited("Texts").Get<PickerList>()!;
        Assert.That((list.Icons.Count, Said(0), Said(29)), Is.EqualTo((30, "Item 0", "Item 29")));
        var second = list.Icons[1].Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(second);
        // Moving 20 units between press and release is what makes this a drag.
        Ui.Pointer.Move(second + new Vector2(0, -20));
        Ui.Pointer.Up(second + new Vector2(0, -20));
        Seconds(2);
        Assert.That(list.Icons, Has.Count.EqualTo(30));
        // Measured again, because the drag may have left the entry elsewhere once the list came to
        // rest.
        second = list.Icons[1].Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(second);
        Ui.Pointer.Up(second);
        // The entry at place 1 is gone and the next has moved up: 30 becomes 29, and place 1 now
        // says "Item 2".
        Assert.That((list.Icons.Count, Said(0), Said(1)), Is.EqualTo((29, "Item 0", "Item 2")));
        list.ClearIcons();
        // Removing from an empty list must not throw.
        list.RemoveIcon(0);
        Assert.That(list.Icons, Is.Empty);

        string Said(int place) => list.Icons[place].GetBelow<Label>()!.Text;
    }

    [Test]
    public void Held_minus_button_continues_and_a_dragged_object_follows_the_pointer()
    {
        var stepper = Exhibited("Stepper").Get<NumericStepper>()!;
        var minus = stepper.Minus!.Get<Rect>()!.ScreenBox().Center;
        Ui.Pointer.Down(minus);
        // The press itself counts once, before any time passes.
        Assert.That(stepper._num, Is.EqualTo(-1));
        Seconds(0.45f);
        Assert.That(stepper._num, Is.EqualTo(-1));
        Seconds(0.3f);
        Ui.Pointer.Up(minus);
        // Repeating starts after 0.45 s; by 0.75 s two to four more steps have come. The range
        // leaves room for the exact frame.
        Assert.That(stepper._num, Is.InRange(-5, -3));

        var thing = Loop.Scenes.Find("Followers/Drag")!.Get<Rect>()!;
        // The target is fixed before the drag. The object is grabbed at its centre, so its centre
        // must end where the pointer does.
        var (from, to) = (thing.ScreenBox().Center, thing.ScreenBox().Center + new Vector2(200, 60));
        Ui.Pointer.Down(from);
        Ui.Pointer.Move(to);
        Ui.Pointer.Up(to);
        Assert.That(Vector2.Distance(thing.ScreenBox().Center, to), Is.LessThan(0.1f));
    }

    [Test]
    public void Switch_ignores_taps_while_its_knob_moves()
    {
        var button = Exhibited("Switch").Get<ImageToggleBtn>()!;
        var knob = button.toggleBtn!.Get<Rect>()!;
        float off = knob.Offset.X;
        Ui.Click("Switch");
        Seconds(0.1f);
        // Falls into the knob's movement. If it counted, the switch would be off again below.
        Ui.Click("Switch");
        Seconds(0.3f);
        float on = knob.Offset.X;
        Assert.That((button._isOn, on > off), Is.EqualTo((true, true)));
        Ui.Click("Switch");
        Seconds(0.3f);
        Assert.That((button._isOn, knob.Offset.X), Is.EqualTo((false, off)));
        // No time passes before the check, so state and knob must both change at once.
        button.noMoveEffectSwitch();
        Assert.That((button._isOn, knob.Offset.X), Is.EqualTo((true, on)));
    }

    [Test]
    public void Sprite_sheet_plays_from_the_upper_left_and_stops_during_a_pause()
    {
        var image = Loop.Templates.Read(
            "<object name='Screen'><Canvas/><object name='Sheet' place='center 90 90'><Image/><TextureAnimation/></object></object>")
            .Copy().Get<Image>("Sheet")!;
        List<(int Column, int Row)> seen = [];
        for (int frame = 0; frame < 80; frame++)
        {
            Seconds(FrameTime);
            // Turns the cut's corner into a cell of a 3 by 3 sheet. Y grows upwards while rows
            // count from the top: a corner at (1/3, 2/3) gives column 1, row 0.
            var at = ((int)MathF.Round(image.CutFrom.X * 3), 2 - (int)MathF.Round(image.CutFrom.Y * 3));
            // A cell that stays for several frames is noted once.
            if (seen.Count == 0 || seen[^1] != at) seen.Add(at);
            // After the eleventh frame the clock stands still for two seconds. A sheet that ran on
            // would skip cells and break the order.
            if (frame != 10) continue;
            Loop.Clock.Scale = 0;
            Seconds(2);
            Loop.Clock.Scale = 1;
        }
        // Expects (0,0), (1,0), (2,0), (0,1) and so on to (2,2), nine cells and no tenth.
        Assert.That(seen,
            Is.EqualTo(from row in Enumerable.Range(0, 3) from column in Enumerable.Range(0, 3) select (column, row)));
    }

    /// <summary>
    /// Opens the whole exhibit and gives it a moment to set itself up before the name is looked
    /// for.
    /// </summary>
    SceneObject Exhibited(string name)
    {
        new WidgetsExhibit().Open(Loop, new Settings());
        Seconds(0.1f);
        return Loop.Scenes.Find(name)!;
    }
}
