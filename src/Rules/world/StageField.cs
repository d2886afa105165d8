namespace Fablemarch.Rules;

/// <summary>The ground of a stage: five sections in a row. Heroes walk from left to right.</summary>
public static class StageField
{
    public const float Length = 24, Depth = 15, Edge = 0.5f;
    public const int Sections = 5;

    /// <summary>How far a monster can walk to its place from behind without starting outside the ground.</summary>
    public static int WalkIn(float x, float z, float turn, int wanted)
    {
        var (sin, cos) = MathF.SinCos(turn * MathF.PI / 180);
        int far = wanted;
        while (far > 0 && !Holds(x - sin * far, z - cos * far, Length * Sections)) far--;
        return far;
    }

    public static bool Holds(float x, float z, float length) => x >= Edge - .01f && x <= length - Edge + .01f && z >= Edge - .01f && z <= Depth - Edge + .01f;

    /// <summary>Direction from one point to another in degrees. 90 is to the right.</summary>
    public static float Turn(float x, float z, float toX, float toZ) => MathF.Round((MathF.Atan2(toX - x, toZ - z) * 180 / MathF.PI + 360) % 360);
}
