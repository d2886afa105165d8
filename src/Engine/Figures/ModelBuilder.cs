using System.Text.Json;

namespace Fablemarch.Engine;

/// <summary>
/// Builds the mesh of one model: each part of its description becomes a solid with colours and bones.
/// </summary>
sealed class ModelBuilder
{
    readonly Skeleton bones;
    readonly Func<string, Vector3> grow;
    readonly JsonElement figure;
    readonly PartLibrary bin;
    readonly Face face;
    readonly PartShaper shaper;
    readonly float detail;
    string piece = "";

    public ModelBuilder(Skeleton bones, Func<string, Vector3> grow, JsonElement figure, PartLibrary bin, float detail)
    {
        this.bones = bones;
        this.grow = grow;
        this.figure = figure;
        this.bin = bin;
        this.detail = detail;
        var head = figure.Get("head") ?? default;
        face = new Face(new(0, 0.27f, 0.01f), head.Vector("half", new(0.275f, 0.285f, 0.262f)),
            head.Number("jaw", 0.2f), head.Number("cheek", 0.04f));
        shaper = new PartShaper(bones, grow, face, detail);
    }

    public MeshBuilder Mesh { get; } = new();

    /// <summary>Builds the pieces of the model, and returns their ranges in the mesh.</summary>
    /// <param name="only">Name of the only piece to build; empty for all.</param>
    public SubMesh[] Run(string only = "")
    {
        string[] all = figure.Get("pieces")?.Texts() ?? ["body"], names = only == "" ? all : [only];
        var meshes = new SubMesh[names.Length];
        for (int i = 0; i < names.Length; i++)
        {
            int index = Mesh.Indices.Count, vertex = Mesh.Vertices.Count;
            piece = names[i];
            AddPiece(all[0]);
            meshes[i] = new(piece, index, Mesh.Indices.Count - index, vertex, Mesh.Vertices.Count - vertex);
        }
        return meshes;
    }

    /// <summary>Adds all parts of one piece to the mesh, with face and clothing.</summary>
    /// <param name="main">Piece to which all parts belong that name no other.</param>
    void AddPiece(string main)
    {
        if (figure.Get("wear") is { } wear)
            foreach (var worn in wear.EnumerateArray())
                if (worn.Text("piece", main) == piece) AddWornPiece(worn);
        if (figure.Get("face") is { } drawing && piece == main) DrawFace(drawing);
        if (figure.Get("parts") is not { } own) return;
        foreach (var part in own.EnumerateArray())
            if (part.Text("piece", main) == piece) Repeat(part, default);
    }

    void AddWornPiece(JsonElement worn)
    {
        string name = worn.ValueKind == JsonValueKind.String ? worn.GetString()! : worn.Text("use");
        if (bin.Piece(name) is not { } parts) throw CreateError($"nobody has a piece '{name}'");
        foreach (var part in parts.EnumerateArray())
            Repeat(part, worn.ValueKind == JsonValueKind.Object ? worn : default);
    }

    void DrawFace(JsonElement drawing)
    {
        int from = Mesh.Vertices.Count, head = bones.Find("head");
        var brush = new Brush(face, Mesh, bone => (uint)bones.Find(bone), close: detail > 1.5f);
        uint Color(string name) => ColorOf(name, default).Top;
        DrawEyes(drawing, brush, Color);
        if (drawing.Get("mouth") is { } mouth) new Mouth(brush, Color, mouth).Draw();
        for (int i = from; i < Mesh.Vertices.Count; i++) // The face was drawn in the head's own space.
        {
            var vertex = Mesh.Vertices[i];
            Mesh.Vertices[i] = vertex with { Pos = Vector3.Transform(vertex.Pos * grow("head"), bones.Bind[head]) };
        }
    }

    static void DrawEyes(JsonElement drawing, Brush brush, Func<string, uint> color)
    {
        var eyes = drawing.Get("eyes") ?? default;
        Eye[] both = [new(brush, color, eyes, 1), new(brush, color, eyes, -1)];
        if (drawing.Get("blush") is { } pink)
            foreach (var eye in both) eye.DrawBlush(pink.GetSingle());
        string only = eyes.Text("only");
        if (only == "left") both = both[..1];
        else if (only == "right") both = both[1..];
        foreach (var eye in both)
        {
            eye.Draw();
            eye.DrawBrow(drawing.Get("brows") ?? default);
        }
    }

    /// <summary>Adds a part to the mesh, as often as its description repeats it.</summary>
    /// <param name="worn">Changes that this figure makes to a piece shared with other figures.</param>
    void Repeat(JsonElement part, JsonElement worn)
    {
        if (part.Number("detail") > detail) return;
        int copies = (int)part.Number("repeat", 1);
        float middle = part.Flag("centred") ? (copies - 1) / 2f : 0, shrink = part.Number("shrink", 1);
        Vector3 spin = part.Vector("spin"), shift = part.Vector("shift"), pivot = part.Vector("pivot");
        for (int i = 0; i < copies; i++)
        {
            float step = i - middle;
            var more = Matrix4x4.CreateTranslation(-pivot) * Turned(spin * step)
                * Matrix4x4.CreateTranslation(pivot + shift * step);
            float size = MathF.Pow(shrink, MathF.Abs(step));
            Add(part, worn, size, more, mirror: false);
            if (part.Flag("mirror")) Add(part, worn, size, more, mirror: true);
        }
    }

