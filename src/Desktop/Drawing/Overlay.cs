namespace Fablemarch.Desktop;

/// <summary>
/// Texture as large as the screen, to which layers that fade as one picture are drawn side by side. Each is then drawn
/// to the screen with its opacity. PERF: they share one texture, because switching between textures is slower than
/// drawing.
/// </summary>
sealed class Overlay(Gpu gpu)
{
    /// <summary>Number of the OpenGL texture unit that is reserved for the overlay.</summary>
    public const int TextureUnit = 1;

    /// <summary>
    /// Number of frames without a fading layer after which the texture is deleted. It takes as much memory as the
    /// window.
    /// </summary>
    const int UnusedFrames = 600;

    readonly uint canvas = gpu.Gl.GenFramebuffer();
    uint picture;
    (int X, int Y, int Width, int Height) view;
    (int Width, int Height) size, made;
    int across, up, row, unused;

    /// <summary>Marks the whole overlay as free, at the start of a frame.</summary>
    public void Clear()
    {
        (_, _, int width, int height) = gpu.Gl.GetViewport();
        size = (width, height);
        across = 0;
        up = 0;
        row = 0;
    }

    /// <summary>
    /// Reserves an area for a part of the screen, aligned to whole pixels. Returns null if there is no space.
    /// </summary>
    /// <param name="part">Part of the screen as shares from 0 to 1.</param>
    public Patch? Reserve(in Box part)
    {
        int left = Math.Clamp((int)MathF.Floor(part.Left * size.Width), 0, size.Width),
            bottom = Math.Clamp((int)MathF.Floor(part.Bottom * size.Height), 0, size.Height);
        int width = Math.Clamp((int)MathF.Ceiling(part.Right * size.Width), left, size.Width) - left,
            height = Math.Clamp((int)MathF.Ceiling(part.Top * size.Height), bottom, size.Height) - bottom;
        if (across + width > size.Width)
        {
            across = 0;
            up += row;
            row = 0;
        }
        if (up + height > size.Height) return null;
        var patch = new Patch(At(left, bottom), At(across, up));
        (across, row) = (across + width, Math.Max(row, height));
        return patch;

        Box At(float x, float y) =>
            new(x / size.Width, y / size.Height, (x + width) / size.Width, (y + height) / size.Height);
    }

    /// <summary>Counts a frame without a fading layer. After enough of them the texture is deleted.</summary>
    public void Pause()
    {
        if (++unused != UnusedFrames) return;
        // A framebuffer that isn't bound would keep its picture.
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        gpu.Gl.DeleteTexture(picture);
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        (picture, made) = (0, default);
    }

    /// <summary>Directs all following draw calls to the overlay.</summary>
    public void Begin()
    {
        unused = 0;
        var gl = gpu.Gl;
        view = gl.GetViewport();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        if (made != size) CreateTexture();
        gl.Viewport(0, 0, size.Width, size.Height);
        gl.Enable(EnableCap.ScissorTest);
        gl.Scissor(0, 0, size.Width, up + row);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        gl.Disable(EnableCap.ScissorTest);
    }

    /// <summary>Directs all following draw calls to the window again.</summary>
    public void End()
    {
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gpu.Gl.Viewport(view.X, view.Y, view.Width, view.Height);
    }

    void CreateTexture()
    {
        var gl = gpu.Gl;
        gl.DeleteTexture(picture);
        gl.ActiveTexture(TextureUnit);
        (picture, made) = (gpu.CreateTexture(size.Width, size.Height), size);
        gl.ActiveTexture(0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
            TextureTarget.Texture2D, picture, 0);
    }
}
