namespace Fablemarch.Engine;

/// <summary>Chance without dice: the same number always gets the same share. For what must look alike at every start and every frame.</summary>
public static class HashNoise
{
    /// <summary>From 0 to 1.</summary>
    public static float ValueAt(int number, int seed = 0)
    {
        uint hash = (uint)number * 374761393 + (uint)seed * 668265263;
        hash = (hash ^ hash >> 13) * 1274126177;
        return ((hash ^ hash >> 16) & 0xFFFF) / 65535f;
    }
}
