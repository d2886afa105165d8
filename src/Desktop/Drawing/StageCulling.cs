namespace Fablemarch.Desktop;

/// <summary>
/// Finds the parts of a stage that a camera sees. The stage's triangles are divided into short consecutive pieces, and
/// only pieces whose bounding box is visible are drawn.
/// </summary>
sealed class StageCulling
{
    /// <summary>Number of indices in a piece.</summary>
    const int IndicesPerPiece = 32 * 3;

    /// <summary>Maximum width by which the shader extends an outline, added to each bounding box.</summary>
    const float WidestOutline = 0.05f;

    readonly (Vector3 Middle, Vector3 Reach)[] boxes;
    readonly int length;
    readonly int[] counts;
    readonly nint[] starts;
    int rows;

    public StageCulling(Stage stage)
    {
        length = stage.Indices.Length;
        boxes = new (Vector3, Vector3)[(length + IndicesPerPiece - 1) / IndicesPerPiece];
        (counts, starts) = (new int[boxes.Length], new nint[boxes.Length]);
        for (int i = 0; i < boxes.Length; i++)
        {
            Vector3 low = new(float.MaxValue), high = new(float.MinValue);
            foreach (uint index in stage.Indices[(i * IndicesPerPiece)..Math.Min((i + 1) * IndicesPerPiece, length)])
            {
                var at = stage.Vertices[(int)index].Pos;
                (low, high) = (Vector3.Min(low, at), Vector3.Max(high, at));
            }
            boxes[i] = ((low + high) / 2, (high - low) / 2 + new Vector3(WidestOutline));
        }
    }

    /// <summary>Number of indices in each range to draw.</summary>
    public ReadOnlySpan<int> Counts => counts.AsSpan(0, rows);

    /// <summary>Start of each range in the index buffer, in bytes.</summary>
    public ReadOnlySpan<nint> Starts => starts.AsSpan(0, rows);

    /// <summary>Finds the parts that are in the picture.</summary>
    /// <param name="projection">Transform from the stage to the picture, whose corners are at -1 and 1.</param>
    public void Find(in Matrix4x4 projection)
    {
        var turned = Matrix4x4.Transpose(projection);
        Vector4 x = turned.GetRow(0), y = turned.GetRow(1), w = turned.GetRow(3);
        ReadOnlySpan<Vector4> edges = [w + x, w - x, w + y, w - y];
        rows = 0;
        bool follows = false;
        for (int i = 0; i < boxes.Length; i++)
        {
            if (!Reaches(boxes[i], edges))
            {
                follows = false;
                continue;
            }
            int count = Math.Min(IndicesPerPiece, length - i * IndicesPerPiece);
            if (follows) counts[rows - 1] += count;
            else (counts[rows], starts[rows++]) = (count, i * IndicesPerPiece * sizeof(uint));
            follows = true;
        }
    }

    static bool Reaches(in (Vector3 Middle, Vector3 Reach) box, ReadOnlySpan<Vector4> edges)
    {
        foreach (var edge in edges)
            if (Vector3.Dot(edge.AsVector3(), box.Middle) + Vector3.Dot(Vector3.Abs(edge.AsVector3()), box.Reach)
                + edge.W < 0)
            {
                return false;
            }
        return true;
    }
}
