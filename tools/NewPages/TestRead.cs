using System.Diagnostics;
using System.Text.Json;
using Fablemarch.Game.Kesto;
using Fablemarch.Server;

namespace Fablemarch.NewPages;

/// <summary>
/// Reads content before it is packed, and opens the lobby with it, as a player's game will: on top of the content that
/// came with the game.
/// </summary>
static class TestRead
{
    /// <summary>Longest time for opening the lobby.</summary>
    static readonly TimeSpan LobbyTimeout = TimeSpan.FromSeconds(60);

    public static IReadOnlyList<string> Faults(string source)
    {
        var faults = new List<string>();
        // Of two packs with the same file, the one with the later name wins.
        string[] packs = [.. Directory.GetDirectories(source).OrderDescending(StringComparer.Ordinal)];
        string own = Path.Combine(Path.GetTempPath(), $"fablemarch-{Guid.NewGuid():N}");
        Loop? loop = null;
        Try("the start",
            () =>
                loop = Boot.Start(new Settings(),
                    new LayeredFiles([.. packs.Select(pack => new PackedFiles(pack)), Boot.Content()]), own));
        if (loop == null) return faults;

        loop.Log.Written += line => { if (line.Kind >= LogKind.Error) faults.Add(line.Text); };
        Try("fonts", () => Typeface.LoadAll(loop));
        Try("tables", () => ScriptManager.LoadAllScripts(true));
        foreach (string language in Texts.Languages)
            Try($"texts in {language}", () => InterfaceLanguage.Get(loop).SetLanguage(language));
        foreach (string pack in packs)
            foreach (string file in Directory.GetFiles(pack, "*", SearchOption.AllDirectories)
                .Order(StringComparer.Ordinal))
                Try(Path.GetRelativePath(source, file),
                    () => Read(loop, Path.GetRelativePath(pack, file).Replace('\\', '/')));
        if (faults.Count == 0) Try("the lobby", () => OpenLobby(loop, faults));
        if (Directory.Exists(own)) Directory.Delete(own, recursive: true);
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

    /// <summary>Signs in as a new player, and runs the game until the lobby is open or an error was logged.</summary>
    static void OpenLobby(Loop loop, List<string> faults)
    {
        var time = new ManualTimeProvider(DateTime.UtcNow);
        loop.Clock.Utc = time.GetUtcNow().UtcDateTime;
        var server = GameServer.Start(time: time, development: true).Result;
        try
        {
            ContentManager.SET_GAME_SERVER_URL(server.Address.AbsoluteUri);
            var settings = new Settings();
            settings.Add("as=Reader");
            new GameStartExhibit().Open(loop, settings);
            for (long begun = Stopwatch.GetTimestamp(); faults.Count == 0; time.Reach(loop.Clock.Utc))
            {
                loop.TakeExpected().Wait(LobbyTimeout);
                loop.Advance(1 / 30f);
                if (GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW
                    && GameMaster.Instance.isLoadingComplete)
                {
                    if (!UIViewManager.IsOpen) throw new FormatException("it is empty");
                    return;
                }
                if (Stopwatch.GetElapsedTime(begun) > LobbyTimeout) throw new TimeoutException("it doesn't open");
            }
        }
        finally
        {
            server.DisposeAsync().AsTask().Wait();
        }
    }

    static void Read(Loop loop, string path)
    {
        string name = path.Contains('.') ? path[..path.LastIndexOf('.')] : path;
        if (path.EndsWith(".xml", StringComparison.Ordinal)) loop.Assets.Load<SceneObject>(name);
        else if (path.StartsWith("figures/", StringComparison.Ordinal) && path.Count(sign => sign == '/') == 1)
            loop.Assets.Load<Model>(name["figures/".Length..]);
        else if (path.EndsWith(".json", StringComparison.Ordinal))
            JsonDocument.Parse(loop.Assets.Text(path)!).Dispose();
    }

    /// <summary>
    /// Files of a folder, read into memory like those of a pack. The game checks fonts from packs more strictly than
    /// its own.
    /// </summary>
    sealed class PackedFiles(string folder) : IFiles
    {
        readonly FolderFiles files = new(folder);

        public Stream? Open(string path)
        {
            using var file = files.Open(path);
            if (file == null) return null;
            var whole = new MemoryStream();
            file.CopyTo(whole);
            whole.Position = 0;
            return whole;
        }

        public IEnumerable<string> In(string folder) => files.In(folder);

        public IEnumerable<string> Folders(string folder) => files.Folders(folder);
    }
}
