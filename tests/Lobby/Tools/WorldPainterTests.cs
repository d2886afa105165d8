/*
 * Draws small scenes of units, stages and portraits through a GameHost at 320 by 180 pixels and
 * judges the bytes that are read back. A test builds its scene with Enter or ShowPortraits, takes
 * a finished image with Picture, changes something and takes another, so that a difference between
 * two arrays comes from that change. Tests about the order in which portraits are drawn call
 * Advance, Draw or Frame themselves, because Picture runs past the frames in between. A picture
 * has three bytes for each pixel and its rows follow one another, and the index arithmetic here
 * depends on that.
 */
using Fablemarch.Desktop;

namespace Fablemarch.Lobby.Tests;

public sealed class WorldPainterTests : GameBed
{
    /// <summary>
    /// Compares four pictures: both units opaque, the monster at opacity 0.3, the hero alone, and
    /// no unit. Where the opacity changed a pixel, the hero must be visible in the third picture,
    /// or else the background shone through the monster.
    /// </summary>
    [Test]
    public void Transparent_monster_shows_only_the_unit_behind_it([Values] bool smooth)
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        using var host = new GameHost(Loop, window, null) { SmoothEdges = smooth };
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Transform.Position = new(0, 2, -12);
        // The camera stands at depth -12, so the hero at 3 is behind the monster at 0.
        Figure hero = Enter("joan", 3), monster = Enter("hrym", 0);
        byte[] whole = Picture(host);
        // Picture has to come through the prewarming to the same image as before, and the flag
        // must be cleared by then.
        Loop.View.IsPrewarming = true;
        Assert.That(Picture(host), Is.EqualTo(whole), "units are drawn only after the start");
        Assert.That(Loop.View.IsPrewarming, Is.False);
        monster.Opacity = 0.3f;
        byte[] thin = Picture(host);
        // The order matters: the hero is still active in the first of these two pictures and gone
        // in the second.
        monster.Object.Active = false;
        byte[] alone = Picture(host);
        hero.Object.Active = false;
        byte[] empty = Picture(host);

