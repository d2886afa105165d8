/*
 * Compares pixels of a real window with colours worked out by hand. A test first calls Open, which
 * sets the window, the host and the screen that Close disposes of, then places areas with Cover or
 * panels with AddPanels, and calls Picture to draw. Picture returns a function that looks up the
 * colour at a place in the interface, and IsSame compares it with the expected one. Places are
 * measured from the centre with y upwards, so the same numbers hold for each window size. After a
 * change to the scene, Picture must be called again.
 */
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

/// <summary>Draws coloured areas in a real window, and reads the pixels at the places where they should be.</summary>
public sealed class DrawnPictureTests : GameBed
{
    /// <summary>Greatest difference in each colour channel. Graphics drivers round differently.</summary>
    const int Tolerance = 4;

    static readonly Color Red = new(200, 0, 0), Green = new(0, 160, 0), Blue = new(0, 0, 220),
        Back = new(100, 100, 100), Fog = new(40, 80, 120);

    /// <summary>
    /// Set by Open and not in a SetUp method, because the window size comes from the test case.
    /// </summary>
    GameWindow window = null!;
    GameHost host = null!;
    SceneObject screen = null!;

    [TearDown]
    public void Close()
    {
        // The host goes first, because it was made with the window and draws into it.
        host.Dispose();
        window.Dispose();
    }

    [TestCase(1280, 720)]
    [TestCase(800, 800, Description = "with black bars above and below")]
    [TestCase(1000, 300, Description = "with black bars at both sides")]
    public void Interface_has_its_colours_in_every_window(int width, int height)
    {
        Open(width, height);
        // The background comes first, since later areas are drawn over earlier ones.
        Cover(screen, default, Ui.Size, Back);
        Cover(screen, new(-500, 300), new(60, 60), Red);
        // An alpha of 128 out of 255 is about a half, so green over the background gives about
        // (50, 130, 50).
        Cover(screen, new(500, 300), new(60, 60), Green with { A = 128 });
        // The mask reaches from x -530 to -470 and the blue area from -490 to -430. Blue may
        // therefore be seen at -480, but not at -460.
        var mask = Cover(screen, new(-500, 0), new(60, 60), Red).Add<Mask>();
        Cover(mask.Object, new(40, 0), new(60, 60), Blue);
        // As a whole, blue first covers red and the result is then faded, which gives (50, 50,
        // 160) in the middle. If both were faded separately, red would shine through: about (75,
        // 25, 135).
        var group = Cover(screen, new(500, 0), new(60, 60), Red).Add<Group>();
        (group.Alpha, group.Whole) = (0.5f, true);
        Cover(group.Object, default, new(30, 30), Blue);
        var coin = Cover(screen, new(-500, -300), new(60, 60), Color.White).Get<Image>()!;
        (coin.Sprite, coin.Grey) = (Resources.Load<Sprite>("etc/gold_big"), true);
        var eye = new SceneObject("Camera").Add<Camera>();
        eye.Picture = new LivePicture(200, 200);
        AddPanels(eye);
        // Two units of the world fill the 50 from the centre to the edge of this area, so panels
        // one unit off the centre are expected 25 away: at x 475 and 525, and at y -275.
        Cover(screen, new(500, -300), new(100, 100), Color.White).Get<Image>()!.Sprite = eye.Picture.Sprite;

        var drawn = Picture();
        Assert.That(new[]
        {
            ("opaque", At(-500, 300), Red), ("beside it", At(-460, 300), Back),
            ("half transparent", At(500, 300), Mix(Green, Back)),
            ("masked", At(-480, 0), Blue), ("outside the mask", At(-460, 0), Back),
            ("fading as one picture", At(500, 0), Mix(Blue, Back)), ("behind its top", At(520, 20), Mix(Red, Back)),
            ("left in a live picture", At(475, -300), Red), ("right in it", At(525, -300), Green),
            ("above in it", At(500, -275), Blue),
        }.Where(point => !IsSame(drawn(point.Item2), point.Item3))
        .Select(point => $"{point.Item1}: {drawn(point.Item2)}"), Is.Empty);
        // Equal channels alone would also fit the background, which is grey itself, so the colour
        // must differ from it too.
        var grey = drawn(At(-500, -300));
        Assert.That(grey.R == grey.G && grey.G == grey.B && !IsSame(grey, Back), $"a grey picture: {grey}");
        group.Object.Active = false; // Without a fading layer, another shader draws the grey picture.
        Assert.That(IsSame(Picture()(At(-500, -300)), grey), "a grey picture without a fading one");
        coin.Grey = false;
        // Gold has little blue, so its blue must drop below the grey value once the colour is
        // back.
        Assert.That(Picture()(At(-500, -300)).B, Is.LessThan(grey.B), "the golden picture has its colour again");
    }

