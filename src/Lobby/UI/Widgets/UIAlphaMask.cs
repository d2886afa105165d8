namespace Fablemarch.Lobby;

/// <summary>
/// Shows only a rectangular part of a picture that is as large as the screen. The picture is a child of this object.
/// </summary>
public sealed class UIAlphaMask : Widget
{
    const float CANVAS_WIDTH = 1280; // Width of the whole picture, of which the mask shows a part.
    const float CANVAS_HEIGHT = 720; // Height of the whole picture.

    public Image? image { get; set; }

    /// <summary>
    /// Distance of the visible part from the left edge of the screen; <see cref="top"/> is its distance from the upper
    /// edge.
    /// </summary>
    public float left { get; set; }

    public float top { get; set; }

    public float rect_width { get; set; } = 100;

    public float rect_height { get; set; } = 100;

    protected override void OnCreate()
    {
        Rect.AnchorTo(Anchor.TopLeft, new(left, -top), new(rect_width, rect_height));
        Object.GetOrAdd<Mask>();
        if (image.OrNull() is { } picture)
            picture.Rect.AnchorTo(Anchor.TopLeft, new(-left, top), new(CANVAS_WIDTH, CANVAS_HEIGHT));
    }
}
