namespace Fablemarch.Tools;

/// <summary>Draws the grid of the map tool on the ground, with coloured patches for marks.</summary>
public sealed class MapGridOverlay : Effect
{
    const float Height = 0.1f; // Height in metres at which the grid is drawn, so that the ground doesn't cover it.

    static Vector3 Lead => new(0.2f, 0.14f, 0.11f);

    static Vector3 Sight => new(0.18f, 0.37f, 0.59f);

    public MapGridOverlay() => Length = 0;

    [NotCopied]
    public MapGrid Grid { get; set; } = new(MapToolTileManager.BATTLE_TYPE.NONE);

    /// <summary>Coloured pieces of ground. Later ones cover earlier ones.</summary>
    public List<Patch> Patches { get; } = [];

    /// <summary>Corners of the ground that the battle's camera sees.</summary>
    public Vector2[] Limits { get; set; } = [];

    /// <summary>A coloured piece of ground.</summary>
    /// <param name="At">Centre of the cell, as x and z.</param>
    /// <param name="Half">Half its size.</param>
    /// <param name="Rim">Width of its edge; 0 for none.</param>
    public readonly record struct Patch(Vector2 At, Vector2 Half, Color Color, float Fill = 0.4f, float Rim = 0);

    public override void Draw(Quads quads)
    {
        var first = Grid.PlaceOf(0) - new Vector2(0.5f);
        var last = Grid.PlaceOf(Grid.Count - 1) + new Vector2(0.5f);
        uint faint = Quads.Rgba(Lead, 0.2f), clear = Quads.Rgba(Lead, 0.55f);
        for (float x = first.X; x <= last.X; x++) Line(quads, new(x, first.Y), new(x, last.Y), 0.018f, faint);
        for (float z = first.Y; z <= last.Y; z++) Line(quads, new(first.X, z), new(last.X, z), 0.018f, faint);
        var field = new Vector2(Grid.Field.Wide, Grid.Field.Deep);
        if (field.X > 0) Frame(quads, Grid.Corner + field / 2, field / 2, 0.05f, clear);
        for (int i = 0; i < Limits.Length; i++)
            Line(quads, Limits[i], Limits[(i + 1) % Limits.Length], 0.03f, Quads.Rgba(Sight, 0.6f));
        foreach (var patch in Patches)
        {
            var color = patch.Color.ToVector();
            if (patch.Fill > 0)
                quads.Ground(EffectSprite.Full, new(patch.At.X, Height, patch.At.Y), patch.Half.X, patch.Half.Y, 0,
                    Quads.Rgba(color, patch.Fill));
            if (patch.Rim > 0) Frame(quads, patch.At, patch.Half, patch.Rim, Quads.Rgba(color, 0.95f));
        }
    }

    static void Frame(Quads quads, Vector2 at, Vector2 half, float wide, uint color)
    {
        Vector2 a = at - half, b = at + half;
        Line(quads, a, new(b.X, a.Y), wide, color);
        Line(quads, new(b.X, a.Y), b, wide, color);
        Line(quads, b, new(a.X, b.Y), wide, color);
        Line(quads, new(a.X, b.Y), a, wide, color);
    }

    static void Line(Quads quads, Vector2 from, Vector2 to, float wide, uint color)
    {
        var way = Vector2.Normalize(to - from) * wide;
        var (along, aside) = (new Vector3(way.X, 0, way.Y), new Vector3(-way.Y, 0, way.X));
        Vector3 a = new Vector3(from.X, Height, from.Y) - along, b = new Vector3(to.X, Height, to.Y) + along;
        quads.Quad(EffectSprite.Full, a + aside, b + aside, b - aside, a - aside, color, color);
    }
}
