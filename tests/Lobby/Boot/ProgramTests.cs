using System.Diagnostics;
using System.Text.RegularExpressions;
using Fablemarch.Desktop;
using Fablemarch.Packing;
using Fablemarch.Server;
using SDL;

namespace Fablemarch.Lobby.Tests;

/// <summary>The program itself, started right after unpacking.</summary>
public sealed partial class ProgramTests : GameBed
{
    string home = "";

    [SetUp]
    public void Unpack() => home = Directory.CreateTempSubdirectory("fablemarch-").FullName;

    [TearDown]
    public void Remove() => Directory.Delete(home, recursive: true);

    [Test, Platform("Linux")] // Other systems don't take their language from environment variables.
    public void First_start_uses_the_language_of_the_system_and_writes_its_log_at_once()
    {
        string settings = Path.Combine(home, "fablemarch", "SettingData.json"), log = Path.Combine(home, "log.txt");
        using var process = Open(typeof(GameHost).Assembly.Location, "--log", log);
        var said = process.StandardError.ReadToEndAsync();
        SpinWait.SpinUntil(() => File.Exists(log) && new FileInfo(log).Length > 0 || process.HasExited,
            TimeSpan.FromMinutes(1));
        process.Kill();
        process.WaitForExit();
        Assert.That(File.Exists(settings), said.Result);
        Assert.That(File.ReadAllText(log), Does.StartWith("Fablemarch"), "the log of a game that was killed");
        var kept =
            LocalJson.Read<SettingManager.SettingData>(SettingManager.Instance.Decryption(File.ReadAllText(settings)));
        Assert.That((Lang.Language)kept.local, Is.EqualTo(Lang.Language.kor));
    }

    [Test, Platform("Linux")]
    public void Incomplete_installation_writes_a_file_that_names_what_is_missing()
    {
        string program = typeof(GameHost).Assembly.Location, here = Path.Combine(home, Path.GetFileName(program)),
            settings = "installation.txt";
        foreach (string file in Directory.EnumerateFileSystemEntries(Path.GetDirectoryName(program)!))
            if (file != program) File.CreateSymbolicLink(Path.Combine(home, Path.GetFileName(file)), file);
        File.Copy(program, here); // The program looks for its content in its own folder.
        string content = Directory.CreateDirectory(Path.Combine(home, "content")).FullName;
        File.Copy(Path.Combine(FolderFiles.Find("content"), settings), Path.Combine(content, settings));

        using var process = Open(here);
        string text = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.That(process.ExitCode, Is.Not.Zero);
        string left = File.ReadAllText(Path.Combine(home, "fablemarch", "fault.txt"));
        Assert.That(left,
            Does.StartWith("Fablemarch 1.").And.Contain("There is no pictures/pictures.txt").And.Contain("   at "),
            text);
    }

    [Test]
    public void Packed_content_leads_a_new_player_to_the_lobby_and_through_a_battle() =>
        Assert.That(
            TrialRun.Flaws(Path.GetDirectoryName(typeof(GameHost).Assembly.Location)!,
                Package.PlayedFilesOf(FolderFiles.Find("content"))), Is.Empty);

    [TestCase("127.0.0.1:5000", "http://127.0.0.1:5000/")]
    [TestCase("march.example.org", "http://march.example.org/", Description = "The game changes it to https.")]
    [TestCase("https://march.example.org/", "https://march.example.org/")]
    [TestCase("ftp://march.example.org", null)]
    [TestCase("my server", null)]
    public void Address_of_a_server_needs_no_protocol(string typed, string? address)
    {
        CommandLineOptions Read() => CommandLineOptions.Read(["--server", typed]);
        if (address == null) Assert.Throws<FormatException>(() => Read());
        else Assert.That(Read().Server, Is.EqualTo(address));
    }

    [Test]
    public void Options_of_the_command_line_may_stand_in_any_order()
    {
        var options = CommandLineOptions.Read(
            [.. "--set seed=7 --at 4.2,4 --size 800x600 --picture a.png --log b.txt --set language=ja --scene battle".Split(' ')]);
        Assert.That(
            (options.Settings.Text("seed"), options.Settings.Text("language"), options.Size, options.Picture,
                options.Log, options.Scene, options.At),
                Is.EqualTo(("7", "ja", new WindowShape(800, 600), "a.png", "b.txt", "battle", 4.2f)));
        Assert.That(options.Moments, Is.EqualTo(new[] { 4, 4.2f }));
        Assert.That((options.Headless, options.Measure, options.Scenes, options.Wanted),
            Is.EqualTo((false, false, false, "")));
        foreach (string wrong in (string[])["--at soon", "--size 800", "--picture", "battle"])
            Assert.Throws<FormatException>(() => CommandLineOptions.Read(wrong.Split(' ')), wrong);
    }

