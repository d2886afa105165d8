using System.Runtime.InteropServices;

namespace Fablemarch.Desktop;

/// <summary>
/// Draws what a camera sees. This needs one draw call for all opaque figures, one for each stage, one for shadows and
/// effects, and two for each transparent figure.
/// </summary>
sealed class CameraPainter
{
    readonly Gpu gpu;
    readonly View view;
    readonly Shader pieceShader, stageShader, figureShader, burningShader;
    readonly Mesh pieces, figures;
    readonly uint stamps;
    readonly Quads quads = new();
    readonly Skinner skinner = new();
    readonly StageMeshes stages;
    readonly PictureFilter filter;

    /// <summary>Vertex ranges of transparent figures, which are drawn after the opaque ones.</summary>
    readonly List<(Figure Figure, int First, int Count)> thin = [];

    int solid; // Number of vertex indices of the opaque figures, which come first.
    float opacity; // Least opacity of the transparent figures that hide the ground.

    public CameraPainter(Gpu gpu, View view)
    {
        this.gpu = gpu;
        this.view = view;
        var painted = Task.Run(EffectSpriteSheet.Paint);
        pieceShader = gpu.Compile("pieces", WorldShaders.PieceVertex, WorldShaders.Piece);
        stageShader = gpu.Compile("stage", WorldShaders.StageVertex, WorldShaders.Stage);
        figureShader = gpu.Compile("figures", WorldShaders.FigureVertex, WorldShaders.Toon(false));
        burningShader = gpu.Compile("burning figures", WorldShaders.FigureVertex, WorldShaders.Toon(true));
        pieces = gpu.CreateMesh(Marshal.SizeOf<QuadVertex>(), ownIndices: false,
            (3, VertexAttribPointerType.Float, 0), (2, VertexAttribPointerType.Float, 12),
            (4, VertexAttribPointerType.UnsignedByte, 20));
        figures = gpu.CreateMesh(Marshal.SizeOf<SkinnedVertex>(), ownIndices: true,
            (3, VertexAttribPointerType.Float, 0), (4, VertexAttribPointerType.Byte, 12),
            (4, VertexAttribPointerType.UnsignedByte, 16), (4, VertexAttribPointerType.UnsignedByte, 20),
            (4, VertexAttribPointerType.UnsignedByte, 24), (4, VertexAttribPointerType.Short, 28));
        stamps = gpu.CreateTexture(EffectSpriteSheet.Width, EffectSpriteSheet.Height, painted.Result);
        (stages, filter) = (new StageMeshes(gpu), new PictureFilter(gpu));
    }

    /// <summary>Deletes the vertex buffers of stages that are no longer visible.</summary>
    public void ForgetStages() => stages.Forget(view);

    /// <summary>Deletes the texture for filters. Call this when no camera has any.</summary>
    public void FreeFilter() => filter.Free();

    /// <summary>
    /// Draws an empty triangle with every combination of settings that a battle may need. PERF: drivers compile shaders
    /// for each combination on first use, which would otherwise interrupt the battle.
    /// </summary>
    public void Rehearse(Camera camera, in Place place)
    {
        view.IsPrewarming = false;
        place.Begin(gpu.Gl, Vector4.Zero);
        gpu.Write<SkinnedVertex>(figures, [default]);
        gpu.WriteIndices(figures, [0, 0, 0]);
        foreach (var shader in (ReadOnlySpan<Shader>)[burningShader, figureShader])
        {
            shader.Use();
            gpu.Set(depthTest: true, depthWrite: true);
            gpu.Draw(figures, 0, 3);
            gpu.MarkNext(0);
            gpu.Draw(figures, 0, 3);
            gpu.DrawBeforeMarked(figures, 0, 3);
        }
        filter.Rehearse(camera, place);
        if (place.Canvas != 0) return;
        // Behind a result, the battlefield is copied from a texture as large as the window. Drivers have an extra
        // shader for textures whose size isn't a power of two.
        var kept = new RenderTarget(gpu, 3, 3, samples: 1);
        kept.Show(place.X, place.Y);
        kept.Free();
    }

