using System.Diagnostics;

namespace Fablemarch.Desktop;

/// <summary>
/// Runs the game in its window: passes time and input to the engine, draws each frame and plays sounds.
/// </summary>
sealed class GameHost : IDisposable
{
    /// <summary>Milliseconds between two frames while the window is hidden.</summary>
    const int HiddenFrameMilliseconds = 33;

    /// <summary>
    /// LoadingTime: milliseconds that the game may use for each picture of a loading screen. A machine that draws
    /// slowly shows fewer of them: loading may take twice as long as drawing, up to LongestLoading. IdleFrame:
    /// milliseconds of a frame in which nothing was loaded.
    /// </summary>
    const double LoadingTime = 12, LongestLoading = 50, IdleFrame = 0.5;

    /// <summary>After this many idle frames in a row, the game waits for background work or for time to pass.</summary>
    const int MostIdleFrames = 8;

    /// <summary>Difference to the machine's clock from which the game's clock is set again.</summary>
    static readonly TimeSpan clockTolerance = TimeSpan.FromSeconds(1);

    readonly Loop loop;
    readonly Interface ui;
    readonly GameWindow window;
    readonly Gpu gpu;
    readonly AtlasTextures pages;
    readonly WorldPainter world;
    readonly InterfacePainter front;
    readonly Input input;
    readonly AudioOutput? output;
    readonly MemoryTrimmer memoryTrimmer;
    readonly FramePacer pacer = new();
    RenderTarget? screen; // Drawn to in place of the window.
    (int Width, int Height) pixels;
    TimeSpan drawing; // Time that the last picture took.
    bool keepsPicture; // Whether the window goes on showing the last picture.

    /// <param name="output">Null for pictures, which have no sound.</param>
    public GameHost(Loop loop, GameWindow window, AudioOutput? output)
    {
        this.loop = loop;
        this.window = window;
        this.output = output;
        ui = Interface.Get(loop);
        gpu = new Gpu(window.Gl);
        var files = new PictureFiles(ui.PictureAtlas, loop);
        pages = new AtlasTextures(gpu, ui.PictureAtlas, files);
        world = new WorldPainter(gpu, loop.View, pages);
        front = new InterfacePainter(gpu, pages, files, world.TextureOf);
        GL.ReleaseShaderCompiler();
        input = new Input(window, ui);
        memoryTrimmer = new MemoryTrimmer(loop);
        loop.View.HasWindow = true;
        Resize();
    }

    /// <summary>Set if the game runs faster than real time; null for a normal game.</summary>
    public FastRun? FastRun { get; init; }

    /// <summary>Whether the processor draws, because there is no graphics card.</summary>
    public bool IsDrawnByProcessor => gpu.Software;

    public int DrawCalls => gpu.DrawCalls;

    /// <summary>Size of the picture in pixels.</summary>
    (int Width, int Height) Pixels => screen != null ? (screen.Width, screen.Height) : window.Pixels;

    /// <summary>
    /// Whether pictures for the current screen are still missing, because they are being loaded or a camera hasn't
    /// drawn them yet.
    /// </summary>
    public bool Waits => ui.PictureAtlas.Undrawn > 0 || Reads;

    /// <summary>Whether pictures are still being loaded from files.</summary>
    public bool Reads => pages.Waits || front.Waits;

    public bool SmoothEdges { set => world.SmoothEdges = value; }

    /// <summary>
    /// Runs the game in real time until the player or the game ends it. If the player closes the window, the game still
    /// ends in order, so that everything is stored.
    /// </summary>
    /// <param name="settings">Settings of the program, which are saved at the end.</param>
    /// <param name="keepsShape">Whether the window opens with the same size and mode the next time.</param>
    public void Run(DeviceMonitor monitor, Settings settings, bool keepsShape)
    {
        long last = Stopwatch.GetTimestamp();
        while (input.Read() && !loop.Ended)
        {
            float passed = (float)Stopwatch.GetElapsedTime(last).TotalSeconds;
            last = Stopwatch.GetTimestamp();
            // The machine has slept, or its clock was set. The length of the frame doesn't tell: on Linux and Mac, it
            // leaves out the time slept.
            if ((DateTime.UtcNow - loop.Clock.Utc).Duration() > clockTolerance) loop.Clock.Utc = DateTime.UtcNow;
            monitor.Update(loop.Clock.RealNow);
            for (int left = pacer.Take(passed); left > 0 && !loop.Ended; left--) Advance(FramePacer.FrameLength);
            if (loop.View.IsCovered) LoadOn(last);
            // Nothing is drawn while the window is out of sight, but a battle goes on.
            if (loop.Device.Away) Thread.Sleep(HiddenFrameMilliseconds);
            else Show();
            Pause(last);
        }
        if (!loop.Ended)
        {
            loop.Quit();
            loop.Advance(0);
        }
        if (keepsShape) window.Shape.Keep(settings);
        SettingsFile.Save(settings);
    }

