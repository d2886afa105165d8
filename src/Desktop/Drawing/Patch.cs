namespace Fablemarch.Desktop;

/// <summary>A part of the picture, in pixels from the lower left, and where it lies on a sheet meanwhile.</summary>
readonly record struct Patch(int Left, int Bottom, int Width, int Height, int X, int Y);
