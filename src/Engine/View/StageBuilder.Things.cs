using System.Text.Json;

namespace Fablemarch.Engine;

// The things that stand on a stage.
sealed partial class StageBuilder
{
    /// <summary>
    /// Positions and radii of objects from another stage that is shown on top of this one. Objects of this stage that
    /// would overlap them are left out.
    /// </summary>
    readonly List<(Vector2 At, float Room)> visitors = [];

    Dictionary<string, Model> ThingsOf(JsonElement stage) =>
        stage.GetProperty("things").EnumerateObject()
            .ToDictionary(thing => thing.Name,
                thing => models.Build(thing.Value, thing.Name, thing.Value.Number("detail", 0.5f), () => thing.Value));

    /// <summary>Adds the things that another stage brings.</summary>
    void AddVisitors(JsonElement over)
    {
        var things = ThingsOf(hour!.Value);
        AddThings(over, things, 0);
        foreach (var element in over.GetProperty("place").EnumerateArray())
        {
            float room = things[element[0].GetString()!].Shadow * element[4].GetSingle();
            visitors.Add((new(element[1].GetSingle(), element[2].GetSingle()), room));
        }
    }

    void AddThings(JsonElement section, Dictionary<string, Model> things, float shift)
    {
        if (section.Get("place") is { } placed)
            foreach (var element in placed.EnumerateArray()) Place(things, element, shift);
        if (section.Get("scatter") is not { } scattered) return;
        var clear = section.Vector("clear", whole.Vector("clear", new(0.1f))); // No small things where the battle is.
        foreach (var kind in scattered.EnumerateArray()) ScatterThings(things, kind, clear, shift);
    }

    /// <summary>Adds one thing of the stage at its place.</summary>
    /// <param name="one">[thing, x, z, turn, size, height].</param>
    void Place(Dictionary<string, Model> things, JsonElement one, float shift)
    {
        float height = one.GetArrayLength() > 5 ? one[5].GetSingle() : 0;
        var model = things[one[0].GetString()!];
        var at = new Vector3(one[1].GetSingle() + shift, height, one[2].GetSingle());
        if (model.Shadow > 0 && visitors.Exists(IsInTheWay)) return;
        AddThing(model, at, one[3].GetSingle(), one[4].GetSingle());

        bool IsInTheWay((Vector2 At, float Room) visitor) =>
            Vector2.Distance(visitor.At, new(at.X, at.Z)) < visitor.Room + model.Shadow;
    }

    void ScatterThings(Dictionary<string, Model> things, JsonElement kind, Vector3 clear, float shift)
    {
        float[] box = kind.GetProperty("in").Numbers();
        int seed = (int)kind.Number("seed", 1);
        for (int i = 0; i < (int)kind.Number("count"); i++)
        {
            float x = float.Lerp(box[0], box[2], HashNoise.ValueAt(i, seed));
            float z = float.Lerp(box[1], box[3], HashNoise.ValueAt(i, seed + 50));
            var at = new Vector3(x, 0, z);
            if (new Vector2(at.X / clear.X, (at.Z + 0.4f) / clear.Y).Length() < 1) continue;
            float turn = kind.Get("turn") is { } given ? given.GetSingle() : HashNoise.ValueAt(i, seed + 90) * 360;
            float size = float.Lerp(0.7f, 1.3f, HashNoise.ValueAt(i, seed + 70)) * kind.Number("size", 1);
            AddThing(things[kind.Text("what")], at + new Vector3(shift, kind.Number("height"), 0), turn, size);
        }
    }

    void AddThing(Model thing, Vector3 at, float turn, float size)
    {
        if (thing.Shadow > 0 && at.Y == 0) Shadow(at, thing.Shadow * size * thing.Size);
        var place = Matrix4x4.CreateScale(size * thing.Size) * Matrix4x4.CreateRotationY(turn * MathF.PI / 180)
            * Matrix4x4.CreateTranslation(at);
        uint start = (uint)mesh.Vertices.Count;
        float air = Air(at.Z);
        foreach (ref readonly var vertex in thing.Vertices)
        {
            var normal = Vector3.Normalize(Vector3.TransformNormal(vertex.Normal, place));
            var point = Vector3.Transform(vertex.Pos, place);
            var tone = ToVector(vertex.Color);
            var surface = (VertexSurface)(vertex.Skin >> 24);
            if ((surface & (VertexSurface.Shell | VertexSurface.Glow)) == 0)
                tone *= Lit(normal, thing.Height < 0.5f ? 1 : NearGround(point.Y - at.Y));
            tone = Vector3.Lerp(tone, haze, air * (1 - MathF.Pow(1 - HazeOver(surface), hazeDepth)));
            mesh.Vertices.Add(
                new() { Pos = point, Normal = normal, Color = Pack(tone), Skin = vertex.Skin & 0x01000000 });
        }
        foreach (uint index in thing.Indices) mesh.Indices.Add(start + index);
    }

    /// <summary>
    /// From 0 to 1: how much haze is blended over an object behind the battlefield, mainly over its outline. Only
    /// fighters keep a dark outline.
    /// </summary>
    static float Air(float z) => Math.Clamp((-z - 5.5f) / 3, 0, 1);

    /// <summary>Share of the haze that is blended over a surface.</summary>
    static float HazeOver(VertexSurface surface)
    {
        if ((surface & VertexSurface.Shell) != 0) return 0.6f;
        return (surface & VertexSurface.Glow) != 0 ? 0.1f : 0.3f;
    }

    /// <summary>Light on a surface with the given normal: two tones with a narrow transition.</summary>
    Vector3 Lit(Vector3 normal, float bright)
    {
        float sunlit = Math.Clamp((Vector3.Dot(normal, light.From) + 0.1f) / 0.25f, 0, 1);
        return Vector3.Lerp(light.Shade * (1 + 0.14f * normal.Y), light.Sun, sunlit) * bright;
    }

    /// <summary>Brightness at a height, because things are darker near the ground.</summary>
    static float NearGround(float height) => 0.8f + 0.2f * Math.Clamp(height / 0.9f, 0, 1);

    /// <summary>Adds an object's hard-edged shadow on the ground, on the side away from the sun.</summary>
    void Shadow(Vector3 at, float radius)
    {
        const int ShadowCorners = 14;
        uint color = Pack(Blend(ground, 0, at.X) * light.Shade * 1.05f);
        var away = Vector3.Normalize(new Vector3(-light.From.X, 0, -light.From.Z));
        var side = new Vector3(away.Z, 0, -away.X);
        var middle = at + away * radius * 0.45f + new Vector3(0, 0.008f, 0);
        uint centre = mesh.AddPoint(middle, color);
        for (int i = 0; i <= ShadowCorners; i++)
        {
            float angle = MathF.Tau * i / ShadowCorners;
            var along = away * (MathF.Cos(angle) * radius * 1.35f);
            var across = side * (MathF.Sin(angle) * radius * 0.9f);
            uint edge = mesh.AddPoint(middle + along + across, color);
            if (i > 0) mesh.Triangle(centre, edge - 1, edge);
        }
    }
}
