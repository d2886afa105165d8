namespace Fablemarch.Engine;

/// <summary>
/// Skin weights of a part of a bow that follows the drawn string: its middle by one share, its ends by another, and all
/// points between them accordingly. This bends the limbs and turns the string into an angle.
/// </summary>
sealed class BowWeights
{
    readonly uint bone, cord;
    readonly Vector3 middle;
    readonly float reach, atMiddle, atEnds;

    /// <param name="points">All points of the part.</param>
    /// <param name="shares">From 0 to 1, for the middle and the ends; a single number for both.</param>
    public BowWeights(Skeleton bones, string bone, Vector3[] points, float[] shares)
    {
        (this.bone, cord) = ((uint)bones.Find(bone), (uint)bones.Find("string"));
        (atMiddle, atEnds) = (shares[0], shares[^1]);
        Vector3 low = points[0], high = points[0];
        foreach (var point in points) (low, high) = (Vector3.Min(low, point), Vector3.Max(high, point));
        middle = (low + high) / 2;
        reach = Vector3.Distance(low, high) / 2;
    }

    public uint At(Vector3 point)
    {
        float share = float.Lerp(atMiddle, atEnds, MathF.Min(1, Vector3.Distance(point, middle) / reach));
        return share < 0.5f ? MeshVertex.PackBones(bone, cord, share) : MeshVertex.PackBones(cord, bone, 1 - share);
    }
}
