namespace Fablemarch.Desktop;

/// <summary>Texture to which the game can draw instead of the window, optionally with antialiasing.</summary>
sealed class RenderTarget
{
    readonly GL gl;
    readonly uint canvas, copy, colors, depth;

    /// <param name="samples">Samples for each pixel; 1 leaves edges as they are.</param>
    public RenderTarget(Gpu gpu, int width, int height, int samples)
    {
        gl = gpu.Gl;
        (Width, Height) = (width, height);
        Picture = gpu.Texture(width, height);
        copy = gl.GenFramebuffer();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, copy);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, Picture, 0);
        canvas = copy;
        if (samples > 1) // PERF: otherwise the copy itself is drawn on. That saves a third of the memory, and a frame that would wait for it.
        {
            canvas = gl.GenFramebuffer();
            gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
            colors = Attach(InternalFormat.Rgba8, FramebufferAttachment.ColorAttachment0, samples);
        }
        depth = Attach(InternalFormat.DepthComponent24, FramebufferAttachment.DepthAttachment, samples);
    }

    public int Width { get; }

    public int Height { get; }

    public uint Canvas => canvas;

    /// <summary>OpenGL object number of the texture with the finished picture, updated by <see cref="Finish"/>.</summary>
    public uint Picture { get; }

    public void Finish()
    {
        if (canvas != copy) Copy(gl, canvas, (0, 0), copy, (0, 0), Width, Height);
    }

    /// <summary>Copies the picture to the window without blending.</summary>
    public void Show(int x, int y) => Copy(gl, canvas, (0, 0), 0, (x, y), Width, Height);

    public static void Copy(GL gl, uint from, (int X, int Y) at, uint to, (int X, int Y) place, int width, int height)
    {
        gl.BindFramebuffer(FramebufferTarget.ReadFramebuffer, from);
        gl.BindFramebuffer(FramebufferTarget.DrawFramebuffer, to);
        gl.BlitFramebuffer(at.X, at.Y, at.X + width, at.Y + height, place.X, place.Y, place.X + width, place.Y + height, ClearBufferMask.ColorBufferBit,
            BlitFramebufferFilter.Nearest);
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

    uint Attach(InternalFormat format, FramebufferAttachment place, int samples)
    {
        uint buffer = gl.GenRenderbuffer();
        gl.BindRenderbuffer(RenderbufferTarget.Renderbuffer, buffer);
        gl.RenderbufferStorageMultisample(RenderbufferTarget.Renderbuffer, samples > 1 ? samples : 0, format, Width, Height);
        gl.FramebufferRenderbuffer(FramebufferTarget.Framebuffer, place, RenderbufferTarget.Renderbuffer, buffer);
        return buffer;
    }
}
