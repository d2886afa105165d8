namespace Fablemarch.Engine;

/// <summary>All stamps on one sheet, worked out when the game starts. Hard edges with a white heart: drawn, not photographed.</summary>
public static class EffectSpriteSheet
{
    const int Cell = 128, Across = 4, Count = (int)EffectSprite.Full + 1;

    public const int Width = Across * Cell, Height = (Count + Across - 1) / Across * Cell;

    /// <summary>Premultiplied RGBA: white, with a little of the ink at the edges of puffs and pages.</summary>
    public static byte[] Paint()
    {
        byte[] pixels = new byte[Width * Height * 4];
        for (int y = 0; y < Height; y++)
            for (int x = 0; x < Width; x++)
            {
                int place = y / Cell * Across + x / Cell;
                if (place >= Count) continue;
                var (alpha, light) = EffectSpriteShapes.Draw((EffectSprite)place, new((x % Cell + 0.5f) / Cell - 0.5f, 0.5f - (y % Cell + 0.5f) / Cell));
                int i = (y * Width + x) * 4;
                pixels[i] = pixels[i + 1] = pixels[i + 2] = (byte)(alpha * light * 255);
                pixels[i + 3] = (byte)(alpha * 255);
            }
        return pixels;
    }

    /// <summary>Where one lies, in shares of the sheet.</summary>
    internal static (float Left, float Top, float Right, float Bottom) PlaceOf(EffectSprite sprite)
    {
        int edge = sprite == EffectSprite.Full ? Cell / 2 - 1 : 1; // From afar, what lies beside it shines in.
        float left = (int)sprite % Across * Cell, top = (int)sprite / Across * Cell;
        return ((left + edge) / Width, (top + edge) / Height, (left + Cell - edge) / Width, (top + Cell - edge) / Height);
    }
}
