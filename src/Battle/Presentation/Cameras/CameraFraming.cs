namespace Fablemarch.Battle;

/// <summary>
/// Computes the nearest camera position from which all added units are completely visible and not covered by the
/// interface.
/// </summary>
/// <param name="fieldOfView">Vertical, in degrees.</param>
/// <param name="shape">Width of the picture divided by its height.</param>
/// <param name="below">Lowest place for feet: 0 is the middle of the picture, 1 its lower edge.</param>
/// <param name="above">Highest place for heads: 0 is the middle of the picture, 1 its upper edge.</param>
/// <param name="left">Place farthest to the left for units: 0 is the middle of the picture, 1 its left edge.</param>
/// <param name="right">Place farthest to the right for units: 0 is the middle of the picture, 1 its right edge.</param>
struct CameraFraming(Quaternion rotation, float fieldOfView, float shape, float below, float above,
    float left = CameraFraming.UsableHalfWidth, float right = CameraFraming.UsableHalfWidth)
{
    /// <summary>Lowest place for feet (0: middle, 1: edge) above the hero cards.</summary>
    public const float AboveHeroes = 0.53f;

    /// <summary>
    /// Lowest place for feet (0: middle, 1: edge) while a unit speaks during the fight. The text panel may cover feet.
    /// </summary>
    public const float AboveTalk = 0.36f;

    /// <summary>
    /// Vertical screen position of the feet of the units in a dialogue after a battle: 0 is the middle of the screen, 1
    /// its lower edge. The camera keeps all feet above it, so that the text box doesn't cover them.
    /// </summary>
    public const float AboveWords = 0.52f;

    /// <summary>
    /// Vertical screen position of the feet of the units in a dialogue after a battle, if the text box shows a portrait
    /// of the speaker: 0 is the middle of the screen, 1 its lower edge. The portrait is higher than the text box.
    /// </summary>
    public const float AboveSpeaker = 0.38f;

    /// <summary>Lowest place for feet (0: middle, 1: edge) above the result cards of a chain attack.</summary>
    public const float AboveResults = 0.27f;

    /// <summary>
    /// Lowest place for feet (0: middle, 1: edge) after a battle, when nothing covers the lower part of the screen.
    /// </summary>
    public const float AboveEdge = 0.8f;

    /// <summary>
    /// Highest position of heads in the picture (0: middle, 1: edge) while a character speaks after a battle. No panel
    /// covers the top then.
    /// </summary>
    public const float BelowEdge = 0.9f;

    /// <summary>
    /// Highest place for heads (0: middle, 1: edge) during a battle. It leaves room for a health bar and a skill's
    /// name.
    /// </summary>
    public const float BelowNames = 0.58f;

    /// <summary>
    /// Highest place for heads (0: middle, 1: edge) while a boss falls, below the plate that shows who has struck the
    /// last blow.
    /// </summary>
    public const float BelowDeath = 0.5f;

    /// <summary>
    /// Highest place for heads and lowest place for feet (0: middle, 1: edge) while the last enemy of a battle falls.
    /// The plate that shows who has struck the last blow is at the upper edge then.
    /// </summary>
    public const float BelowLastDeath = 0.72f, AboveFloor = 0.58f;

    /// <summary>
    /// Highest place for heads (0: middle, 1: edge) after a battle, below the banner and the line of comfort.
    /// </summary>
    public const float BelowBanner = 0.42f;

    /// <summary>Usable share of the screen's half width.</summary>
    public const float UsableHalfWidth = 0.87f;

    /// <summary>
    /// Where centred units appear between the highest place for heads (0) and the lowest one for feet (1). The lower
    /// they are, the less empty floor is in front of them.
    /// </summary>
    public float Lowness { get; init; } = 0.7f;

    readonly Quaternion back = Quaternion.Inverse(rotation);
    readonly Vector2 lowSlope = new Vector2(left * shape, below) * MathF.Tan(fieldOfView * (MathF.PI / 360));
    readonly Vector2 highSlope = new Vector2(right * shape, above) * MathF.Tan(fieldOfView * (MathF.PI / 360));

    // Limits for the position of the camera to the right and up, if its depth were 0.
    Vector2 most = new(float.MaxValue), least = new(float.MinValue);

    /// <summary>Adds a unit that must be visible. Its position is relative to the camera rig.</summary>
    public void Add(Vector3 feet, VisualSize size)
    {
        Vector3 low = Vector3.Transform(feet, back),
            high = Vector3.Transform(feet + new Vector3(0, size.Height, 0), back);
        most = Vector2.Min(most, new Vector2(low.X - size.Girth, low.Y) + lowSlope * low.Z);
        least = Vector2.Max(least, new Vector2(high.X + size.Girth, high.Y) - highSlope * high.Z);
    }

    /// <summary>Adds a box that must be visible. Its corners are relative to the camera rig.</summary>
    public void AddBox(Vector3 low, Vector3 high)
    {
        foreach (float x in (ReadOnlySpan<float>)[low.X, high.X])
            foreach (float y in (ReadOnlySpan<float>)[low.Y, high.Y])
                foreach (float z in (ReadOnlySpan<float>)[low.Z, high.Z])
                    Add(new(x, y, z), default);
    }

    /// <summary>
    /// Adds a box that must be visible, along the axes of the camera. Its corners are relative to the camera rig.
    /// </summary>
    public void AddSeenBox(Vector3 low, Vector3 high)
    {
        most = Vector2.Min(most, low.AsVector2() + lowSlope * low.Z);
        least = Vector2.Max(least, high.AsVector2() - highSlope * low.Z);
    }

    /// <summary>
    /// Returns the camera position nearest to the given one from which all added units are visible. It is never in
    /// front of the given one.
    /// </summary>
    /// <param name="isCentred">Whether the units appear between the lowest place for feet and the highest one for
    /// heads, see <see cref="Lowness"/>.</param>
    public readonly Vector3 Nearest(Vector3 place, bool isCentred = false)
    {
        if (most.X == float.MaxValue) return place;
        var eye = Vector3.Transform(place, back);
        var nearest = (most - least) / (lowSlope + highSlope);
        float depth = MathF.Min(eye.Z, MathF.Min(nearest.X, nearest.Y));
        var (first, last) = (least + highSlope * depth, most - lowSlope * depth);
        float y = isCentred ? float.Lerp(first.Y, last.Y, Lowness) : eye.Y;
        var across = Vector2.Min(Vector2.Max(new(eye.X, y), first), last);
        return Vector3.Transform(new Vector3(across, depth), rotation);
    }
}