        // These are positions of bytes, not of pixels, so one pixel can occur up to three times.
        int[] seen = [.. Enumerable.Range(0, whole.Length).Where(at => whole[at] != thin[at])];
        // Without this check, a monster that ignores its opacity would pass, since the count below
        // would be zero for an empty list.
        Assert.That(seen, Has.Length.GreaterThan(100));
        // The division rounds down to the first byte of the pixel: 7 / 3 * 3 is 6, so bytes 6 to 8
        // are compared. If all three are equal with and without the hero, no unit is behind that
        // point.
        Assert.That(seen.Count(at => Enumerable.Range(at / 3 * 3, 3).All(part => alone[part] == empty[part])), Is.Zero,
            "the monster is opaque where no unit is behind it");
    }

    /// <summary>
    /// Draws units on a battlefield, and compares the average colours of 40 areas. If a change of the drawing is
    /// intended, copy the new colours from the message.
    /// </summary>
    [Test]
    public void Battlefield_has_its_light_and_colours()
    {
        // Each of the 40 areas is 40 pixels wide and 36 high. The tolerance applies to each colour
        // part of an area, on a scale up to 255.
        const int Columns = 8, Rows = 5, Width = 320, Height = 180, Tolerance = 4;
        const string Expected = """
            739b6c 7ca172 749a6d 8f927b 8a9873 7a9f71 6b9568 6d9769
            b0cc69 b6c56f b6ce72 959382 a2977a bcc594 b3ce6e aecd69
            b2a98e be8059 b8d662 a5a159 afa582 b6b69b cbda7a e8c689
            c0cd93 b8916b bbdb68 bad46b b8ba9a c2bea8 c1df72 d4d786
            abcf5a b1c86d b4d666 b4d665 b0cf68 b3d16d bddb73 aed35b
            """;
        using var window = GameWindow.Open(new(Width, Height), played: false);
        using var host = new GameHost(Loop, window, null) { SmoothEdges = false };
        new SceneObject("Ground").Add<StageView>().Stage = Loop.Assets.Load<Stage>("league");
        var camera = new SceneObject("Camera").Add<Camera>();
        (camera.Transform.Position, camera.Transform.Euler) = (new(0, 3, -7), new(15, 0, 0));
        // Each unit tests other effects: the first a flash and a shadow, the second burning, the
        // third half opacity in grey. The first and third share a depth and are moved apart
        // sideways below.
        Figure whole = Enter("joan", -1), burning = Enter("hrym", 1), thin = Enter("yeti", -1);
        whole.Transform.Position += new Vector3(-2.5f, 0, 0);
        thin.Transform.Position += new Vector3(1, 0, 0);
        whole.Shadow = true;
        whole.Material = new() { Flash = new(200, 0, 0, 100) };
        burning.Material = new() { Burn = 0.5f };
        (thin.Opacity, thin.Material) = (0.5f, new() { Grey = 1 });
        AssertColors("");
        // The turned picture is compared with the same colours, so the turn may shift no area by
        // more than the tolerance.
        camera.Twirl = 1;
        AssertColors("turned by one degree: ");

        void AssertColors(string how)
        {
            byte[] pixels = Picture(host);
            string[] colors = [.. from row in Enumerable.Range(0, Rows)
                                  from column in Enumerable.Range(0, Columns)
                                  select string.Concat(
                                      Enumerable.Range(0, 3)
                                          .Select(part => $"{AverageOf(pixels, row, column, part):x2}"))];
            // Split without arguments cuts at spaces and line ends, so both sides become 240 hex
            // digits, or 120 bytes, in the order row, column, colour part.
            byte[] now = Convert.FromHexString(string.Concat(colors)),
                before = Convert.FromHexString(string.Concat(Expected.Split()));
            Assert.That(now.Zip(before).Max(part => Math.Abs(part.First - part.Second)),
                Is.LessThanOrEqualTo(Tolerance),
                $"{how}the colours are now\n{string.Join('\n', colors.Chunk(Columns).Select(row => string.Join(' ', row)))}");
        }

        // For row 1 and column 2, this covers y from 36 to 71 and x from 80 to 119. The cast cuts
        // off the fraction.
        static int AverageOf(byte[] pixels, int row, int column, int part) =>
            (int)(from y in Enumerable.Range(row * Height / Rows, Height / Rows)
                  from x in Enumerable.Range(column * Width / Columns, Width / Columns)
                  select (int)pixels[(y * Width + x) * 3 + part]).Average();
    }

    [Test]
    public void Previous_screen_with_its_portrait_stays_until_all_portraits_of_the_next_one_are_drawn()
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        using var host = new GameHost(Loop, window, null) { SmoothEdges = false };
        var first = ShowPortraits(1);
        new SceneObject("Scene", first).Add<Camera>().Transform.Position = new(2, 1, -4);
        byte[] before = Picture(host);
        // An image of one plain colour has at most three different byte values.
        Assert.That(before.Distinct().Count(), Is.GreaterThan(10), "the portrait is missing");

        first.DestroyNow();
        ShowPortraits(2);
        // One single frame, because Picture would go on until the new screen is complete.
        host.Advance(FrameTime);
        host.Draw();
        Assert.That(host.Reads, "without a graphics card, only one new portrait is drawn in each frame");
        Assert.That(host.Read(), Is.EqualTo(before));
        Assert.That(Picture(host), Is.Not.EqualTo(before));
    }

    [Test]
    public void Live_portraits_take_turns_if_each_frame_lasts_long()
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        using var host = new GameHost(Loop, window, null) { SmoothEdges = false };
        var hero = ShowPortraits(2).GetBelow<Figure>()!;
        Picture(host); // Each of the two portraits is drawn for the first time in a frame of its own.
        byte[] before = Picture(host);

        hero.Transform.Euler = new(0, 90, 0);
        // Twelve steps pass before each drawing, as in a slow game. Two drawings must be enough to
        // renew both portraits.
        for (int i = 0; i < 2; i++)
        {
            for (int step = 0; step < 12; step++) host.Advance(FrameTime);
            host.Draw();
        }
        byte[][] rows = [.. host.Read().Chunk(320 * 3)];
        // The portraits are 400 units wide and take 100 pixels each here: columns 60 to 159 and
        // 160 to 259. Both show the same hero from the same place, so the cuts must be equal.
        byte[] left = [.. rows.SelectMany(row => row[(60 * 3)..(160 * 3)])],
            right = [.. rows.SelectMany(row => row[(160 * 3)..(260 * 3)])];
        // This comes first because two outdated portraits would be equal as well.
        Assert.That(rows.SelectMany(row => row), Is.Not.EqualTo(before));
        Assert.That(right, Is.EqualTo(left), "one of the portraits still shows the old pose");
    }

    [Test]
    public void Expected_faces_are_drawn_before_a_list_shows_them_but_after_visible_ones()
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        using var host = new GameHost(Loop, window, null) { SmoothEdges = false };
        var (portraits, atlas) = (Portraits.Of(Loop), Interface.Get(Loop).PictureAtlas);
        portraits.Expect(["joan", "yeti", "siegfried", "anansi", "medusa", "raijin", "tomoe", "nemo", "redhood"]);
        // If a frame draws one face, five of the nine are still waiting when the visible portrait
        // joins them.
        for (int i = 0; i < 4; i++) host.Frame(FrameTime);
        var visible = new SceneObject("Portrait", new SceneObject("Screen").Add<Canvas>().Object).Add<Portrait>();
        (visible.Figure, visible.Rect.Size) = ("hare", new(400, 450));
        int frames = 0;
        // Fewer than ten different byte values count as a blank screen. The limit of 30 ends the
        // loop if the face never appears, and the check below then fails.
        for (; frames < 30 && host.Read().Distinct().Count() < 10; frames++) host.Frame(FrameTime);
        Assert.That(frames, Is.LessThan(7), "frames until the visible face is there");

        for (int i = 0; i < 20; i++) host.Frame(FrameTime);
        // The picture itself isn't needed. Asking for a face that is already drawn must leave
        // nothing undrawn, while the unexpected one below adds one.
        _ = portraits.Still("redhood", PortraitCrop.Face);
        Assert.That(atlas.Undrawn, Is.Zero);
        _ = portraits.Still("kaguya", PortraitCrop.Face);
        Assert.That(atlas.Undrawn, Is.EqualTo(1), "this face was not expected");
    }

    /// <summary>Opens a screen with live pictures of a hero, side by side, and returns the screen.</summary>
    static SceneObject ShowPortraits(int count)
    {
        var screen = new SceneObject("Screen").Add<Canvas>().Object;
        // All cameras look at this one hero, so turning him changes each portrait.
        Enter("joan", 0).Object.SetParent(screen, keepPlace: true);
        for (int i = 0; i < count; i++)
        {
            var camera = new SceneObject("Camera", screen).Add<Camera>();
            (camera.Transform.Position, camera.Picture) = (new(0, 1, -4), new LivePicture(160, 180));
            var image = new SceneObject("Portrait", screen).Add<Image>();
            image.Sprite = camera.Picture.Sprite;
            image.Rect.Size = new(400, 450);
            // The first picture is centred at -200 and the second at 200, so two of them touch in
            // the middle of the screen.
            image.Rect.Offset = new(i * 400 - 200, 0);
        }
        return screen;
    }

    /// <summary>
    /// Draws at least one frame, and more as long as the host still waits for new portraits. The
    /// result is therefore the finished image, never the previous screen.
    /// </summary>
    static byte[] Picture(GameHost host)
    {
        do
        {
            host.Advance(FrameTime);
            host.Draw();
        }
        while (host.Reads);
        return host.Read();
    }

    /// <summary>
    /// Places a unit on the middle line at the given depth. Shadows are off, so a test that wants
    /// one must turn it on.
    /// </summary>
    static Figure Enter(string name, float depth)
    {
        var figure = new SceneObject(name).Add<Figure>();
        figure.Model = Loop.Current.Assets.Load<Model>(name);
        figure.Posing = true;
        figure.Shadow = false;
        figure.Transform.Position = new(0, 0, depth);
        return figure;
    }
}
