namespace Fablemarch.Engine;

/// <summary>
/// Cache of drawn letters on atlas pages of their own. When the pages are full, the cache is emptied and filled again.
/// </summary>
sealed class GlyphAtlas(PictureAtlas atlas)
{
    // Number of sheets for letters. When all of them are full, they are cleared and filled again.
    const int MaxSheets = 8;
    const int LetterGap = 1; // Pixels between two letters.

    /// <summary>Seconds without a new letter after which the second page is freed.</summary>
    const double UnusedSeconds = 60;

    readonly Dictionary<(FontFile Font, int Glyph, int Size, int Part), Glyph> known = new(2000);
    readonly List<(int Page, int Channel)> own = [];
    byte[] drawn = [], fattened = []; // Buffers for drawing a letter before it goes to a page.
    int current = -1, x, y, row;
    bool isNew;
    double newest; // Time of the last new letter.

    /// <summary>Number that grows when the cache is emptied. Texts drawn before that have to be drawn again.</summary>
    public int Epoch { get; private set; }

    /// <summary>Position of an opaque white pixel, which is used to draw areas of one colour.</summary>
    public (int Page, int Channel, Vector2 At) White
    {
        get
        {
            if (current < 0) Open();
            return (own[0].Page, own[0].Channel, new Vector2(2f / AtlasPage.PageSize));
        }
    }

    /// <summary>
    /// Call this before the screen is drawn anew. After a while without new letters the second page is given back, and
    /// the few letters that are still shown are drawn again.
    /// </summary>
    public void Begin(double now)
    {
        if (isNew) (isNew, newest) = (false, now);
        if (own.Count <= AtlasPage.Channels || now - newest < UnusedSeconds || !atlas.Close(own[^1].Page)) return;
        own.RemoveRange(AtlasPage.Channels, own.Count - AtlasPage.Channels);
        known.Clear();
        current = -1;
    }

    /// <summary>Returns the place of a drawn letter on its atlas page. Letters that are new are drawn.</summary>
    /// <param name="size">Size in pixels.</param>
    /// <param name="shift">Quarter of a pixel on which the pen stands, from 0 to 3.</param>
    /// <param name="rim">Pixels by which the letter is made thicker all round.</param>
    public Glyph Get(FontFile font, int glyph, float size, int shift, float rim)
    {
        var key = (font, glyph, (int)(size * 8), shift | (int)(rim * 4) << 2);
        if (known.TryGetValue(key, out var found)) return found;
        var (left, top, width, height) = font.Bounds(glyph, size, shift * 0.25f);
        if (width <= 0 || height <= 0) return known[key] = default;
        byte[] pixels = GetClearedPixels(ref drawn, width * height);
        font.Draw(glyph, size, shift * 0.25f, pixels, width, height);
        if (rim > 0) (pixels, left, top, width, height) = Fatten(pixels, left, top, width, height, rim);
        return known[key] = AddGlyph(pixels, width, height) with { X = left, Y = top };
    }

    static byte[] GetClearedPixels(ref byte[] pixels, int count)
    {
        const int MinBufferSize = 96 * 96; // Pixels of a large letter, so that the buffer seldom has to grow.
        if (pixels.Length < count) pixels = new byte[Math.Max(MinBufferSize, 2 * count)];
        Array.Clear(pixels, 0, count);
        return pixels;
    }

    Glyph AddGlyph(byte[] pixels, int width, int height)
    {
        isNew = true;
        if (current < 0) Open();
        if (x + width + LetterGap > AtlasPage.PageSize)
        {
            x = 0;
            y += row;
            row = 0;
        }
        if (y + height + LetterGap > AtlasPage.PageSize) Open();

        byte[] sheet = Touch(y, y + height);
        for (int line = 0; line < height; line++)
            pixels.AsSpan(line * width, width).CopyTo(sheet.AsSpan((y + line) * AtlasPage.PageSize + x));
        var glyph = new Glyph(own[current].Page, own[current].Channel, x, y, width, height, 0, 0);
        x += width + LetterGap;
        row = Math.Max(row, height + LetterGap);
        return glyph;
    }

    /// <summary>Begins the next page.</summary>
    void Open()
    {
        current++;
        if (current == MaxSheets)
        {
            known.Clear();
            Epoch++;
            current = 0;
        }
        if (current == own.Count)
        {
            int page = current % AtlasPage.Channels == 0 ? atlas.Add(letters: true) : own[^1].Page;
            atlas[page].Sheets!.Add(new byte[AtlasPage.PageSize * AtlasPage.PageSize]);
            own.Add((page, atlas[page].Sheets!.Count));
        }
        byte[] sheet = Touch(0, AtlasPage.PageSize);
        Array.Clear(sheet);
        for (int line = 0; line < 4; line++) sheet.AsSpan(line * AtlasPage.PageSize, 4).Fill(255);
        x = 4 + LetterGap;
        y = 0;
        row = 4 + LetterGap;
    }

    /// <summary>
    /// Returns the sheet to which letters are added now, and marks the given rows of its page as changed.
    /// </summary>
    byte[] Touch(int from, int to)
    {
        var (page, channel) = own[current];
        atlas[page].MarkChanged(from, to);
        return atlas[page].Sheets![channel - 1];
    }

    /// <summary>
    /// Draws a letter's outline: makes the letter thicker on all sides. Partly covered pixels count fully, so that thin
    /// lines get as dark an outline as thick ones.
    /// </summary>
    (byte[], int, int, int, int) Fatten(byte[] pixels, int left, int top, int width, int height, float rim)
    {
        int reach = (int)MathF.Ceiling(rim), wide = width + 2 * reach, high = height + 2 * reach;
        byte[] fat = GetClearedPixels(ref fattened, wide * high);
        for (int dy = -reach; dy <= reach; dy++)
            for (int dx = -reach; dx <= reach; dx++)
            {
                int rest = (int)((rim - MathF.Sqrt(dx * dx + dy * dy)) * 255);
                if (rest <= -255) continue;
                for (int line = 0; line < height; line++)
                {
                    var from = pixels.AsSpan(line * width, width);
                    var to = fat.AsSpan((line + reach + dy) * wide + reach + dx, width);
                    for (int i = 0; i < width; i++)
                    {
                        int cover = rest + from[i];
                        if (from[i] > 0 && cover > to[i]) to[i] = (byte)Math.Min(cover, 255);
                    }
                }
            }
        return (fat, left - reach, top - reach, wide, high);
    }
}
