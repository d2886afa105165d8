namespace Fablemarch.Engine;

/// <summary>
/// Property of an object that a <see cref="Tween"/> animates. <see cref="Scale"/> is the scale in both directions,
/// <see cref="Width"/> only the horizontal one.
/// </summary>
public enum TweenProperty { X, Y, Scale, Width, Turn, Alpha, Amount }
