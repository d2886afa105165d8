namespace Fablemarch.Engine;

/// <summary>Random-looking numbers that always are the same for the same input. For what must look alike at every start and in every frame.</summary>
public static class HashNoise
{
    /// <summary>A number from 0 to 1.</summary>
    public static float ValueAt(int number, int seed = 0)
    {
        uint hash = (uint)number * 374761393 + (uint)seed * 668265263;
        hash = (hash ^ hash >> 13) * 1274126177;
        return ((hash ^ hash >> 16) & 0xFFFF) / 65535f;
    }
}