    void Add(JsonElement part, JsonElement worn, float shrink, in Matrix4x4 more, bool mirror)
    {
        string on = part.Text("on", worn.Text("on", "hips"));
        string[] chain = [.. on.Split('>').Select(bone => mirror ? OtherSide(bone) : bone)];
        var solid = shaper.Make(part, chain, out bool placed);
        var place = Placed(part, shrink) * more;
        if (worn.ValueKind == JsonValueKind.Object) place *= Placed(worn, 1);
        if (!placed)
        {
            if (mirror) place *= Matrix4x4.CreateScale(-1, 1, 1);
            string space = part.Text("in", chain[0]); // A braid follows its own bone but is drawn in the head's space.
            if (mirror) space = OtherSide(space);
            place *= Matrix4x4.CreateScale(grow(space)) * bones.Bind[bones.Find(space)];
        }
        float diagonal = MeasureDiagonal(solid, place);
        if (detail < 1 && diagonal < 0.1f) return; // Too small to be seen from the battle's camera.

        bool line = (detail >= 1 || diagonal > 0.3f) && part.Get("line") is not { ValueKind: JsonValueKind.False };
        int from = Mesh.Vertices.Count;
        Mesh.Add(solid, place, PaintOf(part, worn), SkinOf(part, chain, solid, place), part.Number("crease", 52), line);
        if (part.Get("head") != null || part.Flag("face")) Soften(from);
    }

    /// <summary>Returns the function that computes the bones of each point of a part.</summary>
    Func<Vector3, uint> SkinOf(JsonElement part, string[] chain, Solid solid, Matrix4x4 place)
    {
        if (part.Get("pull") is not { } pull) return new SkinWeights(bones, chain, part.Number("soft", 0.09f)).At;
        var points = solid.Points.Select(point => Vector3.Transform(point, place));
        return new BowWeights(bones, chain[0], [.. points], pull.Numbers()).At;
    }

    /// <summary>
    /// Turns the normals of the face's vertices, from an index on, towards the front, so that no hard shadow crosses
    /// the face.
    /// </summary>
    void Soften(int from)
    {
        for (int i = from; i < Mesh.Vertices.Count; i++)
        {
            var vertex = Mesh.Vertices[i];
            if ((vertex.Skin >> 24 & (uint)VertexSurface.Shell) == 0)
                Mesh.Vertices[i] =
                    vertex with { Normal = Vector3.Normalize(vertex.Normal + new Vector3(0, 0.1f, 0.75f)) };
        }
    }

    /// <summary>Returns the colours of a part.</summary>
    ColorGradient PaintOf(JsonElement part, JsonElement worn)
    {
        if (part.Get("color") is not { ValueKind: JsonValueKind.Array } two)
            return ColorOf(part.Text("color", "cloth"), worn);
        var top = ColorOf(two[0].GetString()!, worn);
        return top with { Bottom = ColorOf(two[1].GetString()!, worn).Bottom };
    }

    /// <summary>
    /// Finds the colour for a name. A name stands for a colour code or for another name. It is searched in the piece of
    /// clothing, then in the figure, then in the shared colours.
    /// </summary>
    ColorGradient ColorOf(string name, JsonElement worn)
    {
        for (int i = 0; i < 8 && !name.StartsWith('#'); i++)
            name = Named(worn, name) ?? Named(figure, name) ?? bin.Color(name)
                ?? throw CreateError($"there is no colour '{name}'");
        string[] words = name.Split(' ');
        var marks = VertexSurface.None;
        foreach (string word in words.AsSpan(1))
            marks |= Enum.TryParse(word, ignoreCase: true, out VertexSurface surface)
                ? surface
                : throw CreateError($"a colour cannot be '{word}'");
        uint code = ArtJson.Color(words[0]);
        return new(code, code, marks);
    }

    /// <summary>Returns the other name that a figure gives to a colour, or null.</summary>
    static string? Named(JsonElement from, string name) =>
        from.Get("colors")?.Get(name)?.GetString() is { } other && other != name ? other : null;

    /// <summary>Returns the bone on the right that corresponds to one on the left.</summary>
    static string OtherSide(string bone) => bone.EndsWith('L') ? bone[..^1] + "R" : bone;

    static Matrix4x4 Turned(Vector3 degrees) => Matrix4x4.CreateFromQuaternion(Angles.ToRotation(degrees));

    /// <summary>Returns the transform of a part.</summary>
    static Matrix4x4 Placed(JsonElement part, float shrink)
    {
        var size = Matrix4x4.CreateScale(part.Vector("size", Vector3.One) * shrink);
        return size * Turned(part.Vector("turn")) * Matrix4x4.CreateTranslation(part.Vector("at"));
    }

    /// <summary>Returns the diagonal of the box around a solid at its place.</summary>
    static float MeasureDiagonal(Solid solid, in Matrix4x4 place)
    {
        Vector3 low = new(float.MaxValue), high = new(float.MinValue);
        foreach (var point in solid.Points)
        {
            var at = Vector3.Transform(point, place);
            (low, high) = (Vector3.Min(low, at), Vector3.Max(high, at));
        }
        return (high - low).Length();
    }

    FormatException CreateError(string what) => new($"{figure.Text("name")}: {what}");
}
