namespace Fablemarch.Engine;

/// <summary>
/// What a <see cref="Tween"/> changes. Width is the horizontal scale alone, as of a page that turns around its pivot.
/// </summary>
public enum TweenProperty { X, Y, Scale, Width, Turn, Alpha, Amount }
