namespace Fablemarch.Engine;

/// <summary>Colour at the top and at the bottom of a part, with flags for its surface such as metal.</summary>
readonly record struct ColorGradient(uint Top, uint Bottom, VertexSurface Marks)
{
    public uint At(float t) => Mix(Top, Bottom, t);

    public static uint Mix(uint a, uint b, float t)
    {
        uint result = 0xFF000000;
        for (int s = 0; s < 24; s += 8)
            result |= (uint)float.Lerp(a >> s & 255, b >> s & 255, Math.Clamp(t, 0, 1)) << s;
        return result;
    }
}
