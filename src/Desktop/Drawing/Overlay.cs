using Silk.NET.OpenGL;

namespace Fablemarch.Desktop;

/// <summary>
/// A sheet as large as the picture, on which parts of the interface lie side by side before each is laid over the rest with a
/// transparency of its own. PERF: they share it, because drawing somewhere else and coming back costs more than they do.
/// </summary>
sealed class Overlay(Gpu gpu)
{
    const string Corners = """
        uniform vec4 To; uniform vec4 From;
        out vec2 on;
        void main() { vec2 corner = vec2(gl_VertexID & 1, gl_VertexID >> 1); on = From.xy + corner * From.zw; gl_Position = vec4((To.xy + corner * To.zw) * 2.0 - 1.0, 0.0, 1.0); }
        """;

    const string Pixels = """
        uniform sampler2D Picture; uniform vec2 Alpha;
        in vec2 on; out vec4 result;
        void main() { result = texture(Picture, on) * Alpha.x; }
        """;

    readonly uint empty = gpu.Gl.GenVertexArray(), canvas = gpu.Gl.GenFramebuffer();
    readonly Shader shader = gpu.Compile("overlay", Corners, Pixels);
    readonly int[] view = new int[4];
    uint picture;
    (int Width, int Height) size;
    int across, up, row;

    /// <summary>An empty sheet for the picture that is being drawn.</summary>
    public void Clear()
    {
        gpu.Gl.GetInteger(GetPName.Viewport, view);
        if (size != (view[2], view[3])) Resize(view[2], view[3]);
        (across, up, row) = (0, 0, 0);
    }

    /// <summary>Finds room for a part of the picture; null when the sheet is full.</summary>
    /// <param name="part">In shares of the picture, from 0 to 1.</param>
    public Patch? Reserve(in Box part)
    {
        int left = Math.Clamp((int)MathF.Floor(part.Left * size.Width), 0, size.Width), bottom = Math.Clamp((int)MathF.Floor(part.Bottom * size.Height), 0, size.Height);
        int width = Math.Clamp((int)MathF.Ceiling(part.Right * size.Width), left, size.Width) - left, height = Math.Clamp((int)MathF.Ceiling(part.Top * size.Height), bottom, size.Height) - bottom;
        if (across + width > size.Width) (across, up, row) = (0, up + row, 0);
        if (up + height > size.Height) return null;
        var patch = new Patch(left, bottom, width, height, across, up);
        (across, row) = (across + width, Math.Max(row, height));
        return patch;
    }

    /// <summary>From now on everything is drawn on the sheet, each part where <see cref="Turn"/> says.</summary>
    public void Begin()
    {
        var gl = gpu.Gl;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        gl.Enable(EnableCap.ScissorTest);
        gl.Scissor(0, 0, (uint)size.Width, (uint)(up + row));
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit);
        gl.Disable(EnableCap.ScissorTest);
    }

    public void Turn(in Patch to) => gpu.Gl.Viewport(to.X - to.Left, to.Y - to.Bottom, (uint)size.Width, (uint)size.Height);

    /// <summary>Back in the window.</summary>
    public void End()
    {
        gpu.Gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gpu.Gl.Viewport(view[0], view[1], (uint)view[2], (uint)view[3]);
    }

    /// <summary>Puts a part where it belongs, over what stands there.</summary>
    public void Lay(in Patch patch, float alpha)
    {
        var gl = gpu.Gl;
        gl.BindTexture(TextureTarget.Texture2D, picture);
        shader.Use();
        var whole = new Vector4(size.Width, size.Height, size.Width, size.Height);
        shader.Set("To", new Vector4(patch.Left, patch.Bottom, patch.Width, patch.Height) / whole);
        shader.Set("From", new Vector4(patch.X, patch.Y, patch.Width, patch.Height) / whole);
        shader.Set("Alpha", new Vector2(alpha, 0));
        gl.BindVertexArray(empty);
        gl.DrawArrays(PrimitiveType.TriangleStrip, 0, 4);
        gpu.DrawCalls++;
    }

    void Resize(int width, int height)
    {
        var gl = gpu.Gl;
        if (picture != 0) gl.DeleteTexture(picture);
        (picture, size) = (gpu.Texture(width, height), (width, height));
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0, TextureTarget.Texture2D, picture, 0);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
    }
}
