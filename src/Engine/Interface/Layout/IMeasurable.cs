namespace Fablemarch.Engine;

/// <summary>Interface element with a natural size, such as a text, a picture or a layout.</summary>
interface IMeasurable
{
    /// <summary>Returns the natural size.</summary>
    /// <param name="width">The available width, for texts that wrap.</param>
    Vector2 Measure(float width);
}
