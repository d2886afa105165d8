namespace Fablemarch.Engine;

/// <summary>
/// Texture with all effect sprites, computed when the game starts. The sprites have hard edges and a white centre, as
/// if drawn by hand.
/// </summary>
public static class EffectSpriteSheet
{
    const int CellSize = 128; // Width and height of each sprite in pixels.
    const int CellsPerRow = 4;
    const int SpriteCount = (int)EffectSprite.Full + 1;

    /// <summary>Width of the whole sheet in pixels.</summary>
    public const int Width = CellsPerRow * CellSize;

    /// <summary>Height of the whole sheet in pixels.</summary>
    public const int Height = (SpriteCount + CellsPerRow - 1) / CellsPerRow * CellSize;

    /// <summary>
    /// Computes the pixels as premultiplied RGBA: white, and a little darker at the edges of some sprites.
    /// </summary>
    public static byte[] Paint()
    {
        byte[] pixels = new byte[Width * Height * 4];
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
            {
                int place = y / CellSize * CellsPerRow + x / CellSize;
                if (place >= SpriteCount) continue;
                // From 0 to 1 within the sprite.
                float right = (x % CellSize + 0.5f) / CellSize, down = (y % CellSize + 0.5f) / CellSize;
                var (alpha, light) = EffectSpriteShapes.Draw((EffectSprite)place, new(right - 0.5f, 0.5f - down));
                int i = (y * Width + x) * 4;
                pixels[i] = pixels[i + 1] = pixels[i + 2] = (byte)(alpha * light * 255);
                pixels[i + 3] = (byte)(alpha * 255);
            }
        return pixels;
    }

    /// <summary>Texture coordinates of a sprite, from 0 to 1.</summary>
    internal static (float Left, float Top, float Right, float Bottom) PlaceOf(EffectSprite sprite)
    {
        // From far away, the neighbouring sprites would shine in.
        int edge = sprite == EffectSprite.Full ? CellSize / 2 - 1 : 1;
        float left = (int)sprite % CellsPerRow * CellSize, top = (int)sprite / CellsPerRow * CellSize;
        float right = left + CellSize, bottom = top + CellSize;
        return ((left + edge) / Width, (top + edge) / Height, (right - edge) / Width, (bottom - edge) / Height);
    }
}
