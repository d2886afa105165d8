/*
 * Checks that a live portrait doesn't cut off a figure while it moves. The portrait loads its
 * figure over several frames, a clip is played, and then each vertex is projected with the camera
 * that renders the picture.
 */
namespace Fablemarch.Game.Tests;

public sealed class PortraitTests : GameBed
{
    [TestCase("joan", "show")]
    [TestCase("creature", "cheer")]
    [TestCase("redhood", "show")]
    public void Live_portrait_shows_everything_that_the_figure_holds_in_the_free_space(string name, string clip)
    {
        Loop.View.HasWindow = true;
        var place = new SceneObject("Place", new SceneObject("Screen").Add<Canvas>().Object);
        place.Add<Rect>().AnchorTo(Anchor.Center, Vector2.Zero, new(330, 430));
        var portrait = place.Add<Portrait>();
        portrait.Crop = PortraitCrop.Whole;
        portrait.Live = true;
        portrait.Figure = name;
        for (int i = 0; i < 100 && portrait.Model == null; i++) Seconds(FrameTime);
        var figure = portrait.Model!;
        figure.Object.Get<ClipPlayer>()!.Play(clip);
        Seconds(1.2f);
        // The camera that renders into a picture is the portrait's. Its projection needs the same
        // aspect ratio as the place, 330 to 430.
        var camera = Loop.View.Cameras.ToArray().Single(static one => one.Picture != null);
        var projection = camera.Projection(330 / 430f);
        float edge = 1 / portrait.Beyond;
        foreach (var vertex in figure.Model!.Vertices)
        {
            // The lowest byte of Skin is the index of a bone, whose matrix moves the vertex to its
            // current pose.
            var point = Vector3.Transform(vertex.Pos, figure.Bones[(int)(vertex.Skin & 0xFF)]);
            var seen = Vector4.Transform(new Vector4(point, 1), projection) / edge;
            // The picture ends at 1, and 0.08 more is tolerated. Both sides and the top are
            // checked, but not the bottom, where a portrait may cut the figure.
            Assert.That((MathF.Abs(seen.X / seen.W) < 1.08f, seen.Y / seen.W < 1.08f), Is.EqualTo((true, true)),
                $"{point - figure.Transform.Position}");
        }
    }
}