    /// <summary>
    /// Behind a loading screen, runs further frames in which no time passes, until it is time for the next picture.
    /// </summary>
    public void LoadOn(long frameStart)
    {
        double end = Math.Clamp(2 * drawing.TotalMilliseconds, LoadingTime, LongestLoading), now = Passed();
        for (int idle = 0; idle < MostIdleFrames && now < end && loop.View.IsCovered && !loop.Ended;)
        {
            double before = now;
            Advance(0);
            now = Passed();
            idle = now - before < IdleFrame ? idle + 1 : 0;
            if (idle == MostIdleFrames) memoryTrimmer.Compact(); // The game waits for work in the background.
        }

        double Passed() => Stopwatch.GetElapsedTime(frameStart).TotalMilliseconds;
    }

    /// <summary>Advances the game by the given seconds and draws one frame.</summary>
    public void Frame(float seconds)
    {
        Advance(seconds);
        Show();
    }

    /// <summary>Draws one frame and shows it in the window.</summary>
    public void Show()
    {
        long start = Stopwatch.GetTimestamp();
        Draw();
        bool rests = memoryTrimmer.IsLongRest && !world.FillsWindow && !Waits;
        if (rests) world.ForgetStudio();
        if (rests && memoryTrimmer.HasUntrimmedMemory)
        {
            gpu.ForgetDrawn();
            gpu.ForgetCompiler();
        }
        if (!keepsPicture)
        {
            window.Present();
            loop.View.PictureCount++;
        }
        drawing = Stopwatch.GetElapsedTime(start);
        memoryTrimmer.AfterFrame(busy: Waits, mayTrim: rests);
    }

    // The screen sets the pace. A player who saves power may want fewer frames.
    void Pause(long frameStart)
    {
        var left = TimeSpan.FromSeconds(1.0 / loop.Device.FrameRate) - Stopwatch.GetElapsedTime(frameStart);
        if (left.TotalMilliseconds >= 2) Thread.Sleep(left);
    }

    public void Advance(float seconds)
    {
        if (pixels != Pixels) Resize();
        FastRun?.WaitForServer(loop);
        loop.Advance(seconds);
        if (!loop.Ended) output?.Update();
    }

    public void Draw()
    {
        gpu.DrawCalls = 0;
        keepsPicture = false;
        pages.BeginFrame();
        var (width, height) = pixels;
        var size = ui.Size * ui.Density;
        var free = new Vector2(width, height) - size;
        int x = (int)(free.X / 2), y = (int)(free.Y / 2);
        if (loop.Ended)
        {
            Clear();
            return;
        }
        world.DrawPictures(loop.Clock.RealNow);
        gpu.Gl.Viewport(x, y, (int)size.X, (int)size.Y);
        var list = ui.Draw();
        front.Prepare(list, ui.Size, isWhole: !world.HasPostponed);
        if (!front.Waits) world.ForgetPictures(list);
        keepsPicture = front.Waits && world.HasLeftScene; // The last screen would stand before a black window.
        if (keepsPicture) return;
        Clear();
        world.Draw(x, y, (int)size.X, (int)size.Y);
        gpu.Gl.Viewport(x, y, (int)size.X, (int)size.Y);
        front.Draw(list, ui.Size);
    }

    void Clear()
    {
        gpu.Gl.Viewport(0, 0, pixels.Width, pixels.Height);
        gpu.Gl.ClearColor(0, 0, 0, 1);
        gpu.Gl.Clear(ClearBufferMask.ColorBufferBit);
    }

    /// <summary>
    /// Draws pictures of this size from now on, and no longer to the window: the desktop may have no room for a window
    /// that is so large.
    /// </summary>
    public void DrawAside(int width, int height)
    {
        screen = new(gpu, width, height, samples: 1);
        gpu.Gl.Screen = screen.Canvas;
        Resize();
    }

    /// <summary>The pixels of the picture as red, green and blue, top row first.</summary>
    public byte[] Read()
    {
        var (width, height) = pixels;
        int rowLength = width * 3;
        byte[] rows = new byte[rowLength * height], picture = new byte[rows.Length];
        gpu.Gl.PixelStore(PixelStoreParameter.PackAlignment, 1);
        gpu.Gl.ReadPixels(0, 0, width, height, PixelFormat.Rgb, PixelType.UnsignedByte, rows);
        for (int y = 0; y < height; y++)
            rows.AsSpan(y * rowLength, rowLength).CopyTo(picture.AsSpan((height - 1 - y) * rowLength));
        return picture;
    }

    public void Finish() => gpu.Gl.Finish();

    public void Dispose() => output?.Dispose();

    void Resize()
    {
        pixels = Pixels;
        ui.Resize(pixels.Width, pixels.Height);
    }
}
