namespace Fablemarch.Game;

/// <summary>The packs that are open, as files that go before those that came with the game.</summary>
sealed class Packs : Component, IFiles
{
    volatile AssetBundle[] open = []; // The window reads pictures beside the game.

    public static Packs Of(Loop loop) => loop.Scenes.Kept.Get<Packs>() ?? throw new InvalidOperationException("This engine has no packs: start it with Boot.Start.");

    public void Add(AssetBundle pack)
    {
        open = [pack, .. open];
        Loop.Assets.Forget(pack.Names);
    }

    public void Remove(AssetBundle pack)
    {
        open = [.. open.Where(other => other != pack)];
        Loop.Assets.Forget(pack.Names);
        pack.Dispose();
    }

    public Stream? Open(string path)
    {
        foreach (IFiles pack in open)
            if (pack.Open(path) is { } stream) return stream;
        return null;
    }

    public IEnumerable<string> In(string folder) => open.SelectMany(pack => ((IFiles)pack).In(folder)).Distinct().Order(StringComparer.Ordinal);

    protected override void OnDestroy()
    {
        foreach (var pack in open) pack.Dispose();
    }
}
