namespace Fablemarch.Desktop;

/// <summary>Post-processing of a picture: removes colour, blurs, twists, and colours the edges.</summary>
sealed class PictureFilter(Gpu gpu)
{
    /// <summary>
    /// Number of the highest mipmap level that the strongest blur needs. PERF: each further one would cost a draw call
    /// in the driver.
    /// </summary>
    const int HighestLevel = 5;

    const string Corners = """
        out vec2 on;
        void main() { on = vec2(gl_VertexID & 1, gl_VertexID >> 1); gl_Position = vec4(on * 2.0 - 1.0, 0.0, 1.0); }
        """;

    // Draws a ring of eight parts. The middle, about half of the picture, is never coloured.
    const string Ring = """
        out vec2 on;
        void main() {
          float angle = float(gl_VertexID / 2) * radians(45.0);
          vec2 edge = clamp(vec2(cos(angle), sin(angle)) * 1.5, -1.0, 1.0);
          float inner = abs(edge.x * edge.y) > 0.5 ? 0.66 : 0.78;
          vec2 at = edge * (gl_VertexID % 2 == 0 ? 1.0 : inner);
          on = at * 0.5 + 0.5;
          gl_Position = vec4(at, 0.0, 1.0);
        }
        """;

    const int RingVertexCount = 18;

    // Opacity of the rim at a point of the picture.
    const string RimShare = """
        float rimAt(vec2 on) {
          vec2 edge = abs(on - 0.5) * 2.0;
          return smoothstep(0.62, 1.25, length(edge * edge));
        }

        """;

    const string RimPixels = RimShare + """
        uniform vec4 Rim;
        in vec2 on; out vec4 result;
        void main() { result = vec4(Rim.rgb, 1.0) * rimAt(on) * Rim.a; }
        """;

    // How: grey, blur, twist in radians, width divided by height. A blurred pixel is the mean of five soft samples from
    // smaller copies of the picture.
    const string Pixels = RimShare + """
        uniform sampler2D Picture; uniform vec4 How; uniform vec2 Size; uniform vec4 Rim;
        in vec2 on; out vec4 result;
        void main() {
          vec2 away = (on - 0.5) * vec2(How.w, 1.0);
          float angle = How.z * smoothstep(0.75, 0.0, length(away));
          away = mat2(cos(angle), -sin(angle), sin(angle), cos(angle)) * away;
          vec2 at = away / vec2(How.w, 1.0) + 0.5;
          float level = How.y * 4.5;
          vec2 step = (exp2(level) - 1.0) * 0.6 / Size;
          vec4 c = textureLod(Picture, at, level);
          if (How.y > 0.0)
            c = (c + textureLod(Picture, at + step, level) + textureLod(Picture, at - step, level) + textureLod(Picture, at + step * vec2(1.0, -1.0), level) + textureLod(Picture, at - step * vec2(1.0, -1.0), level)) / 5.0;
          c.rgb = mix(c.rgb, vec3(dot(c.rgb, vec3(0.3, 0.59, 0.11))), How.x);
          result = vec4(mix(c.rgb, Rim.rgb, rimAt(on) * Rim.a), c.a);
        }
        """;

    // PERF: compiled with all others. Later the driver would load its compiler once more, 7 MB.
    readonly Shader shader = gpu.Compile("filter", Corners, Pixels), rimShader = gpu.Compile("rim", Ring, RimPixels);
    readonly uint empty = gpu.Gl.GenVertexArray();
    uint picture, copy;
    (int Width, int Height) size;

    /// <summary>Draws all filters of a camera over what it has drawn.</summary>
    public void Draw(Camera camera, in Place place)
    {
        if (camera.Grey <= 0 && camera.Blur <= 0 && camera.Twirl == 0) DrawRim(camera);
        else DrawAll(camera, place);
    }

    /// <summary>
    /// Draws with each shader once. Drivers compile them on first use, which would otherwise interrupt the battle.
    /// </summary>
    public void Rehearse(Camera camera, in Place place)
    {
        DrawAll(camera, place);
        DrawRim(camera);
    }

    /// <summary>
    /// Blends the coloured rim over the picture. PERF: without a graphics card, <see cref="DrawAll"/> would double the
    /// time of a frame, for two seconds after each fall of a hero.
    /// </summary>
    void DrawRim(Camera camera)
    {
        gpu.Set(blend: true);
        gpu.Gl.ColorMask(true, true, true, false);
        rimShader.Use();
        rimShader.Set("Rim", camera.RimColor.ToVector(), camera.Rim);
        gpu.Gl.BindVertexArray(empty);
        gpu.Gl.DrawArrays(PrimitiveType.TriangleStrip, 0, RingVertexCount);
        gpu.Gl.ColorMask(true, true, true, true);
        gpu.DrawCalls++;
    }

    void DrawAll(Camera camera, in Place place)
    {
        var gl = gpu.Gl;
        if (size != (place.Width, place.Height)) Resize(place.Width, place.Height);
        RenderTarget.Copy(gl, place.Canvas, (place.X, place.Y), copy, (0, 0), size.Width, size.Height);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, place.Canvas);
        gl.BindTexture(TextureTarget.Texture2D, picture);
        if (camera.Blur > 0) gl.GenerateMipmap(TextureTarget.Texture2D);
        gpu.Set();
        shader.Use();
        shader.Set("How",
            new Vector4(camera.Grey, camera.Blur, camera.Twirl * MathF.PI / 180, size.Width / (float)size.Height));
        shader.Set("Rim", new Vector4(camera.RimColor.ToVector(), camera.Rim));
        shader.Set("Size", new Vector2(size.Width, size.Height));
        gl.BindVertexArray(empty);
        gl.DrawArrays(PrimitiveType.TriangleStrip, 0, 4);
        gpu.DrawCalls++;
    }

    /// <summary>Deletes the filter's texture, which takes 5 MB. Call this when no filter is active.</summary>
    public void Free()
    {
        if (picture == 0) return;
        gpu.Gl.DeleteFramebuffer(copy); // The framebuffer would keep the texture in memory.
        gpu.Gl.DeleteTexture(picture);
        picture = 0;
        copy = 0;
        size = default;
    }

    void Resize(int width, int height)
    {
        var gl = gpu.Gl;
        Free();
        picture = gpu.CreateTexture(width, height, smaller: true);
        copy = gl.GenFramebuffer();
        size = (width, height);
        gl.TexParameter(TextureTarget.Texture2D, TextureParameterName.TextureMaxLevel, HighestLevel);
        gl.GenerateMipmap(TextureTarget.Texture2D);
        gl.BindFramebuffer(FramebufferTarget.Framebuffer, copy);
        gl.FramebufferTexture2D(FramebufferTarget.Framebuffer, FramebufferAttachment.ColorAttachment0,
            TextureTarget.Texture2D, picture, 0);
    }
}
