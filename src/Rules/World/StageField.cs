namespace Fablemarch.Rules;

/// <summary>
/// Geometry of a stage's battlefield: five sections in a row. Heroes walk through them from left to right.
/// </summary>
public static class StageField
{
    public const float Length = 24; // Length of a section in units, from left to right.
    public const float Depth = 15; // Depth of the battlefield in units, from front to back.
    // Width of the strip along each edge of the battlefield on which no character can stand.
    public const float Edge = 0.5f;
    public const int Sections = 5; // Number of sections of a stage.

    /// <summary>
    /// Longest distance, up to the wanted one, that a monster can walk forwards to its position without starting
    /// outside the battlefield.
    /// </summary>
    public static int WalkIn(float x, float z, float turn, int wanted)
    {
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        int far = wanted;
        while (far > 0 && !Contains(x - sin * far, z - cos * far, Length * Sections)) far--;
        return far;
    }

    public static bool Contains(float x, float z, float length)
    {
        return IsWithin(x, length) && IsWithin(z, Depth);

        static bool IsWithin(float at, float end) => at >= Edge - .01f && at <= end - Edge + .01f;
    }

    /// <summary>Direction from one point to another in degrees. 90 is to the right.</summary>
    public static float Turn(float x, float z, float toX, float toZ) =>
        MathF.Round((MathF.Atan2(toX - x, toZ - z) * 180 / MathF.PI + 360) % 360);
}
