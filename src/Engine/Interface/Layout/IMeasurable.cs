namespace Fablemarch.Engine;

/// <summary>Has a size of its own: texts, pictures and layouts.</summary>
interface IMeasurable
{
    /// <param name="width">The available width, for texts that wrap.</param>
    Vector2 Measure(float width);
}
