namespace Fablemarch.Engine;

/// <summary>
/// Draws flat patches onto a head, such as eyes and markings. They are vector shapes, so they stay sharp at any
/// distance. Each patch follows a bone.
/// </summary>
/// <param name="close">Uses more corners, for pictures in which the face is large.</param>
sealed class Brush(Face face, MeshBuilder mesh, Func<string, uint> bone, bool close)
{
    readonly int corners = close ? 28 : 8;

    public bool Close => close;

    /// <summary>Fills a closed outline with colour. Patches on higher layers cover those on lower ones.</summary>
    public void Fill(List<Vector2> edge, Func<Vector2, uint> paint, int layer, string on,
        VertexSurface surface = VertexSurface.None)
    {
        int count = edge.Count;
        uint skin = bone(on) | (uint)surface << 24;
        var faces = new List<(int, int, int)>();
        if (!close)
        {
            for (int i = 1; i < count - 1; i++) faces.Add((0, i, i + 1));
            mesh.Patch([.. edge.Select(point => face.On(point, 0.008f + layer * 0.004f))], faces, i => paint(edge[i]),
                skin);
            return;
        }

        // A ring of points halfway to the middle makes colours change smoothly, and the patch follows the curve of the
        // head.
        var middle = edge.Aggregate(Vector2.Zero, (a, b) => a + b) / count;
        List<Vector2> all = [middle, .. edge.Select(point => (point + middle) / 2), .. edge];
        for (int i = 0; i < count; i++)
        {
            int inner = 1 + i, nextInner = 1 + (i + 1) % count, outer = inner + count, nextOuter = nextInner + count;
            faces.Add((0, inner, nextInner));
            faces.Add((inner, outer, nextOuter));
            faces.Add((inner, nextOuter, nextInner));
        }
        mesh.Patch([.. all.Select(point => face.On(point, Lift(layer)))], faces, i => paint(all[i]), skin);
    }

    public void Fill(List<Vector2> edge, uint paint, int layer, string on,
        VertexSurface surface = VertexSurface.None) =>
        Fill(edge, _ => paint, layer, on, surface);

    /// <summary>Draws a line of the given width along a curve. <paramref name="taper"/> narrows its ends.</summary>
    /// <param name="taper">From 0, for an even width, to 1, for pointed ends.</param>
    public void Stroke(Func<float, Vector2> line, float width, uint paint, int layer, string on, float taper = 1)
    {
        int count = close ? 14 : 3;
        float lift = Lift(layer) + (close ? 0 : 0.008f);
        var points = new List<(Vector3, Vector3)>();
        var faces = new List<(int, int, int)>();
        for (int i = 0; i <= count; i++)
        {
            float at = i / (float)count;
            var ahead = Vector2.Normalize(line(at + 0.02f) - line(at - 0.02f));
            float pointed = MathF.Sqrt(MathF.Sin(MathF.PI * Math.Clamp(at, 0.02f, 0.98f)));
            var side = new Vector2(-ahead.Y, ahead.X) * width * (1 - taper + taper * pointed);
            points.Add(face.On(line(at) + side, lift));
            points.Add(face.On(line(at) - side, lift));
            if (i == 0) continue;
            int here = 2 * i, before = here - 2;
            faces.Add((before, before + 1, here + 1));
            faces.Add((before, here + 1, here));
        }
        mesh.Patch(points, faces, _ => paint, bone(on));
    }

    /// <summary>Returns the outline of an oval.</summary>
    /// <param name="cut">Moves points that lie beyond an eyelid onto it. Null for a whole oval.</param>
    public List<Vector2> Oval(Vector2 at, Vector2 size, Func<Vector2, Vector2>? cut = null)
    {
        var points = new List<Vector2>();
        for (int i = 0; i < corners; i++)
        {
            float angle = MathF.Tau * i / corners;
            var point = at + new Vector2(MathF.Cos(angle), MathF.Sin(angle)) * size;
            points.Add(cut?.Invoke(point) ?? point);
        }
        return points;
    }

    /// <summary>Number of corners on each half of an oval; more corners make it smoother.</summary>
    public int Half => corners / 2;

    /// <summary>Distance of a layer from the head, so that it covers the layers below.</summary>
    static float Lift(int layer) => 0.002f + layer * 0.0022f;
}
