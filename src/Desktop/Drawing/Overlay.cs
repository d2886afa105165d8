namespace Fablemarch.Desktop;

/// <summary>
/// A sheet as large as the picture, on which parts of the interface lie side by side before each is laid over the rest with a
/// transparency of its own. PERF: they share it, because drawing somewhere else and coming back costs more than they do.
/// </summary>
sealed class Overlay(Gpu gpu)
{
    /// <summary>The texture unit that shows the sheet, and is used for nothing else.</summary>
    public const int Unit = 1;

    /// <summary>After so many frames in which nothing fades the sheet is given back: it takes as much as the window.</summary>
    const int Rest = 600;

    readonly uint canvas = gpu.Gl.GenFramebuffer();
    uint picture;
    (int X, int Y, int Width, int Height) view;
    (int Width, int Height) size, made;
    int across, up, row, unused;

    /// <summary>An empty sheet for the picture that is being drawn.</summary>
    public void Clear()
    {
        (_, _, int width, int height) = gpu.Gl.GetViewport();
        size = (width, height);
        (across, up, row) = (0, 0, 0);
    }

    /// <summary>Finds room for a part of the picture, in whole pixels; null when the sheet is full.</summary>
    /// <param name="part">In shares of the picture, from 0 to 1.</param>
    public Patch? Reserve(in Box part)
    {
        int left = Math.Clamp((int)MathF.Floor(part.Left * size.Width), 0, size.Width),
            bottom = Math.Clamp((int)MathF.Floor(part.Bottom * size.Height), 0, size.Height);
        int width = Math.Clamp((int)MathF.Ceiling(part.Right * size.Width), left, size.Width) - left,
            height = Math.Clamp((int)MathF.Ceiling(part.Top * size.Height), bottom, size.Height) - bottom;
        if (across + width > size.Width) (across, up, row) = (0, up + row, 0);
        if (up + height > size.Height) return null;
        var patch = new Patch(At(left, bottom), At(across, up));
        (across, row) = (across + width, Math.Max(row, height));
        return patch;

        Box At(float x, float y) => new(x / size.Width, y / size.Height, (x + width) / size.Width, (y + height) / size.Height);
    }

    /// <summary>Nothing fades in this frame.</summary>
    public void Pause()
    {
        if (++unused != Rest) return;
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas); // One that is not bound would keep its picture.
        gpu.Gl.DeleteTexture(picture);
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        (picture, made) = (0, default);
    }

    /// <summary>From now on everything is drawn on the sheet.</summary>
    public void Begin()
    {
        unused = 0;
        var gl = gpu.Gl;
        view = gl.GetViewport();
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        if (made != size) Make();
        gl.Viewport(0, 0, size.Width, size.Height);
        gl.Enable(EnableCap.ScissorTest);
        gl.Scissor(0, 0, size.Width, up + row);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        gl.Disable(EnableCap.ScissorTest);
    }

    /// <summary>Back in the window.</summary>
    public void End()
    {
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gpu.Gl.Viewport(view.X, view.Y, view.Width, view.Height);
    }

    void Make()
    {
        var gl = gpu.Gl;
        gl.DeleteTexture(picture);
        gl.ActiveTexture(Unit);
        (picture, made) = (gpu.Texture(size.Width, size.Height), size);
        gl.ActiveTexture(0);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, picture, 0);
    }
}
