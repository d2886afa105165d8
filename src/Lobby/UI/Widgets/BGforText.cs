/*
 * Fits its rectangle to a label only when SetText runs, so changed properties wait for the next
 * call.
 */
namespace Fablemarch.Lobby;

/// <summary>Background that is as large as its text, with padding on one side.</summary>
public sealed class BGforText : Widget
{
    public enum Direction { up, down, right, left }

    public Label? _text { get; set; }

    public float _padding { get; set; }

    public Direction _direction { get; set; }

    /// <summary>Width of the text.</summary>
    public float _width { get; set; } = 200;

    public void SetText(string text)
    {
        if (_text.OrNull() is not { } label) return;
        var padding = _padding * _direction switch
        {
            Direction.up => Vector2.UnitY,
            Direction.down => -Vector2.UnitY,
            Direction.right => Vector2.UnitX,
            Direction.left => -Vector2.UnitX,
            _ => Vector2.Zero,
        };
        label.Text = text;
        // Measured after the text is set, so the height is the new text's.
        var size = new Vector2(_width, label.Measure(_width).Y);
        // Abs makes left and down enlarge too: padding 10 leftwards around 200 by 30 gives 210 by
        // 30.
        Rect.Size = Vector2.Abs(padding) + size;
        label.Rect.AnchorTo(Anchor.Center, padding, size);
    }
}
