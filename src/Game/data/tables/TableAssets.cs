namespace Fablemarch.Game;

/// <summary>Makes the files of the tables assets like any other: <c>Resources.Load&lt;string&gt;("unit")</c>.</summary>
public static class TableAssets
{
    public static void Teach(Assets assets) => assets.RegisterLoader(name => assets.Text($"tables/{name}.csv") ?? assets.Text($"tables/{name}.json"));
}
