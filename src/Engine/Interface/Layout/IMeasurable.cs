namespace Fablemarch.Engine;

/// <summary>What has a size of its own: texts, pictures and layouts.</summary>
interface IMeasurable
{
    /// <param name="width">The width it has, for texts that wrap.</param>
    Vector2 Measure(float width);
}
