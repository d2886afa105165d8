/*
 * Names nine places in a rectangle and turns each into shares of its width and height, by which
 * layouts split the space left free.
 */
namespace Fablemarch.Engine;

public enum Anchor { Center, Left, Right, Top, Bottom, TopLeft, TopRight, BottomLeft, BottomRight }

public static class AnchorExtensions
{
    /// <summary>Position of the anchor as shares from 0 to 1, from the lower left.</summary>
    public static Vector2 ToFraction(this Anchor anchor)
    {
        // Top, Bottom and Center name no side, so they get the middle: Top becomes (0.5, 1).
        float across = anchor switch
        {
            Anchor.Left or Anchor.TopLeft or Anchor.BottomLeft => 0,
            Anchor.Right or Anchor.TopRight or Anchor.BottomRight => 1,
            _ => 0.5f,
        };
        float up = anchor switch
        {
            Anchor.Bottom or Anchor.BottomLeft or Anchor.BottomRight => 0,
            Anchor.Top or Anchor.TopLeft or Anchor.TopRight => 1,
            _ => 0.5f,
        };
        return new(across, up);
    }
}
