using Silk.NET.OpenGL;

namespace Fablemarch.Desktop;

/// <summary>A sheet as large as the picture, on which something is drawn before it is laid over the rest with a transparency.</summary>
sealed class Overlay(Gpu gpu)
{
    const string Corners = """
        out vec2 on;
        void main() { on = vec2(gl_VertexID & 1, gl_VertexID >> 1); gl_Position = vec4(on * 2.0 - 1.0, 0.0, 1.0); }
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

    public void Begin()
    {
        var gl = gpu.Gl;
        gl.GetInteger(GetPName.Viewport, view);
        if (size != (view[2], view[3])) Resize(view[2], view[3]);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, canvas);
        gl.Viewport(0, 0, (uint)size.Width, (uint)size.Height);
        gl.ClearColor(0, 0, 0, 0);
        gl.Clear(ClearBufferMask.ColorBufferBit);
    }

    /// <summary>Back in the window: over what stands there.</summary>
    public void Lay(float alpha)
    {
        var gl = gpu.Gl;
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, 0);
        gl.Viewport(view[0], view[1], (uint)view[2], (uint)view[3]);
        gl.BindTexture(TextureTarget.Texture2D, picture);
        shader.Use();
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
    }
}
