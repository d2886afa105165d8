namespace Fablemarch.Engine;

/// <summary>Turns one solid into the triangles of a mesh, with normals that are sharp where it has a hard edge.</summary>
sealed class Surfacing
{
    const uint Ink = 0xFF2B1A1E;

    readonly MeshBuilder mesh;
    readonly Solid solid;
    readonly Paint paint;
    readonly Func<Vector3, uint> skin;
    readonly int[] spots; // Points at the same place have the same spot.
    readonly (int A, int B, int C)[] faces;
    readonly Vector3[] normals; // As long as their faces are large.
    readonly List<int>[] around; // The faces at each spot.

    public Surfacing(MeshBuilder mesh, Solid solid, Paint paint, Func<Vector3, uint> skin)
    {
        (this.mesh, this.solid, this.paint, this.skin) = (mesh, solid, paint, skin);
        spots = Weld(solid.Points, out int count);
        faces = [.. solid.Faces.Where(face => spots[face.A] != spots[face.B] && spots[face.B] != spots[face.C] && spots[face.C] != spots[face.A])];
        normals = new Vector3[faces.Length];
        around = new List<int>[count];
        for (int i = 0; i < faces.Length; i++)
        {
            var (a, b, c) = faces[i];
            normals[i] = Vector3.Cross(solid.Points[b] - solid.Points[a], solid.Points[c] - solid.Points[a]);
            foreach (int point in (ReadOnlySpan<int>)[a, b, c]) (around[spots[point]] ??= []).Add(i);
        }
    }

    /// <param name="limit">The cosine of the angle from which on an edge is hard.</param>
    public void AddFaces(float limit)
    {
        var made = new Dictionary<(int, Vector3), uint>();
        for (int i = 0; i < faces.Length; i++)
        {
            var (a, b, c) = faces[i];
            mesh.Indices.AddRange([Corner(a, i), Corner(b, i), Corner(c, i)]);
        }

        uint Corner(int point, int face)
        {
            var normal = Vector3.Zero;
            var own = Vector3.Normalize(normals[face]);
            foreach (int other in around[spots[point]])
                if (other == face || Vector3.Dot(own, Vector3.Normalize(normals[other])) >= limit) normal += normals[other];
            normal = Vector3.Normalize(normal);
            var key = (point, new Vector3(MathF.Round(normal.X * 50), MathF.Round(normal.Y * 50), MathF.Round(normal.Z * 50)));
            if (made.TryGetValue(key, out uint at)) return at;
            return made[key] = Add(point, normal, paint.At(solid.Along[point]), paint.Marks);
        }
    }

    /// <summary>Wraps it in a shell turned inside out: pushed outwards by the shader, that shell is the dark outline.</summary>
    public void AddShell()
    {
        uint[] shell = new uint[around.Length];
        foreach (var (a, b, c) in faces) mesh.Indices.AddRange([Outer(a), Outer(c), Outer(b)]);

        uint Outer(int point)
        {
            ref uint made = ref shell[spots[point]];
            if (made != 0) return made;
            var normal = Vector3.Zero;
            foreach (int face in around[spots[point]]) normal += Vector3.Normalize(normals[face]);
            normal = normal.LengthSquared() > 1e-8f ? Vector3.Normalize(normal) : Vector3.UnitY;
            return made = Add(point, normal, Paint.Mix(Ink, paint.At(solid.Along[point]), 0.16f), Mark.Shell);
        }
    }

    uint Add(int point, Vector3 normal, uint color, Mark marks) =>
        mesh.Add(new() { Pos = solid.Points[point], Normal = normal, Color = color, Skin = skin(solid.Points[point]) | (uint)marks << 24 });

    static int[] Weld(List<Vector3> points, out int count)
    {
        const float Fine = 4000;
        var welded = new Dictionary<(int, int, int), int>();
        int[] spots = new int[points.Count];
        for (int i = 0; i < spots.Length; i++)
        {
            var at = points[i] * Fine;
            var key = ((int)MathF.Round(at.X), (int)MathF.Round(at.Y), (int)MathF.Round(at.Z));
            if (!welded.TryGetValue(key, out spots[i])) welded[key] = spots[i] = welded.Count;
        }
        count = welded.Count;
        return spots;
    }
}
