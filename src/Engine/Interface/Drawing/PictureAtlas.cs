using System.Globalization;

namespace Fablemarch.Engine;

/// <summary>
/// All pages and what lies on them. A picture gets its spot when it is first shown: nobody pays for those that he never sees.
/// Once there are many pages, it may lose its spot to others while it is not shown.
/// </summary>
public sealed class PictureAtlas
{
    /// <summary>On so many pages a rich screen has room, with what was shown before it. Further on files make room for each other:
    /// they are read again while the screen before stays.</summary>
    const int Few = 4;

    /// <summary>Only on so many pages what a camera has drawn makes room too: one would see how it is drawn again.</summary>
    const int Enough = 6;

    /// <summary>Smaller ones save no room worth speaking of.</summary>
    const int MostHalved = 3;

    /// <summary>A picture that was off the screen for so many seconds may lose its spot.</summary>
    const double Absence = 10;

    /// <summary>A handful of faces, in pixels, keeps no whole page when nobody has seen them for so many seconds.</summary>
    const int Handful = AtlasPage.Side * AtlasPage.Side / 16, LongAbsence = 60;

    readonly List<AtlasPage> all = [];
    readonly List<AtlasAllocator?> room = []; // None on pages of letters.
    readonly List<(string? File, AtlasRegion Spot, int Halved, AtlasRegion? From)> placed = [];
    readonly List<AtlasRegion> outgrown = [];
    readonly List<StillPicture> stills = [];
    readonly Dictionary<string, Sprite> sprites = [];
    readonly HashSet<string> needed = [];
    double now, before, tidied; // When the screen was drawn last, the time before, and when pages were looked through.

    public int Count => all.Count;

    public AtlasPage this[int index] => all[index];

    /// <summary>The picture files that have come since the window last took them, in that order: it puts each on its spot,
    /// halved so often, or copies it from where it lay. Where a camera will draw, there is neither yet.</summary>
    public IReadOnlyList<(string? File, AtlasRegion Spot, int Halved, AtlasRegion? From)> Placed => placed;

    /// <summary>The window has begun to read them.</summary>
    public void Taken() => placed.Clear();

    /// <summary>How many still pictures somebody waits for.</summary>
    public int Undrawn { get; internal set; }

    /// <summary>The names of all pictures that were read.</summary>
    public IEnumerable<string> Names => sprites.Keys;

    /// <summary>Told of each backdrop's file when somebody first asks for it: it will soon be shown, so a window may begin to read it.</summary>
    public Action<string>? Needed { get; set; }

    public Sprite? Find(string name)
    {
        if (!sprites.TryGetValue(name, out var sprite)) return null;
        if (Needed != null && sprite.NativeTexture is LargePicture { File: var file } && needed.Add(file)) Needed(file);
        return sprite;
    }