    [TestCase(false, 1280)]
    [TestCase(true, 800)]
    public void World_is_drawn_where_the_interface_expects_it(bool smooth, int width)
    {
        Open(width, 720);
        // Set before the first picture, so that all pictures of this case are drawn with it.
        host.SmoothEdges = smooth;
        var eye = new SceneObject("Camera").Add<Camera>();
        AddPanels(eye);
        var light = new SceneObject("Light").Add<Light>();
        light.Fog = Fog;
        var drawn = Picture();
        Assert.That(
            Panels.Where(panel => !IsSame(drawn(Ui.FromWorld(panel.At)!.Value), panel.Color))
                .Select(panel => $"{panel.Color}: {drawn(Ui.FromWorld(panel.At)!.Value)}"), Is.Empty);
        // The panels lie one unit away from the centre with a size of 0.4, so none of them covers
        // it.
        Assert.That(IsSame(drawn(Ui.Size / 2), Fog), $"nothing but fog: {drawn(Ui.Size / 2)}");
        eye.Grey = 1;
        var grey = Picture()(Ui.FromWorld(Panels[0].At)!.Value);
        Assert.That(Math.Abs(grey.R - grey.G) + Math.Abs(grey.G - grey.B), Is.LessThan(Tolerance),
            $"without colour: {grey}");
        (eye.Grey, eye.Blur) = (0, 1);
        // One picture is drawn with the old fog and blur, so anything kept from it would discolour
        // the next one.
        Picture();
        (light.Fog, eye.Transform.Position) = (Red, new(0, 0, 9)); // Now the panels are behind the camera.
        var blurred = Picture()(Ui.Size / 2);
        Assert.That(IsSame(blurred, Red), $"blurred: {blurred}");
    }

    /// <summary>Three panels in front of a camera: at the left, at the right and above.</summary>
    static (Vector3 At, Color Color)[] Panels => [(new(-1, 0, 4), Red), (new(1, 0, 4), Green), (new(0, 1, 4), Blue)];

    static void AddPanels(Camera eye)
    {
        // The angle is twice the arctangent of 2 / 4.
        eye.FieldOfView = 53.13f; // At a distance of 4 the picture shows two units to each side.
        foreach (var (at, color) in Panels)
        {
            var panel = new SceneObject("Panel").Add<Panel>();
            // A length of 0 keeps the panel from ending, however many frames Picture needs.
            panel.Length = 0;
            panel.Color = color;
            panel.Transform.Position = at;
        }
    }

    void Open(int width, int height)
    {
        window = GameWindow.Open(new(width, height), played: false);
        host = new(Loop, window, null);
        screen = new SceneObject("Screen").Add<Canvas>().Object;
    }

    /// <summary>
    /// Places an area by its distance from the centre of its parent. The returned object can be the
    /// parent of further areas, as for the mask and the group.
    /// </summary>
    static SceneObject Cover(SceneObject parent, Vector2 at, Vector2 size, Color color)
    {
        var image = new SceneObject("Area", parent).Add<Image>();
        image.Color = color;
        image.Rect.Offset = at;
        image.Rect.Size = size;
        return image.Object;
    }

    /// <summary>A place in the interface, by its distance from the centre.</summary>
    Vector2 At(float x, float y) => Ui.Size / 2 + new Vector2(x, y);

    /// <summary>Draws the window, and returns a function for the colour at a place in the interface.</summary>
    Func<Vector2, Color> Picture()
    {
        // Draws at least one frame, and goes on while the host still waits for something, as the
        // picture would be incomplete until then.
        do
        {
            host.Advance(FrameTime);
            host.Draw();
        }
        while (host.Waits);
        byte[] pixels = host.Read();
        var (width, height) = window.Pixels;
        return place =>
        {
            // Rows are counted from the top and a pixel takes three bytes. With a density of 1 in
            // a window of 1280 x 720, a place 500 left of the centre and 300 above it is in row 60
            // and column 140, so its first byte is (60 * 1280 + 140) * 3 = 230820.
            var at = (place - Ui.Size / 2) * Ui.Density;
            int first = ((int)(height / 2f - at.Y) * width + (int)(width / 2f + at.X)) * 3;
            return new(pixels[first], pixels[first + 1], pixels[first + 2]);
        };
    }

    /// <summary>
    /// The halves are rounded down, and the tolerance covers the difference to what the driver
    /// draws.
    /// </summary>
    static Color Mix(Color one, Color other) =>
        new((byte)((one.R + other.R) / 2), (byte)((one.G + other.G) / 2), (byte)((one.B + other.B) / 2));

    /// <summary>
    /// The channel that differs most decides: (50, 130, 50) and (52, 127, 50) are 3 apart and count
    /// as the same. Alpha is ignored.
    /// </summary>
    static bool IsSame(Color one, Color other) =>
        Math.Max(Math.Abs(one.R - other.R),
            Math.Max(Math.Abs(one.G - other.G), Math.Abs(one.B - other.B))) <= Tolerance;

    /// <summary>A square of one colour that faces the camera.</summary>
    sealed class Panel : Effect
    {
        public Color Color { get; set; }

        /// <summary>
        /// Nothing here depends on age, so the panel looks the same in whichever frame is read.
        /// </summary>
        public override void Draw(Quads quads) =>
            quads.Billboard(EffectSprite.Full, Transform.Position, 0.4f, 0, Quads.Rgba(Color.ToVector(), 1));
    }
}
