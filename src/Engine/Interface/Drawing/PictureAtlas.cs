using System.Globalization;

namespace Fablemarch.Engine;

/// <summary>
/// Atlas of the interface's pictures. A picture is loaded onto a page when it is first shown. When there are many
/// pages, pictures that are no longer visible can be replaced by others.
/// </summary>
public sealed class PictureAtlas
{
    /// <summary>
    /// From this number of pages on, pictures from files that aren't visible are replaced by new ones. So many pages
    /// hold the current screen and the previous one.
    /// </summary>
    const int PagesForFilePictures = 4;

    /// <summary>
    /// From this number of pages on, pictures drawn by cameras are replaced, too. The limit is higher, because the
    /// player sees how such a picture is drawn again.
    /// </summary>
    const int PagesForCameraPictures = 6;

    /// <summary>
    /// Maximum number of times by which a picture is halved. Smaller copies would hardly save memory.
    /// </summary>
    const int MostHalved = 3;

    /// <summary>Seconds after which a picture that isn't visible may be replaced.</summary>
    const double UnusedSeconds = 10;

    /// <summary>
    /// When the page with the highest index contains no more than Handful pixels of pictures from cameras, and they
    /// haven't been visible for LongAbsence seconds, the page is removed.
    /// </summary>
    const int Handful = AtlasPage.PageSize * AtlasPage.PageSize / 16, LongAbsence = 60;

    readonly List<AtlasPage> all = [];
    readonly List<AtlasAllocator?> room = []; // Null for pages of letters.
    readonly List<(string? File, AtlasRegion Spot, int Halved, AtlasRegion? From)> placed = [];
    readonly List<AtlasRegion> outgrown = [];
    readonly List<StillPicture> stills = [];
    readonly Dictionary<string, Sprite> sprites = [];
    readonly HashSet<string> needed = [];
    // Times of the last drawing of the screen, of the one before, and of the last <see cref="Tidy"/>.
    double now, before, tidied;

    public int Count => all.Count;

    public AtlasPage this[int index] => all[index];

    /// <summary>
    /// Pictures that were given an area since the window last called <see cref="Taken"/>, in that order. The window
    /// fills the area from File, halved as often as Halved says, or copies it from the region From. Both are null if a
    /// camera will draw the picture.
    /// </summary>
    public IReadOnlyList<(string? File, AtlasRegion Spot, int Halved, AtlasRegion? From)> Placed => placed;

    /// <summary>Clears <see cref="Placed"/>. The window calls this when it has taken over the list.</summary>
    public void Taken() => placed.Clear();

    /// <summary>Number of pictures that are shown and that their cameras haven't drawn yet.</summary>
    public int Undrawn { get; internal set; }

    /// <summary>Names of all known pictures.</summary>
    public IEnumerable<string> Names => sprites.Keys;

    /// <summary>
    /// Called with the file name of a large picture when the picture is first used, so that a window can start to load
    /// it.
    /// </summary>
    public Action<string>? Needed { get; set; }

    public Sprite? Find(string name)
    {
        if (!sprites.TryGetValue(name, out var sprite)) return null;
        if (Needed != null && sprite.NativeTexture is LargePicture { File: var file } && needed.Add(file)) Needed(file);
        return sprite;
    }