    [Test]
    public async Task Every_option_of_the_help_has_its_effect()
    {
        string accounts = Path.Combine(home, "accounts.db"), log = Path.Combine(home, "log.txt");
        await using (var server = await GameServer.Start(accounts: accounts, development: true))
        {
            string[] runs = [$"--headless --at 2",
                $"--measure --at 1 --size 160x90",
                $"--picture {home}/seen.png --at 1,2.5 --size 640x360 --log {log}",
                $"--scene gamestart --set as=Momo --server 127.0.0.1:{server.Address.Port} --headless --at 9"];
            Assert.That(OptionName().Matches(CommandLineOptions.Help).Select(option => option.Value),
                Is.SubsetOf(string.Join(' ', runs).Split(' ')), "this test has to start the game with every option");
            string[] told = await Task.WhenAll(runs.Select(Run));
            Assert.That(told[0], Does.StartWith("widgets: still running, 2 seconds"), "--headless and --at");
            Assert.That(told[1], Does.Contain("ms a frame"), "--measure");
        }
        string[] pictures = [.. Directory.GetFiles(home, "*.png").Order()];
        Assert.That(pictures.Select(Path.GetFileName), Is.EqualTo(new[] { "seen.01.00.png", "seen.02.50.png" }),
            "--picture and --at");
        foreach (string picture in pictures)
            using (var file = File.OpenRead(picture))
                Assert.That(Png.SizeOf(file), Is.EqualTo((640, 360)), "--size");
        Assert.That(File.ReadAllText(log), Does.StartWith("Fablemarch"), "--log");
        using var store = new AccountStore(accounts);
        Assert.That(store.RunTransaction(() => store.ByNickname("momo")), Is.Not.Null, "--server and --set");

        async Task<string> Run(string options)
        {
            using var process = Open(typeof(GameHost).Assembly.Location, $"--scene widgets {options}".Split(' '));
            var faults = process.StandardError.ReadToEndAsync();
            string told = await process.StandardOutput.ReadToEndAsync();
            await process.WaitForExitAsync();
            Assert.That(process.ExitCode, Is.Zero, $"{options}: {told}{faults.Result}");
            return told;
        }
    }

    [GeneratedRegex("(?<=^ +)--[a-z]+", RegexOptions.Multiline)]
    private static partial Regex OptionName();

    [Test]
    public void Closed_window_ends_the_game_in_order([Values] bool keepsShape)
    {
        using var window = GameWindow.Open(new(1000, 600), played: false);
        using var host = new GameHost(Loop, window, output: null);
        Loop.Clock.Utc = DateTime.UtcNow.AddHours(-1); // The machine has slept.
        Loop.Post(CloseWindow);
        var settings = new Settings();
        settings.Save("seed", "7");
        host.Run(new(), settings, keepsShape);
        Assert.That(Loop.Ended, "all components were told to store what they keep");
        Assert.That(Loop.Clock.Utc, Is.EqualTo(DateTime.UtcNow).Within(TimeSpan.FromSeconds(20)), "the game's clock");
        SettingsFile.Load(settings = new());
        Assert.That((settings.Text("seed"), WindowShape.Of(settings)),
            Is.EqualTo(("7", keepsShape ? new WindowShape(1000, 600) : default)), "what the next start finds");
    }

    [Test, Platform("Linux")]
    public void Signal_to_end_closes_the_window()
    {
        string settings = Path.Combine(home, "fablemarch", "settings.txt");
        using var process = Open(typeof(GameHost).Assembly.Location);
        var faults = process.StandardError.ReadToEndAsync();
        SpinWait.SpinUntil(() => File.Exists(settings) || process.HasExited, TimeSpan.FromMinutes(1));
        using (var kill = Process.Start("kill", [$"{process.Id}"])) kill.WaitForExit();
        if (!process.WaitForExit(TimeSpan.FromMinutes(1))) process.Kill();
        Assert.That((process.ExitCode, faults.Result), Is.EqualTo((0, "")));
        Assert.That(File.ReadAllText(settings), Does.Match(@"window=\d+x\d+"));
    }

    [Test]
    public void Window_shows_no_more_pictures_than_the_player_wants()
    {
        const int Wanted = 20;
        using var window = GameWindow.Open(new(160, 90), played: false);
        using var host = new GameHost(Loop, window, output: null);
        Loop.Device.FrameRate = Wanted;
        Ui.After(0.5f, CloseWindow);
        long begun = Stopwatch.GetTimestamp();
        host.Run(new(), new(), keepsShape: false);
        Assert.That(Loop.View.PictureCount / Stopwatch.GetElapsedTime(begun).TotalSeconds,
            Is.InRange(1, 1.2 * Wanted), "pictures a second");
    }

    static unsafe void CloseWindow()
    {
        var closed = new SDL_Event { type = (uint)SDL_EventType.SDL_EVENT_QUIT };
        SDL3.SDL_PushEvent(&closed);
    }

    Process Open(string program, params string[] options)
    {
        var start = new ProcessStartInfo("dotnet",
            [program, .. options]) { RedirectStandardError = true, RedirectStandardOutput = options.Length > 0 };
        foreach (var (name, value) in new Dictionary<string, string>
        {
            ["LANG"] = "ko_KR.UTF-8", ["LANGUAGE"] = "", ["XDG_CONFIG_HOME"] = home, ["SDL_VIDEODRIVER"] = "offscreen",
            ["SDL_AUDIODRIVER"] = "dummy",
            ["DISPLAY"] = "", ["WAYLAND_DISPLAY"] = "",
        }) start.Environment[name] = value;
        return Process.Start(start)!;
    }
}
