using System.Text.Json;

namespace Fablemarch.Engine;

// Builds the background of a stage: paper hills and the sky.
sealed partial class StageBuilder
{
    // Position of the sky along the z axis, in world units. It stands behind the whole stage.
    const float SkyDepth = -80;

    void AddSky(JsonElement sky)
    {
        // From left to right, as x and z. The sides are seen by cameras that turn, such as when a defence begins.
        Vector2[] corners = [new(-125, 40), new(-110, SkyDepth), new(110, SkyDepth), new(125, 40)];
        var bands = sky.GetProperty("bands").List(band => (Height: band[0].GetSingle(), Color: SkyColor(band[1])));
        for (int i = 1; i < bands.Length; i++)
        {
            var (low, high) = (bands[i - 1], bands[i]);
            for (int side = 1; side < corners.Length; side++)
                Sheet(At(corners[side - 1]), At(corners[side]), high.Height, high.Height, low.Color, high.Color);

            Vector3 At(Vector2 corner) => new(corner.X, low.Height, corner.Y);
        }
        if (sky.Get("discs") is { } discs) // Sun, moon, windows: [x, y, radius, colour].
            foreach (var disc in discs.EnumerateArray())
                AddDisc(new(disc.Point(), Before(SkyDepth + 1)), disc[2].GetSingle(), SkyColor(disc[3]));
        if (sky.Get("clouds") is { } clouds)
            foreach (var cloud in clouds.EnumerateArray()) Cloud(cloud);
    }

    static uint SkyColor(JsonElement color) => Pack(ToVector(color.GetString()!), fog: false);

    /// <summary>Adds a round paper cloud with a flat base.</summary>
    /// <param name="cloud">[x, y, size, colour].</param>
    void Cloud(JsonElement cloud)
    {
        float size = cloud[2].GetSingle();
        uint color = SkyColor(cloud[3]);
        for (int i = 0; i < 5; i++)
        {
            float radius = size * (1.1f - 0.3f * MathF.Abs(i - 2) + 0.2f * (i % 2));
            float x = cloud[0].GetSingle() + (i - 2) * size * 0.8f;
            AddDisc(new(x, cloud[1].GetSingle(), Before(SkyDepth + 3)), radius, color, half: true);
        }
    }

    /// <summary>
    /// Returns the depth for the next flat object, a little nearer than all earlier ones at the same depth. Equal
    /// depths would flicker.
    /// </summary>
    float Before(float depth) => depth + mesh.Vertices.Count * 0.001f;

    /// <summary>Adds a disc, such as the sun.</summary>
    void AddDisc(Vector3 at, float radius, uint color, bool half = false)
    {
        const int DiscCorners = 20;
        uint middle = Point(at, color);
        for (int i = 0; i <= DiscCorners; i++)
        {
            float angle = (half ? MathF.PI : MathF.Tau) * i / DiscCorners;
            uint edge = Point(at + new Vector3(MathF.Cos(angle), MathF.Sin(angle), 0) * radius, color);
            if (i > 0) mesh.Triangle(middle, edge - 1, edge);
        }
    }

    /// <summary>
    /// Adds hills that look like a silhouette cut out of paper, with a paler edge. The number is their index in the
    /// stage's list of hills.
    /// </summary>
    void Hill(JsonElement hill, int number)
    {
        float depth = hill.Number("z"), high = hill.Number("high"), step = hill.Number("step", 2),
            wide = hill.Number("wide", 34 - depth);
        int seed = (int)hill.Number("seed", 1), count = (int)(wide * 2 / step);
        // The hills are the same ones from every section.
        int first = offset == 0 ? 0 : (int)MathF.Floor(offset / step);
        string shape = hill.Text("shape", "round");
        bool level = shape is "shelf" or "broken";
        Vector3[][] colors = [.. sections.Select(section =>
            new[] { ToVector((section.Get("hills") ?? whole.GetProperty("hills"))[number].Text("color")) * tint })];

        foreach (bool edge in (ReadOnlySpan<bool>)[true, false])
        {
            float lift = edge ? 0.16f + high * 0.02f : 0, at = depth - (edge ? 0.1f : 0);
            for (int i = first; i < count + first; i++)
            {
                float left = -wide + i * step - offset, right = left + step;
                float topLeft = Top(left + offset, i) + lift,
                    topRight = level ? topLeft : Top(right + offset, i + 1) + lift;
                var tone = Color(i, left, edge);
                Sheet(new(left, -1, at), new(right, -1, at), topLeft, topRight, Pack(tone * 0.8f), Pack(tone));
            }
        }

        float Top(float x, int i) => hill.Number("base") + high * Ridge(shape, x, i, seed);

        Vector3 Color(int i, float x, bool edge)
        {
            if (hill.Get("colors") is not { } many)
                return edge ? Vector3.Lerp(Blend(colors, 0, x), Vector3.One, 0.28f) : Blend(colors, 0, x);
            int chosen = (int)(HashNoise.ValueAt(i, seed + 9) * many.GetArrayLength() * 0.999f);
            var own = ToVector(many[chosen].GetString()!) * tint;
            return edge ? Vector3.Lerp(own, Vector3.One, 0.3f) : own;
        }
    }

    /// <summary>Height of a hill's silhouette at x, from 0 to 1.</summary>
    static float Ridge(string shape, float x, int i, int seed)
    {
        return shape switch
        {
            "pine" => 0.45f + 0.3f * Noise(2) + (i % 2 == 0 ? 0.32f : -0.1f),
            "shelf" => 0.55f + 0.45f * Noise(2),
            "dune" => 0.5f + 0.3f * Wave(0.11f, seed) + 0.2f * Wave(0.23f, seed * 2),
            "broken" => i % 3 == 0 ? 0.12f : 0.4f + 0.6f * Noise(3),
            _ => 0.55f + 0.25f * Wave(0.21f, seed) + 0.2f * MathF.Abs(Wave(0.37f, seed * 1.7f)),
        };

        float Wave(float speed, float start) => MathF.Sin(x * speed + start);

        // The same value for several steps in a row.
        float Noise(int steps) => HashNoise.ValueAt(i / steps, seed);
    }
}
