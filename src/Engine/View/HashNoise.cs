namespace Fablemarch.Engine;

/// <summary>
/// Hash functions that return random-looking numbers, always the same for the same input. They are used for things that
/// must look the same in every frame and at every start.
/// </summary>
public static class HashNoise
{
    /// <summary>Returns the hash of a number and a seed as a value from 0 to 1.</summary>
    public static float ValueAt(int number, int seed = 0)
    {
        uint hash = (uint)number * 374761393 + (uint)seed * 668265263;
        hash = (hash ^ hash >> 13) * 1274126177;
        return ((hash ^ hash >> 16) & 0xFFFF) / 65535f;
    }
}
