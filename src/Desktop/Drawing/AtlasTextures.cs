using System.Diagnostics;

namespace Fablemarch.Desktop;

/// <summary>
/// Copies the atlas pages to textures on the graphics card. The first few pages are layers of one texture, so that most
/// screens need only a few draw calls. Each texture has mipmaps. No copy stays in main memory.
/// </summary>
sealed unsafe class AtlasTextures(Gpu gpu, PictureAtlas atlas, PictureFiles files)
{
    /// <summary>
    /// Number of pages in the first texture. Each further page has a texture of its own. PERF: more pages there would
    /// use memory before they are needed, and a texture that grows would have to be copied.
    /// </summary>
    const int PagesOfFirstTexture = 3;

    const int Levels = MipmappedPixels.Levels; // Number of sizes of each picture: the original one and its mipmaps.

    /// <summary>
    /// CopyMilliseconds: milliseconds after the start of a frame's drawing until which new pictures are copied. If they
    /// take longer, the new screen is shown in a later frame, so that the game doesn't freeze. LeastPatience:
    /// milliseconds for pictures in a frame that has drawn for long before.
    /// </summary>
    const int CopyMilliseconds = 25, LeastPatience = 8;

    readonly GL gl = gpu.Gl;
    readonly List<uint> textures = [];
    readonly Queue<(AtlasRegion Spot, int Halved, AtlasRegion? From, Lazy<MipmappedPixels> Pixels)> coming = [];

    long frameStart;

    /// <summary>Whether some pictures are still being loaded.</summary>
    public bool Waits => coming.Count > 0 || atlas.Placed.Count > 0 || Room < atlas.Count;

    int Room => textures.Count == 0 ? 0 : PagesOfFirstTexture + textures.Count - 1;

    /// <summary>Whether pictures were copied to the graphics card in this frame.</summary>
    public bool HasSent { get; private set; }

    /// <summary>Texture and layer that contain an atlas page.</summary>
    public static (int Texture, int Layer) PlaceOf(int page) =>
        page < PagesOfFirstTexture ? (0, page) : (page - PagesOfFirstTexture + 1, 0);

    public void Bind(int texture) => gl.BindTexture(TextureTarget.Texture2DArray, textures[texture]);

    /// <summary>Call this before anything of a frame is drawn.</summary>
    public void BeginFrame() => (frameStart, HasSent) = (Stopwatch.GetTimestamp(), false);

    /// <summary>Copies all pictures to the graphics card that were loaded since the last call.</summary>
    public void Update()
    {
        Read();
        // PERF: one new texture a frame is enough. The first one is made even without pages, as fading layers are drawn
        // before these come.
        if (Room < Math.Max(1, atlas.Count)) textures.Add(CreateTexture(textures.Count == 0 ? PagesOfFirstTexture : 1));
        else SendPictures();
        for (int page = 0; page < Math.Min(Room, atlas.Count); page++)
            if (atlas[page] is { Sheets: { } sheets, Changed.To: > 0 } letters) SendLetters(page, letters, sheets);
    }

    /// <summary>
    /// Starts loading new pictures in the background. PERF: a new screen needs up to a hundred, which all cores load
    /// together.
    /// </summary>
    void Read()
    {
        foreach (var (file, region, halved, from) in atlas.Placed)
        {
            var pixels = new Lazy<MipmappedPixels>(() =>
                file == null ? new(region.Width, region.Height) : files.Take(file, region, halved));
            coming.Enqueue((region, halved, from, pixels));
            if (file != null) Task.Run(() => pixels.Value);
        }
        atlas.Taken();
    }

    void SendPictures()
    {
        long start = Stopwatch.GetTimestamp();
        double time =
            Math.Max(LeastPatience, CopyMilliseconds - Stopwatch.GetElapsedTime(frameStart, start).TotalMilliseconds);
        while (Stopwatch.GetElapsedTime(start).TotalMilliseconds < time && coming.TryPeek(out var next))
        {
            if (next.From is { } from) Move(from, next.Spot);
            else
            {
                using var pixels = next.Pixels.Value;
                Send(next.Spot, pixels, next.Halved);
            }
            coming.Dequeue();
            HasSent = true;
        }
    }

    /// <summary>
    /// Deletes the texture of an atlas page that was removed. Don't call this while the window still shows the previous
    /// screen, which may need the page.
    /// </summary>
    public void Forget()
    {
        if (textures.Count == 1 || Room == atlas.Count) return;
        gl.DeleteTexture(textures[^1]);
        textures.RemoveAt(textures.Count - 1);
    }

