namespace Fablemarch.Desktop;

/// <summary>A part of the picture and where it lies on the overlay meanwhile, both in shares of the picture.</summary>
readonly record struct Patch(Box Home, Box Aside);
