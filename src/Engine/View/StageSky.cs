using System.Text.Json;

namespace Fablemarch.Engine;

/// <summary>Builds the sky of a stage: bands of colour, sun, moon and paper clouds.</summary>
sealed class StageSky(MeshBuilder mesh)
{
    // Position of the sky along the z axis, in world units. It stands behind the whole stage.
    const float SkyDepth = -80;

    public void Add(JsonElement sky)
    {
        // From left to right, as x and z. The sides are seen by cameras that turn, such as when a defence begins.
        Vector2[] corners = [new(-125, 40), new(-110, SkyDepth), new(110, SkyDepth), new(125, 40)];
        var bands = sky.GetProperty("bands").List(band => (Height: band[0].GetSingle(), Color: SkyColor(band[1])));
        for (int i = 1; i < bands.Length; i++)
        {
            var (low, high) = (bands[i - 1], bands[i]);
            for (int side = 1; side < corners.Length; side++)
                mesh.AddSheet(At(corners[side - 1]), At(corners[side]), high.Height, high.Height, low.Color,
                    high.Color);

            Vector3 At(Vector2 corner) => new(corner.X, low.Height, corner.Y);
        }
        if (sky.Get("discs") is { } discs) // Sun, moon, windows: [x, y, radius, colour].
            foreach (var disc in discs.EnumerateArray())
                AddDisc(new(disc.Point(), Before(SkyDepth + 1)), disc[2].GetSingle(), SkyColor(disc[3]));
        if (sky.Get("clouds") is { } clouds)
            foreach (var cloud in clouds.EnumerateArray()) Cloud(cloud);
    }

    static uint SkyColor(JsonElement color) => StageBuilder.Pack(StageBuilder.ToVector(color.GetString()!), fog: false);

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
        uint middle = mesh.AddPoint(at, color);
        for (int i = 0; i <= DiscCorners; i++)
        {
            float angle = (half ? MathF.PI : MathF.Tau) * i / DiscCorners;
            uint edge = mesh.AddPoint(at + new Vector3(MathF.Cos(angle), MathF.Sin(angle), 0) * radius, color);
            if (i > 0) mesh.Triangle(middle, edge - 1, edge);
        }
    }
}
