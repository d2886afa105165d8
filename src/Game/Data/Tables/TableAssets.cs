namespace Fablemarch.Game;

/// <summary>
/// Registers the files of all tables as loadable assets, as in <c>Resources.Load&lt;string&gt;("unit")</c>.
/// </summary>
public static class TableAssets
{
    public static void RegisterLoader(Assets assets) =>
        assets.RegisterLoader(name => assets.Text($"tables/{name}.csv") ?? assets.Text($"tables/{name}.json"));
}
