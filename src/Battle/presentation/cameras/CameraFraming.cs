namespace Fablemarch.Battle;

/// <summary>Finds the nearest place from which a camera, turned and opened as it is, sees everybody whole between the title and the heroes' row.</summary>
/// <param name="shape">Width of the picture by its height.</param>
/// <param name="hasWords">Whether somebody speaks at the foot of the picture: his sheet may cover feet, but no faces.</param>
struct CameraFraming(Quaternion rotation, float fieldOfView, float shape, bool hasWords)
{
    /// <summary>Shares of half the picture. Above the heads there is room for a gauge and a call.</summary>
    const float Aside = 0.9f, Below = 0.52f, BelowWords = 0.36f, Above = 0.58f;

    readonly Quaternion back = Quaternion.Inverse(rotation);
    readonly Vector2 lowSlope = new Vector2(Aside * shape, hasWords ? BelowWords : Below) * MathF.Tan(fieldOfView * (MathF.PI / 360));
    readonly Vector2 highSlope = new Vector2(Aside * shape, Above) * MathF.Tan(fieldOfView * (MathF.PI / 360));

    // How far the camera may go to the right and up, and how far it must, if it stood at depth 0.
    Vector2 most = new(float.MaxValue), least = new(float.MinValue);

    public void Add(Vector3 feet, VisualSize size)
    {
        Vector3 low = Vector3.Transform(feet, back), high = Vector3.Transform(feet + new Vector3(0, size.Height, 0), back);
        most = Vector2.Min(most, new Vector2(low.X - size.Girth, low.Y) + lowSlope * low.Z);
        least = Vector2.Max(least, new Vector2(high.X + size.Girth, high.Y) - highSlope * high.Z);
    }

    /// <summary>The place itself when nobody is cut from there.</summary>
    public readonly Vector3 Nearest(Vector3 place)
    {
        if (most.X == float.MaxValue) return place;
        var eye = Vector3.Transform(place, back);
        var nearest = (most - least) / (lowSlope + highSlope);
        float depth = MathF.Min(eye.Z, MathF.Min(nearest.X, nearest.Y));
        var across = Vector2.Min(Vector2.Max(new(eye.X, eye.Y), least + highSlope * depth), most - lowSlope * depth);
        return Vector3.Transform(new Vector3(across, depth), rotation);
    }
}
