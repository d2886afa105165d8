namespace Fablemarch.Desktop;

/// <summary>Texture to which the game can draw instead of the window, optionally with antialiasing.</summary>
sealed class RenderTarget
{
    readonly GL gl;
    readonly int samples;
    readonly uint canvas, copy;
    uint colors, depth;

    /// <param name="samples">Samples for each pixel; 1 leaves edges as they are.</param>
    /// <param name="inSteps">Whether <see cref="Continue"/> creates the rest.</param>
    public RenderTarget(Gpu gpu, int width, int height, int samples, bool inSteps = false)
    {
        gl = gpu.Gl;
        Width = width;
        Height = height;
        this.samples = samples;
        Picture = gpu.CreateTexture(width, height);
        copy = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, copy);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
            TextureTarget.Texture2D, Picture, 0);
        // PERF: without samples, the copy itself is drawn on. That saves a third of the memory, and a frame that would
        // wait for it.
        canvas = samples > 1 ? gl.GenFramebuffer() : copy;
        while (!inSteps && !IsComplete) Continue();
    }

    /// <summary>Whether the game can draw to this target.</summary>
    public bool IsComplete => depth != 0;

    public int Width { get; }

    public int Height { get; }

    public uint Canvas => canvas;

    /// <summary>
    /// OpenGL object number of the texture with the finished picture, updated by <see cref="Finish"/>.
    /// </summary>
    public uint Picture { get; }

    /// <summary>
    /// Creates the next texture of this target. PERF: a software driver clears its memory, which takes up to 20 ms for
    /// a large one.
    /// </summary>
    public void Continue()
    {
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        if (canvas != copy && colors == 0)
            colors = Attach(InternalFormat.Rgba8, FramebufferAttachment.ColorAttachment0);
        else depth = Attach(InternalFormat.DepthComponent24, FramebufferAttachment.DepthAttachment);
    }

    /// <summary>Updates <see cref="Picture"/> where the game has drawn: from the lower left corner.</summary>
    public void Finish(int width, int height)
    {
        if (canvas != copy) Copy(gl, canvas, (0, 0), copy, (0, 0), width, height);
    }

    /// <summary>Copies the picture to the window without blending.</summary>
    public void Show(int x, int y) => Copy(gl, canvas, (0, 0), 0, (x, y), Width, Height);

    public static void Copy(GL gl, uint from, (int X, int Y) at, uint to, (int X, int Y) place, int width, int height)
    {
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        gl.BlitFramebuffer(at.X, at.Y, at.X + width, at.Y + height, place.X, place.Y, place.X + width, place.Y + height,
            ClearBufferMask.ColorBufferBit, BlitFramebufferFilter.Nearest);
    }

    public void Free()
    {
        gl.DeleteFramebuffer(copy);
        if (canvas != copy)
        {
            gl.DeleteFramebuffer(canvas);
            gl.DeleteRenderbuffer(colors);
        }
        gl.DeleteRenderbuffer(depth);
        gl.DeleteTexture(Picture);
    }

    uint Attach(InternalFormat format, FramebufferAttachment place)
    {
        uint buffer = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples > 1 ? samples : 0, format, Width,
            Height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }
}
