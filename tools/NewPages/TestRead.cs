using System.Text.Json;

namespace Fablemarch.NewPages;

/// <summary>Reads content before it is packed, as a player's game will: on top of the content that came with the game.</summary>
static class TestRead
{
    public static IReadOnlyList<string> Faults(string source)
    {
        var faults = new List<string>();
        // Of two packs with the same file, the one with the later name wins.
        string[] packs = [.. Directory.GetDirectories(source).OrderDescending(StringComparer.Ordinal)];
        string own = Path.Combine(Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():N}");
        Loop? loop = null;
        Try("the start", () => loop = Boot.Start(new Settings(), new LayeredFiles([.. packs.Select(pack => new FolderFiles(pack)), Boot.Content()]), own));
        if (loop == null) return faults;

        loop.Log.Written += line => { if (line.Kind >= LogKind.Error) faults.Add(line.Text); };
        Try("fonts", () => Typeface.LoadAll(loop));
        Try("tables", () => ScriptManager.LoadAllScripts(true));
        foreach (string language in Texts.Languages) Try($"texts in {language}", () => InterfaceLanguage.Get(loop).SetLanguage(language));
        foreach (string pack in packs)
            foreach (string file in Directory.GetFiles(pack, "*", SearchOption.AllDirectories).Order(StringComparer.Ordinal))
                Try(Path.GetRelativePath(source, file), () => Read(loop, Path.GetRelativePath(pack, file).Replace('\\', '/')));
        return faults;

        void Try(string what, Action read)
        {
            try
            {
                read();
            }
            catch (Exception fault)
            {
                faults.Add($"{what}: {fault.Message}");
            }
        }
    }

    static void Read(Loop loop, string path)
    {
        string name = path.Contains('.') ? path[..path.LastIndexOf('.')] : path;
        if (path.EndsWith(".xml", StringComparison.Ordinal)) loop.Assets.Load<SceneObject>(name);
        else if (path.StartsWith("figures/", StringComparison.Ordinal) && path.Count(sign => sign == '/') == 1)
            loop.Assets.Load<Model>(name["figures/".Length..]);
        else if (path.EndsWith(".json", StringComparison.Ordinal)) JsonDocument.Parse(loop.Assets.Text(path)!).Dispose();
    }
}
