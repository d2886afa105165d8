namespace Fablemarch.Engine;

static partial class Shapes
{
    /// <summary>A profile of (radius, height) turned about the upright axis. An arc below 360
    /// degrees gives a shell with thickness: capes, hoods, coats.</summary>
    /// <param name="wave">folds: how deep, growing towards the end of the profile</param>
    /// <param name="waveFrom">how deep they are at its start: 1 for a hem that follows the cloth above it</param>
    /// <param name="jag">teeth along the last ring</param>
    public static Solid Lathe(IReadOnlyList<Vector3> profile, int around, float arcFrom, float arcTo, float thick, float wave, int waves, float jag,
        int smooth, float waveFrom = 0)
    {
        var rows = smooth <= 1 ? profile : [.. Enumerable.Range(0, (profile.Count - 1) * smooth + 1).Select(i => Curve(profile, i / (float)smooth))];
        bool full = arcTo - arcFrom >= 359.9f;
        int steps = full ? around : Math.Max(3, (int)MathF.Ceiling(around * (arcTo - arcFrom) / 360));
        var rings = new List<Vector3[]>();
        for (int row = 0; row < rows.Count; row++)
        {
            var ring = new List<Vector3>();
            for (int step = 0; step < (full ? steps : steps + 1); step++) ring.Add(At(row, step, 0));
            if (!full)
                for (int step = steps; step >= 0; step--) ring.Add(At(row, step, thick));
            rings.Add([.. ring]);
        }

        var solid = new Solid();
        solid.Rings(rings, closed: full);
        if (!full) Rims(solid, rings[0].Length, (rings.Count - 1) * rings[0].Length, steps);
        return solid;

        Vector3 At(int row, int step, float inner)
        {
            float angle = (arcFrom + (arcTo - arcFrom) * step / steps) * MathF.PI / 180, along = row / (float)(rows.Count - 1);
            float folds = wave * (waveFrom + (1 - waveFrom) * along) * MathF.Cos(angle * waves);
            float radius = MathF.Max(0.0005f, rows[row].X) * (1 + folds) - inner, height = rows[row].Y;
            if (row == rows.Count - 1 && step % 2 == 1) height += jag;
            return new(radius * MathF.Sin(angle), height, radius * MathF.Cos(angle) + rows[row].Z);
        }
    }

    /// <summary>Joins outside and inside of a shell along its first and its last ring.</summary>
    static void Rims(Solid solid, int around, int last, int steps)
    {
        for (int i = 0; i < steps; i++)
        {
            solid.Quad(i + 1, i, around - 1 - i, around - 2 - i);
            solid.Quad(last + i, last + i + 1, last + around - 2 - i, last + around - 1 - i);
        }
    }
}
