namespace Fablemarch.Engine;

/// <summary>Converts one solid into triangles of a mesh, with smooth normals except at hard edges.</summary>
sealed class SolidTriangulator
{
    const uint OutlineColor = 0xFF2B1A1E; // Bytes, highest first: alpha, blue, green, red.

    readonly MeshBuilder mesh;
    readonly Solid solid;
    readonly ColorGradient gradient;
    readonly Func<Vector3, uint> skin;
    readonly int[] spots; // For each point the number of its place, which points at the same place share.
    readonly (int A, int B, int C)[] faces;
    // Of each face. A normal is as long as its face is large, a direction has length 1.
    readonly Vector3[] normals, directions;
    readonly int[] around, starts; // Faces at all places, one place after the other, and the index where each begins.

    public SolidTriangulator(MeshBuilder mesh, Solid solid, ColorGradient gradient, Func<Vector3, uint> skin)
    {
        this.mesh = mesh;
        this.solid = solid;
        this.gradient = gradient;
        this.skin = skin;
        spots = Weld(solid.Points, out int count);
        faces = [.. solid.Faces.Where(face =>
            spots[face.A] != spots[face.B] && spots[face.B] != spots[face.C] && spots[face.C] != spots[face.A])];
        (normals, directions) = (new Vector3[faces.Length], new Vector3[faces.Length]);
        (around, starts) = (new int[faces.Length * 3], new int[count + 1]);
        for (int i = 0; i < faces.Length; i++)
        {
            var (a, b, c) = faces[i];
            normals[i] = Vector3.Cross(solid.Points[b] - solid.Points[a], solid.Points[c] - solid.Points[a]);
            directions[i] = Vector3.Normalize(normals[i]);
            starts[spots[a]]++;
            starts[spots[b]]++;
            starts[spots[c]]++;
        }
        for (int spot = 0, sum = 0; spot <= count; spot++) starts[spot] = sum += starts[spot];
        for (int i = faces.Length - 1; i >= 0; i--) // Backwards, so that each start ends at the beginning of its place.
        {
            var (a, b, c) = faces[i];
            around[--starts[spots[a]]] = around[--starts[spots[b]]] = around[--starts[spots[c]]] = i;
        }
    }

    /// <summary>Adds the faces of the solid to the mesh. Vertices are shared where edges are smooth.</summary>
    /// <param name="limit">Cosine of the angle between two faces from which on their edge is hard.</param>
    public void AddFaces(float limit)
    {
        int first = mesh.Vertices.Count;
        // For each point the number, from 1, of the vertex that was made last; 0 for none.
        int[] last = new int[solid.Points.Count];
        var made = new List<(Vector3 Look, int Before)>(solid.Points.Count);
        for (int i = 0; i < faces.Length; i++)
        {
            var (a, b, c) = faces[i];
            mesh.Triangle(Corner(a, i), Corner(b, i), Corner(c, i));
        }

        uint Corner(int point, int face)
        {
            var normal = Vector3.Zero;
            foreach (int other in GetFacesAround(spots[point]))
                if (other == face || Vector3.Dot(directions[face], directions[other]) >= limit)
                    normal += normals[other];
            normal = Vector3.Normalize(normal);
            var look = new Vector3(MathF.Round(normal.X * 50), MathF.Round(normal.Y * 50), MathF.Round(normal.Z * 50));
            for (int at = last[point]; at > 0; at = made[at - 1].Before)
                if (made[at - 1].Look == look) return (uint)(first + at - 1);
            made.Add((look, last[point]));
            last[point] = made.Count;
            return Add(point, normal, gradient.At(solid.Along[point]), gradient.Marks);
        }
    }

    /// <summary>
    /// Adds an inside-out copy of the surface. The shader enlarges it, and it appears as the dark outline of the
    /// figure.
    /// </summary>
    public void AddShell()
    {
        uint[] shell = new uint[starts.Length];
        foreach (var (a, b, c) in faces) mesh.Triangle(Outer(a), Outer(c), Outer(b));

        uint Outer(int point)
        {
            ref uint made = ref shell[spots[point]];
            if (made != 0) return made;
            var normal = Vector3.Zero;
            foreach (int face in GetFacesAround(spots[point])) normal += directions[face];
            normal = normal.LengthSquared() > 1e-8f ? Vector3.Normalize(normal) : Vector3.UnitY;
            return made = Add(point, normal, ColorGradient.Mix(OutlineColor, gradient.At(solid.Along[point]), 0.16f),
                VertexSurface.Shell);
        }
    }

    /// <summary>Returns the faces that meet at a point.</summary>
    ReadOnlySpan<int> GetFacesAround(int spot) => around.AsSpan(starts[spot]..starts[spot + 1]);

    uint Add(int point, Vector3 normal, uint color, VertexSurface marks) =>
        mesh.Add(
            new() { Pos = solid.Points[point], Normal = normal, Color = color,
                Skin = skin(solid.Points[point]) | (uint)marks << 24 });

    /// <summary>Gives points at the same place one number.</summary>
    static int[] Weld(List<Vector3> points, out int count)
    {
        // Points count as the same if their coordinates, rounded to such steps, are equal.
        const float StepsPerUnit = 4000;
        const long CoordinateMask = (1 << 21) - 1; // Each coordinate has 21 bits of the key.
        var welded = new Dictionary<long, int>(points.Count);
        int[] spots = new int[points.Count];
        for (int i = 0; i < spots.Length; i++)
        {
            var at = points[i] * StepsPerUnit;
            long key = Bits(at.X) | Bits(at.Y) << 21 | Bits(at.Z) << 42;
            if (!welded.TryGetValue(key, out spots[i])) welded[key] = spots[i] = welded.Count;
        }
        count = welded.Count;
        return spots;

        static long Bits(float coordinate) => (long)MathF.Round(coordinate) & CoordinateMask;
    }
}