    /// <summary>Copies a picture that a camera has drawn to its place on an atlas page, with its mipmaps.</summary>
    public void Take(StillPicture still, RenderTarget from)
    {
        var region = still.Region;
        do Update(); // Pictures that were still to come to that place must not cover it.
        while (Waits);
        uint source = gl.GenFramebuffer(), target = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, source);
        gl.FramebufferTexture2D(FramebufferTarget.ReadFramebuffer, FramebufferAttachment.ColorAttachment0,
            TextureTarget.Texture2D, from.Picture, 0);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, target);
        for (int level = 0; level < Levels; level++)
        {
            Attach(FramebufferTarget.DrawFramebuffer, region.Page, level);
            int x = (region.X + AtlasRegion.BorderWidth) >> level, y = (region.Y + AtlasRegion.BorderWidth) >> level,
                width = still.Width >> level,
                height = still.Height >> level;
            gl.BlitFramebuffer(0, 0, still.Width, still.Height, x, y + height, x + width, y,
                ClearBufferMask.ColorBufferBit,
                level == 0 ? BlitFramebufferFilter.Nearest : BlitFramebufferFilter.Linear);
        }
        gl.DeleteFramebuffer(source);
        gl.DeleteFramebuffer(target);
    }

    void Move(AtlasRegion from, AtlasRegion to)
    {
        uint source = gl.GenFramebuffer(), target = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, source);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, target);
        for (int level = 0; level < Levels; level++)
        {
            Attach(FramebufferTarget.ReadFramebuffer, from.Page, level);
            Attach(FramebufferTarget.DrawFramebuffer, to.Page, level);
            int x = from.X >> level, y = from.Y >> level, toX = to.X >> level, toY = to.Y >> level,
                width = to.Width >> level, height = to.Height >> level;
            gl.BlitFramebuffer(x, y, x + width, y + height, toX, toY, toX + width, toY + height,
                ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
        }
        gl.DeleteFramebuffer(source);
        gl.DeleteFramebuffer(target);
    }

    void Attach(FramebufferTarget target, int page, int level)
    {
        var (texture, layer) = PlaceOf(page);
        gl.FramebufferTextureLayer(target, FramebufferAttachment.ColorAttachment0, textures[texture], level, layer);
    }

    uint CreateTexture(int layers)
    {
        uint texture = gl.GenTexture();
        gl.BindTexture(TextureTarget.Texture2DArray, texture);
        for (int level = 0; level < Levels; level++)
            gl.TexImage3D(TextureTarget.Texture2DArray, level, InternalFormat.Rgba8, AtlasPage.PageSize >> level,
                AtlasPage.PageSize >> level, layers, 0, PixelFormat.Rgba, PixelType.UnsignedByte, null);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMaxLevel, Levels - 1);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMinFilter, GL.LinearMipmapNearest);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureMagFilter, GL.Linear);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureWrapS, GL.ClampToEdge);
        gl.TexParameter(TextureTarget.Texture2DArray, TextureParameterName.TextureWrapT, GL.ClampToEdge);
        return texture;
    }

    void Send(AtlasRegion region, MipmappedPixels pixels, int halved)
    {
        var (texture, layer) = PlaceOf(region.Page);
        Bind(texture);
        for (int level = 0; level < Levels; level++)
            gl.TexSubImage3D(TextureTarget.Texture2DArray, level, region.X >> level, region.Y >> level, layer,
                region.Width >> level, region.Height >> level, 1, PixelFormat.Rgba, PixelType.UnsignedByte,
                pixels.At(halved + level));
    }

    void SendLetters(int at, AtlasPage page, List<byte[]> sheets)
    {
        var (texture, layer) = PlaceOf(at);
        Bind(texture);
        const int RowsAtOnce = 16; // Number of rows of pixels that are converted at once.
        Span<uint> pixels = stackalloc uint[RowsAtOnce * AtlasPage.PageSize];
        for (var (from, to) = page.Changed; from < to; from += RowsAtOnce)
        {
            int rows = Math.Min(RowsAtOnce, to - from);
            pixels.Clear();
            for (int channel = 0; channel < sheets.Count; channel++)
            {
                var covered = sheets[channel].AsSpan(from * AtlasPage.PageSize, rows * AtlasPage.PageSize);
                for (int i = 0; i < covered.Length; i++) pixels[i] |= (uint)covered[i] << 8 * channel;
            }
            fixed (uint* first = pixels)
                gl.TexSubImage3D(TextureTarget.Texture2DArray, 0, 0, from, layer, AtlasPage.PageSize, rows, 1,
                    PixelFormat.Rgba, PixelType.UnsignedByte, first);
        }
        page.ResetChanges();
    }
}
