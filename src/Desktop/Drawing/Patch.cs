namespace Fablemarch.Desktop;

/// <summary>
/// An area of the screen (Home) and the area of the overlay to which it is drawn (Aside), both as shares from 0 to 1.
/// </summary>
readonly record struct Patch(Box Home, Box Aside);