    /// <summary>Draws what a camera sees.</summary>
    /// <param name="transparent">Whether the background is transparent instead of having the colour of the
    /// fog.</param>
    public void Draw(Camera camera, in Place place, bool transparent)
    {
        var light = view.LightFor(camera);
        var projection = Corners(camera, place);
        float line = 0.0019f * camera.FieldOfView / 40;
        var background = transparent ? Vector4.Zero : new Vector4(light.Fog, 1);
        place.Begin(gpu.Gl, camera.Clears ? background : null);

        float shape = place.Width / (float)place.Height;
        view.Fill(quads, camera, shape);
        gpu.Write(pieces, quads.Vertices);
        var shader = Skin(camera, shape, line, mayBeThin: !transparent) ? burningShader : figureShader;
        gpu.Set(depthTest: true, depthWrite: true);
        Light(shader, camera, light, projection);
        if (thin.Count > 0) gpu.MarkNext(opacity);
        gpu.Draw(figures, 0, solid);
        foreach (var stage in view.Stages)
            if (camera.Sees(stage.Object) && stage.Stage is { IsBuilt: true } shown)
                DrawStage(stage, shown, light, projection, line);

        if (thin.Count > 0)
        {
            shader.Use();
            foreach (var (figure, first, count) in thin)
                if (figure.ShowsGround) gpu.DrawThin(figures, first, count, figure.Opacity);
                else gpu.DrawBeforeMarked(figures, first, count);
            place.Unmark(gpu.Gl);
        }

        gpu.Set(blend: true, depthTest: true);
        pieceShader.Use();
        pieceShader.Set("ViewProj", projection);
        gpu.Gl.BindTexture(TextureTarget.Texture2D, stamps);
        gpu.DrawPieces(pieces, 0, quads.Count);
        if (camera.Filters) filter.Draw(camera, place);
    }

    /// <summary>
    /// Computes the vertices of all figures that a camera sees. Returns whether one of them is dissolving. PERF:
    /// without a graphics card the shader for dissolving figures takes 0.6 ms more.
    /// </summary>
    bool Skin(Camera camera, float shape, float line, bool mayBeThin)
    {
        var (eye, ahead) = (camera.Transform.Position, camera.Transform.Forward);
        skinner.Clear();
        thin.Clear();
        opacity = 1;
        bool burns = false, hasThin = false;
        foreach (var figure in view.Figures)
        {
            if (figure.Opacity <= 0 || !figure.IsSeenBy(camera, shape)) continue;
            burns |= figure.Burns;
            bool isThin = mayBeThin && figure.Opacity < 1;
            hasThin |= isThin;
            if (!isThin) skinner.Add(figure, figure.Model!, eye, ahead, line);
            else if (!figure.ShowsGround) opacity = MathF.Min(opacity, figure.Opacity);
        }
        solid = skinner.Indices.Length;
        if (hasThin)
            foreach (var figure in view.Figures)
            {
                if (figure.Opacity is <= 0 or >= 1 || !figure.IsSeenBy(camera, shape)) continue;
                int first = skinner.Indices.Length;
                skinner.Add(figure, figure.Model!, eye, ahead, line);
                thin.Add((figure, first, skinner.Indices.Length - first));
            }
        gpu.Write(figures, skinner.Vertices);
        gpu.WriteIndices(figures, skinner.Indices);
        return burns;
    }

    void Light(Shader shader, Camera camera, in Daylight light, in Matrix4x4 projection)
    {
        if (skinner.Indices.IsEmpty) return;
        shader.Use();
        shader.Set("ViewProj", projection);
        shader.Set("Eye", camera.Transform.Position);
        shader.Set("Light", light.From);
        shader.Set("Sun", light.Sun, light.Rim);
        shader.Set("Shade", light.Shade);
    }

    void DrawStage(StageView stage, Stage shown, in Daylight light, in Matrix4x4 projection, float line)
    {
        var (mesh, parts) = stages.Of(shown);
        var corners = stage.Transform.ToWorld * projection;
        parts.Find(corners);
        gpu.Set(depthTest: true, depthWrite: true, cull: true);
        stageShader.Use();
        stageShader.Set("ViewProj", corners);
        stageShader.Set("Line", new Vector4(line, 0.004f, 0.05f, 0));
        stageShader.Set("Fog", light.Fog, light.FogStart);
        gpu.Draw(mesh, parts.Counts, parts.Starts);
    }

    // OpenGL counts depth from -1 to 1, the engine from 0 to 1.
    /// <summary>Returns the transform from the world to the picture.</summary>
    static Matrix4x4 Corners(Camera camera, in Place place)
    {
        var depth = Matrix4x4.Identity;
        (depth.M33, depth.M43) = (2, -1);
        return camera.Projection(place.Width / (float)place.Height) * depth;
    }
}
