namespace Fablemarch.Desktop;

/// <summary>A part of the screen and its place on the overlay, both as shares of the screen.</summary>
readonly record struct Patch(Box Home, Box Aside);
