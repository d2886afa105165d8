/*
 * Checks small helpers and widgets one at a time, without a server: device points, unit portraits,
 * the frame counter, the button bounce and the tooltip. The widget tests build a tiny screen from
 * markup, let game time pass with Seconds and then look at the objects.
 */
namespace Fablemarch.Lobby.Tests;

/// <summary>Small things that many screens carry.</summary>
public sealed class WidgetTests : GameBed
{
    [TestCase(3072, 1800, 1024, 4)]
    [TestCase(8192, 3000, 2048, 8)]
    [TestCase(2048, 1600, 512, 0)]
    public void A_machine_is_worth_so_many_points(int memory, int speed, int graphics, int points)
    {
        (Loop.Device.Memory, Loop.Device.ProcessorSpeed, Loop.Device.GraphicsMemory) = (memory, speed, graphics);
        Assert.That(DeviceSpec.getDeviceSpecPoint(), Is.EqualTo(points));
    }

    /// <summary>
    /// Both the Boss ending and the (Clone) mark must be dropped to get from joanBoss(Clone) to
    /// joan. Not.Null is needed because two missing pictures would also count as the same.
    /// </summary>
    [Test]
    public void A_copy_and_a_boss_have_the_face_of_their_unit() =>
        Assert.That(ThumbnailManager.getThumbnail("joanBoss(Clone)"), Is.SameAs(HeroFace.GET_FACE_SPRITE("joan")).And.Not.Null);

    [Test]
    public void Frames_are_counted_by_the_half_second()
    {
        var label = Loop.Templates.Read("<object name='Screen'><Canvas/><object name='Speed' place='center 90 30'><Label/><FPSCounter/></object></object>").Copy().Get<Label>("Speed")!;
        Seconds(1.2f);
        // Half a second holds 15 or 16 frames, depending on where it begins, and twice that is 30
        // or 32.
        Assert.That(label.Text, Is.EqualTo("30 FPS").Or.EqualTo("32 FPS"));
    }

    [Test]
    public void A_tap_is_answered_by_a_bounce_and_a_held_finger_by_a_tip()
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
        float least = 1;
        // Goes frame by frame because the smallest scale lasts just a moment; after ten frames the
        // button must be back at full size.
        for (int frame = 0; frame < 10; frame++)
        {
            Seconds(FrameTime);
            least = MathF.Min(least, button.Transform.LocalScale.X);
        }
        Assert.That((least, button.Transform.LocalScale), Is.EqualTo((0.75f, Vector3.One)).Using<float>((a, b) => MathF.Abs(a - b) < 0.001f));

        Ui.Click("Fact");
        Seconds(0.3f);
        Assert.That(tip.Active, Is.False, "a short touch shows nothing");
        var at = screen.Get<Rect>("Fact")!.ScreenBox().Center;
        Ui.Pointer.Down(at);
        // Waiting and fading in must both fit into these 0.4 seconds, as the tip is expected to be
        // fully visible at their end.
        Seconds(0.4f);
        Assert.That(tip.Get<Group>()!.Alpha, Is.EqualTo(1));
        Ui.Pointer.Up(at);
        Seconds(0.3f);
        Assert.That(tip.Active, Is.False);
    }
}