    /// <summary>
    /// Reads a list of pictures, one a line: name, width, height, slice borders (left, top, right, bottom) and, if it
    /// is not 2, the number of pixels per unit. Each picture is the file NAME.png in the folder.
    /// </summary>
    public void Read(string lines, string folder)
    {
        foreach (string line in lines.Split('\n',
            StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            if (line[0] == '#') continue;
            string[] parts = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (parts.Length < 7) throw new FormatException($"{folder}: '{line}' should be a name and six numbers");
            float Number(int at) => float.Parse(parts[at], CultureInfo.InvariantCulture);
            var slice = new Vector4(Number(3), Number(4), Number(5), Number(6));
            float density = parts.Length > 7 ? Number(7) : 2;
            Add(parts[0], (int)Number(1), (int)Number(2), $"{folder}/{parts[0]}.png", slice, density);
        }
    }

    /// <summary>
    /// Replaces a picture by another file, which is stretched as the old one was, or adds a new picture.
    /// </summary>
    public void Put(string name, int width, int height, string file)
    {
        var before = Remove(name);
        Add(name, width, height, file, before?.Slice ?? default, before?.Density ?? 2);
    }

    public Sprite? Remove(string name)
    {
        if (!sprites.Remove(name, out var gone) || gone.Region is not { } region) return gone;
        outgrown.Add(region); // The screen may still show it there.
        gone.Region = null;
        return gone;
    }

    /// <summary>Adds a picture to the list. If it was there and hasn't changed, its atlas region stays valid.</summary>
    void Add(string name, int width, int height, string file, Vector4 slice, float density)
    {
        if (sprites.TryGetValue(name, out var known)
            && (known.Width, known.Height, known.File, known.Slice, known.Density) == (width, height, file, slice,
                density))
        {
            return;
        }
        Remove(name);
        sprites[name] = new Sprite(name, width, height)
        {
            Slice = slice, Density = density, File = file,
            NativeTexture = Fits(width, height) ? null : new LargePicture(file)
        };
    }

    /// <summary>Creates a picture that a camera will draw once. Throws if it is larger than a page.</summary>
    /// <param name="density">Pixels for each unit of the interface.</param>
    /// <param name="name">Name of the sprite: what it shows.</param>
    public StillPicture NewStill(int width, int height, float density = 2, string name = "still")
    {
        if (!Fits(width, height))
            throw new ArgumentException(
                $"A still picture has room for {AtlasPage.PageSize - 2 * AtlasRegion.BorderWidth} pixels each way: take a LivePicture.");
        return new StillPicture(new Sprite(name, width, height) { Density = density }, this);
    }

    /// <summary>
    /// Prepares for a new draw list. All pictures that are drawn from now on store <paramref name="time"/>, in seconds,
    /// as the time at which they were visible.
    /// </summary>
    internal void Begin(double time)
    {
        (before, now) = (now, time);
        foreach (var region in outgrown) Free(region);
        outgrown.Clear();
        if (now - tidied > UnusedSeconds) Tidy();
    }

    /// <summary>
    /// Atlas region of a picture. Allocates one if the picture has none. PERF: a picture is stored only at the largest
    /// resolution at which it was shown: on most screens a quarter of its pixels.
    /// </summary>
    /// <param name="halved">How often it may be halved for the size at which it is shown.</param>
    internal AtlasRegion SpotOf(Sprite sprite, int halved = 0)
    {
        sprite.Shown = now;
        halved = sprite.File == null ? 0 : Math.Min(halved, MostHalved);
        if (sprite.Region is { } known)
        {
            if (sprite.Halved <= halved) return known;
            outgrown.Add(known); // The current draw list may already use the old region.
        }
        var region = ReserveRegion(AtlasRegion.For(sprite.Width, halved), AtlasRegion.For(sprite.Height, halved));
        (sprite.Region, sprite.Halved) = (region, halved);
        placed.Add((sprite.File, region, halved, null));
        if (sprite.Still is not { } still) return region;
        stills.Add(still);
        still.RequestPicture();
        return region;
    }

    internal void Free(Sprite sprite)
    {
        if (sprite.Region is { } region) Free(region);
        sprite.Region = null;
        if (sprite.Still is { } still) stills.Remove(still);
    }

    internal int Add(bool letters)
    {
        all.Add(new AtlasPage(letters));
        room.Add(letters ? null : new());
        return all.Count - 1;
    }

    /// <summary>
    /// Removes an empty page. Only the page with the highest index can be removed; returns false for any other.
    /// </summary>
    internal bool Close(int page)
    {
        if (page != all.Count - 1 || all.Count <= PagesForFilePictures) return false;
        all.RemoveAt(page);
        room.RemoveAt(page);
        return true;
    }

    /// <summary>Whether a picture is small enough for an atlas page.</summary>
    static bool Fits(int width, int height) => AtlasRegion.For(Math.Max(width, height)) <= AtlasPage.PageSize;

    /// <summary>Finds room for a picture, and frees or creates a page if necessary.</summary>
    AtlasRegion ReserveRegion(int width, int height)
    {
        var spot = FindRegion(width, height);
        if (spot == null && all.Count >= PagesForFilePictures && FreeUnseenFiles(UnusedSeconds))
            spot = FindRegion(width, height);
        while (spot == null && all.Count >= PagesForCameraPictures && Oldest(width * height / 8) is { } still)
        {
            still.Leave();
            spot = FindRegion(width, height);
        }
        return spot ?? FindRegionOn(Add(letters: false), width, height)!.Value;
    }

    AtlasRegion? FindRegion(int width, int height) => FindRegion(width, height, all.Count);

    AtlasRegion? FindRegion(int width, int height, int pages)
    {
        for (int page = 0; page < pages; page++)
            if (FindRegionOn(page, width, height) is { } region) return region;
        return null;
    }

    AtlasRegion? FindRegionOn(int page, int width, int height) =>
        room[page]?.Take(width / AtlasRegion.Grid, height / AtlasRegion.Grid) is var (x, y)
        ? new(page, x * AtlasRegion.Grid, y * AtlasRegion.Grid, width, height) : null;

    void Free(in AtlasRegion region) =>
        room[region.Page]!.Free(region.X / AtlasRegion.Grid, region.Y / AtlasRegion.Grid,
            region.Width / AtlasRegion.Grid, region.Height / AtlasRegion.Grid);

    /// <summary>
    /// Removes pictures from the atlas that haven't been shown for a while. Returns whether there were any.
    /// </summary>
    /// <param name="absence">Seconds for which a file must have been out of sight.</param>
    bool FreeUnseenFiles(double absence)
    {
        bool any = false;
        foreach (var sprite in sprites.Values)
        {
            if (sprite.Region == null || !IsUnseen(sprite, absence)) continue;
            Free(sprite);
            any = true;
        }
        return any;
    }

    /// <summary>The picture drawn by a camera that hasn't been visible for the longest time.</summary>
    /// <param name="least">Least size in pixels, so that no crowd of small faces goes for one large picture.</param>
    StillPicture? Oldest(int least)
    {
        StillPicture? oldest = null;
        foreach (var still in stills)
        {
            if (!still.Drawn || !IsUnseen(still.Sprite) || still.Sprite.Region is not { } region) continue;
            if (region.Width * region.Height < least || oldest?.Sprite.Shown <= still.Sprite.Shown) continue;
            oldest = still;
        }
        return oldest;
    }

    /// <summary>Removes pages that were needed only for a short time.</summary>
    void Tidy()
    {
        tidied = now;
        for (int last = all.Count - 1; last >= PagesForFilePictures && IsLeft(last); last--)
        {
            for (int i = stills.Count - 1; i >= 0; i--)
                if (stills[i].Sprite.Region?.Page == last) stills[i].Leave();
            foreach (var sprite in sprites.Values)
                if (sprite.Region?.Page == last) sprite.Region = null;
            Close(last);
        }
        if (all.Count > PagesForFilePictures) CloseUp(all.Count - 1);
    }

    /// <summary>
    /// Moves the pictures of the page with the highest index to free areas on other pages. The page itself is removed
    /// later, because the current screen may still use it.
    /// </summary>
    void CloseUp(int last)
    {
        if (room[last] == null) return;
        FreeUnseenFiles(LongAbsence);
        Sprite[] left = [.. sprites.Values.Concat(stills.Select(still => still.Sprite))
            .Where(sprite => sprite.Region?.Page == last)
            .OrderByDescending(sprite => sprite.Region!.Value.Height)];
        var found = new List<AtlasRegion>();
        foreach (var sprite in left)
        {
            var region = sprite.Region!.Value;
            if (FindRegion(region.Width, region.Height, last) is not { } to) break;
            found.Add(to);
        }
        if (found.Count < left.Length)
        {
            foreach (var region in found) Free(region);
            return;
        }
        foreach (var (sprite, to) in left.Zip(found))
        {
            placed.Add((null, to, 0, sprite.Region));
            outgrown.Add(sprite.Region!.Value);
            sprite.Region = to;
        }
    }

    /// <summary>
    /// Whether a page contains only pictures that haven't been visible for a while, and few that cameras have drawn.
    /// </summary>
    bool IsLeft(int page)
    {
        if (room[page] == null) return false;
        int held = 0;
        foreach (var still in stills)
        {
            if (still.Sprite.Region is not { } region || region.Page != page) continue;
            held += region.Width * region.Height;
            if (held > Handful || !still.Drawn || now - still.Sprite.Shown < LongAbsence) return false;
        }
        foreach (var sprite in sprites.Values)
            if (sprite.Region?.Page == page && !IsUnseen(sprite)) return false;
        return true;
    }

    bool IsUnseen(Sprite sprite, double absence = UnusedSeconds) =>
        sprite.Shown < before && now - sprite.Shown > absence;
}
