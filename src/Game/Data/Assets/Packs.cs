namespace Fablemarch.Game;

/// <summary>
/// All complete content packs, as a file source whose files replace those shipped with the game. The packs are open
/// from the start of the game.
/// </summary>
public sealed class Packs : Component, IFiles
{
    readonly HashSet<string> pictures = [];
    readonly HashSet<(string Name, UInt128 Hash)> givenUp = [];
    volatile AssetBundle[] open = []; // The window's thread reads pictures while the game reads other files.
    Dictionary<string, AssetBundle> byName = [];

    public static Packs Of(Loop loop) =>
        loop.Scenes.Persistent.Get<Packs>()
        ?? throw new InvalidOperationException("This engine has no packs: start it with Boot.Start.");

    /// <summary>Source of the files shipped with the game.</summary>
    public IFiles? Own { get; set; }

    /// <summary>Whether at least one pack is open.</summary>
    public bool AreOpen => open.Length > 0;

    /// <summary>
    /// Opens all packs in the device's pack folder. If two packs contain the same file, the pack with the
    /// alphabetically later name wins.
    /// </summary>
    public void OpenAll()
    {
        Close();
        if (PackFolder.AreRejected) return;
        foreach (string name in PackFolder.Names)
        {
            if (PackFolder.Open(name) is { } pack) byName.Add(name, pack);
            else
                Loop.Log.Warn(
                    $"The pack {name} is damaged: what came with the game takes its place until it is fetched again.");
        }
        open = [.. byName.Values.Reverse()];
        try
        {
            Renew();
        }
        catch (Exception fault) when (AreOpen)
        {
            Reject(fault.Message);
        }
    }

    /// <summary>Closes all packs because the game can't work with them, and ignores them until they change.</summary>
    public void Reject(string why)
    {
        Loop.Log.Warn($"The game goes on without its packs: {why}");
        PackFolder.MarkRefused();
        Close();
    }

    public void Close()
    {
        var closed = open;
        (open, byName) = ([], []);
        foreach (var pack in closed) pack.Dispose();
        if (closed.Length > 0) Renew();
    }

    /// <summary>Registers the colours and pictures of the shipped content and the packs with the interface.</summary>
    public void ListLook()
    {
        ReadColours();
        ListPictures();
    }

    /// <summary>
    /// Reads the colour definitions of the shipped content, then those of each pack. A pack can add or change single
    /// colours.
    /// </summary>
    void ReadColours()
    {
        foreach (var files in open.Reverse<IFiles>().Prepend(Own))
        {
            if (files?.Open("colours.txt") is not { } stream) continue;
            using var lines = new StreamReader(stream);
            Interface.Get(Loop).Palette.Read(lines.ReadToEnd());
        }
    }

    void ListPictures()
    {
        const string Folder = "pictures/", List = Folder + "pictures.txt";
        var atlas = Interface.Get(Loop).PictureAtlas;
        foreach (string name in pictures) atlas.Remove(name);
        pictures.Clear();
        atlas.Read(Loop.Assets.Text(List) ?? throw new FileNotFoundException($"There is no {List}."), "pictures");
        foreach (var pack in open.Reverse())
            foreach (var (path, width, height) in pack.PicturesIn(Folder))
            {
                string name = path[Folder.Length..path.LastIndexOf('.')];
                atlas.Put(name, width, height, path);
                pictures.Add(name);
            }
    }

    /// <summary>
    /// Notes that a pack can't be downloaded or opened. Until the program ends, the game doesn't ask for it again.
    /// </summary>
    public void GiveUp(string name, UInt128 hash) => givenUp.Add((name, hash));

    public bool IsGivenUp(string name, UInt128 hash) => givenUp.Contains((name, hash));

    public AssetBundle? Find(string name) => byName.GetValueOrDefault(name);

    public Stream? Open(string path)
    {
        foreach (IFiles pack in open)
            if (pack.Open(path) is { } stream) return stream;
        return null;
    }

    public IEnumerable<string> In(string folder) =>
        open.SelectMany(pack => ((IFiles)pack).In(folder)).Distinct().Order(StringComparer.Ordinal);

    protected override void OnDestroy()
    {
        foreach (var pack in open) pack.Dispose();
    }

    /// <summary>
    /// Clears the cache of loaded assets, because the opened or closed packs may contain other versions of them.
    /// </summary>
    void Renew()
    {
        Loop.Assets.Forget();
        if (Loop.Scenes.Persistent.Get<Interface>() != null) ListLook();
    }
}