    /// <summary>
    /// Reads a list of pictures, one a line: name, width, height, the slice borders left, top, right, bottom and, if it is
    /// not 2, its pixels a unit. Each is the file NAME.png in the folder.
    /// </summary>
    public void Read(string lines, string folder)
    {
        foreach (string line in lines.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries))
        {
            if (line[0] == '#') continue;
            string[] parts = line.Split(' ', StringSplitOptions.RemoveEmptyEntries);
            if (parts.Length < 7) throw new FormatException($"{folder}: '{line}' should be a name and six numbers");
            float Number(int at) => float.Parse(parts[at], CultureInfo.InvariantCulture);
            Add(parts[0], (int)Number(1), (int)Number(2), $"{folder}/{parts[0]}.png", new(Number(3), Number(4), Number(5), Number(6)),
                parts.Length > 7 ? Number(7) : 2);
        }
    }

    /// <summary>Puts a file that no list names in the place of another picture, to be stretched as that was, or adds a new one.</summary>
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

    /// <summary>One that is the same as before keeps its spot.</summary>
    void Add(string name, int width, int height, string file, Vector4 slice, float density)
    {
        if (sprites.TryGetValue(name, out var known)
            && (known.Width, known.Height, known.File, known.Slice, known.Density) == (width, height, file, slice, density))
            return;
        Remove(name);
        sprites[name] = new Sprite(name, width, height)
        {
            Slice = slice, Density = density, File = file, NativeTexture = Fits(width, height) ? null : new LargePicture(file)
        };
    }

    /// <summary>Room for a picture that a camera will draw once.</summary>
    /// <param name="density">Its pixels for each unit of the interface.</param>
    public StillPicture NewStill(int width, int height, float density = 2)
    {
        if (!Fits(width, height)) throw new ArgumentException($"A still picture has room for {AtlasPage.Side - 2 * AtlasRegion.Edge} pixels each way: take a LivePicture.");
        return new StillPicture(new Sprite("still", width, height) { Density = density }, this);
    }

    /// <summary>The screen is drawn anew, with all that is on it.</summary>
    internal void Begin(double time)
    {
        (before, now) = (now, time);
        foreach (var region in outgrown) Free(region);
        outgrown.Clear();
        if (now - tidied > Absence) Tidy();
    }

    /// <summary>Where a picture lies. PERF: it is held only as large as it was ever shown, on most screens a quarter of its pixels.</summary>
    /// <param name="halved">How often it may be halved for the size that it is shown at.</param>
    internal AtlasRegion SpotOf(Sprite sprite, int halved = 0)
    {
        sprite.Shown = now;
        halved = sprite.File == null ? 0 : Math.Min(halved, MostHalved);
        if (sprite.Region is { } known)
        {
            if (sprite.Halved <= halved) return known;
            outgrown.Add(known); // This screen may show it there as well.
        }
        var region = Take(AtlasRegion.For(sprite.Width, halved), AtlasRegion.For(sprite.Height, halved));
        (sprite.Region, sprite.Halved) = (region, halved);
        placed.Add((sprite.File, region, halved, null));
        if (sprite.Still is not { } still) return region;
        stills.Add(still);
        still.Miss();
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

    /// <summary>Lets go of a page that is no longer needed; only the last can go.</summary>
    internal bool Close(int page)
    {
        if (page != all.Count - 1 || all.Count <= Few) return false;
        all.RemoveAt(page);
        room.RemoveAt(page);
        return true;
    }

    static bool Fits(int width, int height) => AtlasRegion.For(Math.Max(width, height)) <= AtlasPage.Side;

    AtlasRegion Take(int width, int height)
    {
        var spot = Room(width, height);
        if (spot == null && all.Count >= Few && LetFilesGo(Absence)) spot = Room(width, height);
        while (spot == null && all.Count >= Enough && Oldest(width * height / 8) is { } still)
        {
            still.Leave();
            spot = Room(width, height);
        }
        return spot ?? RoomOn(Add(letters: false), width, height)!.Value;
    }

    AtlasRegion? Room(int width, int height) => Room(width, height, all.Count);

    AtlasRegion? Room(int width, int height, int pages)
    {
        for (int page = 0; page < pages; page++)
            if (RoomOn(page, width, height) is { } region) return region;
        return null;
    }

    AtlasRegion? RoomOn(int page, int width, int height) =>
        room[page]?.Take(width / AtlasRegion.Grid, height / AtlasRegion.Grid) is var (x, y)
        ? new(page, x * AtlasRegion.Grid, y * AtlasRegion.Grid, width, height) : null;

    void Free(in AtlasRegion region) =>
        room[region.Page]!.Free(region.X / AtlasRegion.Grid, region.Y / AtlasRegion.Grid, region.Width / AtlasRegion.Grid, region.Height / AtlasRegion.Grid);

    /// <param name="absence">Of those that nobody has seen for so many seconds.</param>
    bool LetFilesGo(double absence)
    {
        bool any = false;
        foreach (var sprite in sprites.Values)
        {
            if (sprite.Region == null || !IsForgotten(sprite, absence)) continue;
            Free(sprite);
            any = true;
        }
        return any;
    }

    /// <summary>What a camera has drawn, and nobody has seen for the longest time.</summary>
    /// <param name="least">Smaller ones would hardly make room, in pixels: no crowd of faces goes for one large picture.</param>
    StillPicture? Oldest(int least)
    {
        StillPicture? oldest = null;
        foreach (var still in stills)
            if (still.Drawn && IsForgotten(still.Sprite) && still.Sprite.Region is { } region && region.Width * region.Height >= least
                && !(oldest?.Sprite.Shown <= still.Sprite.Shown))
                oldest = still;
        return oldest;
    }

    /// <summary>Pages that were needed for a moment go again.</summary>
    void Tidy()
    {
        tidied = now;
        for (int last = all.Count - 1; last >= Few && IsLeft(last); last--)
        {
            for (int i = stills.Count - 1; i >= 0; i--)
                if (stills[i].Sprite.Region?.Page == last) stills[i].Leave();
            foreach (var sprite in sprites.Values)
                if (sprite.Region?.Page == last) sprite.Region = null;
            Close(last);
        }
        if (all.Count > Few) CloseUp(all.Count - 1);
    }

    /// <summary>Moves what lies on the last page to where files have gone on the others. It goes itself the next time: until then
    /// the screen may still show it.</summary>
    void CloseUp(int last)
    {
        if (room[last] == null) return;
        LetFilesGo(LongAbsence);
        Sprite[] left = [.. sprites.Values.Concat(stills.Select(still => still.Sprite)).Where(sprite => sprite.Region?.Page == last)
            .OrderByDescending(sprite => sprite.Region!.Value.Height)];
        var found = new List<AtlasRegion>();
        foreach (var sprite in left)
        {
            var region = sprite.Region!.Value;
            if (Room(region.Width, region.Height, last) is not { } to) break;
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

    /// <summary>Whether nobody has seen for a while what lies there, and it is no more than a few faces and files.</summary>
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
            if (sprite.Region?.Page == page && !IsForgotten(sprite)) return false;
        return true;
    }

    bool IsForgotten(Sprite sprite, double absence = Absence) => sprite.Shown < before && now - sprite.Shown > absence;
}
