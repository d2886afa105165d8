/*
 * Tests the desktop program from outside and inside: as a process of its own, as a package, and as
 * a GameHost that runs the test's loop in a real window. Open starts the process with an
 * environment that moves the player's folder into "home", so a test can read the settings, logs
 * and accounts left there. Tests with a window schedule their events first and then call Run,
 * which returns only when the window has been closed. CloseWindow and Send put those events into
 * the queue of SDL.
 */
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
    /// <summary>
    /// Each test gets a new folder, so that every process starts as on a machine where the game has
    /// never run.
    /// </summary>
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
        // Reading starts at once and in the background, so the process can't get stuck on a full
        // pipe while the test waits for the log.
        var said = process.StandardError.ReadToEndAsync();
        // The wait ends with the first bytes in the log. The process is then killed and can't
        // write anything on its way out, so what the file holds was written at once.
        SpinWait.SpinUntil(() => File.Exists(log) && new FileInfo(log).Length > 0 || process.HasExited,
            TimeSpan.FromMinutes(1));
        process.Kill();
        process.WaitForExit();
        Assert.That(File.Exists(settings), said.Result);
        Assert.That(File.ReadAllText(log), Does.StartWith("Fablemarch"), "the log of a game that was killed");
        Assert.That((Lang.Language)ReadSettings().local, Is.EqualTo(Lang.Language.kor));
    }

    [Test, Platform("Linux")]
    public void Incomplete_installation_writes_a_file_that_names_what_is_missing()
    {
        string program = typeof(GameHost).Assembly.Location, here = Path.Combine(home, Path.GetFileName(program)),
            settings = "installation.txt";
        // All neighbours of the program are linked, which makes a complete installation without
        // copying it. Only the program itself is a real file here.
        foreach (string file in Directory.EnumerateFileSystemEntries(Path.GetDirectoryName(program)!))
            if (file != program) File.CreateSymbolicLink(Path.Combine(home, Path.GetFileName(file)), file);
        File.Copy(program, here); // The program looks for its content in its own folder.
        string content = Directory.CreateDirectory(Path.Combine(home, "content")).FullName;
        // Just this one file of the content exists, so the start gets past it and stops at
        // pictures/pictures.txt.
        File.Copy(Path.Combine(FolderFiles.Find("content"), settings), Path.Combine(content, settings));

        using var process = Open(here);
        string text = process.StandardError.ReadToEnd();
        process.WaitForExit();
        Assert.That(process.ExitCode, Is.Not.Zero);
        string left = File.ReadAllText(Path.Combine(home, "fablemarch", "fault.txt"));
        // The three spaces and "at" begin a line of a .NET stack trace, so the file must hold the
        // place of the fault as well as the message.
        Assert.That(left,
            Does.StartWith("Fablemarch 1.").And.Contain("There is no pictures/pictures.txt").And.Contain("   at "),
            text);
    }

    [Test]
    public void Packed_content_leads_a_new_player_to_the_lobby_and_through_a_battle() =>
        Assert.That(
            TrialRun.Flaws(Path.GetDirectoryName(typeof(GameHost).Assembly.Location)!,
                Package.PlayedFilesOf(FolderFiles.Find("content"))), Is.Empty);

    /// <summary>The program and its content are replaced by small files, so that packing takes no time.</summary>
    [TestCase("linux-x64", "so")]
    [TestCase("osx-x64", "dylib")]
    public void Package_contains_what_the_system_needs_to_start_the_game(string system, string library)
    {
        string program = Path.GetDirectoryName(typeof(GameHost).Assembly.Location)!,
            built = Path.Combine(home, "built"), content = Path.Combine(home, "content");
        foreach (string file in (string[])["Fablemarch.dll", "Fablemarch.deps.json"])
            Write(built, file, File.ReadAllBytes(Path.Combine(program, file)));
        // A .NET launcher carries the name of the dll that it starts among its bytes. Here that
        // name stands between zeros, so it has to be found inside the file and not at its
        // beginning.
        Write(built, "Fablemarch", [.. new byte[99], .. "Fablemarch.dll"u8, .. new byte[99]]);
        // The libraries are empty, as only their names matter: libSDL3.so on Linux, libSDL3.dylib
        // on macOS.
        foreach (string file in (string[])[$"libSDL3.{library}", $"libe_sqlite3.{library}"]) Write(built, file, []);
        foreach (string file in (string[])["installation.txt", "built/built.txt", "world/economy.json"])
            Write(content, file, []);
        Write(home, "icon", []);
        string archive = new Package(system, built, Path.Combine(home, "icon"), content).Write(home);
        Assert.That(Inspection.Of(archive, system, program: null), Is.Empty);

        static void Write(string folder, string file, byte[] whole)
        {
            string path = Path.Combine(folder, file);
            Directory.CreateDirectory(Path.GetDirectoryName(path)!);
            File.WriteAllBytes(path, whole);
        }
    }

    [Test]
    public void Note_for_each_system_names_the_folder_of_the_player(
        [Values("win-x64", "osx-arm64", "linux-x64")] string system)
    {
        var layout = new Packing.Layout(system);
        // Family chooses the note, and Journey is the folder that the note must mention. Changing
        // the folder in the layout without changing the text fails here.
        Assert.That(File.ReadAllText(Path.Combine(AppContext.BaseDirectory, "notes", $"{layout.Family}.txt")),
            Does.Contain(layout.Journey));
    }

    /// <summary>
    /// An address without a protocol gets http and a closing slash. A null as expected address
    /// means that the input must be refused with a FormatException, as for another protocol or a
    /// name with a space.
    /// </summary>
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
    public void Packages_contain_the_licences_of_libraries_and_of_the_data_for_word_ends() =>
        Assert.That(Licences.Of(Path.ChangeExtension(typeof(GameHost).Assembly.Location, ".deps.json")),
            Does.Contain("SDL3-CS").And.Contain("BudouX"));

    [Test]
    public void Options_of_the_command_line_may_stand_in_any_order()
    {
        // Both --set options have to be kept, since the second must not replace the first. The
        // moments are deliberately given out of order.
        var options = CommandLineOptions.Read(
            [.. "--set seed=7 --at 4.2,4 --size 800x600 --picture a.png --log b.txt --set language=ja --scene battle".Split(' ')]);
        Assert.That(
            (options.Settings.Text("seed"), options.Settings.Text("language"), options.Size, options.Picture,
                options.Log, options.Scene, options.At),
                Is.EqualTo(("7", "ja", new WindowShape(800, 600), "a.png", "b.txt", "battle", 4.2f)));
        // Moments come out in ascending order, 4 before 4.2, although they were typed the other
        // way round.
        Assert.That(options.Moments, Is.EqualTo(new[] { 4, 4.2f }));
        Assert.That((options.Headless, options.Measure, options.Scenes, options.Wanted),
            Is.EqualTo((false, false, false, "")));
        // In turn these are a moment that is no number, a size without a height, an option without
        // its value and a word without dashes.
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
            // The options are taken from the help text itself, so an option added there fails this
            // test until one of the runs uses it.
            Assert.That(OptionName().Matches(CommandLineOptions.Help).Select(option => option.Value),
                Is.SubsetOf(string.Join(' ', runs).Split(' ')), "this test has to start the game with every option");
            // All four processes run at the same time, so the test lasts about as long as the
            // slowest one.
            string[] told = await Task.WhenAll(runs.Select(Run));
            Assert.That(told[0], Does.StartWith("widgets: still running, 2 seconds"), "--headless and --at");
            Assert.That(told[1], Does.Contain("ms a frame"), "--measure");
        }
        string[] pictures = [.. Directory.GetFiles(home, "*.png").Order()];
        // Each moment becomes part of the file name, with two digits on both sides of the point: 1
        // gives 01.00 and 2.5 gives 02.50.
        Assert.That(pictures.Select(Path.GetFileName), Is.EqualTo(new[] { "seen.01.00.png", "seen.02.50.png" }),
            "--picture and --at");
        foreach (string picture in pictures)
            using (var file = File.OpenRead(picture))
                Assert.That(Png.SizeOf(file), Is.EqualTo((640, 360)), "--size");
        Assert.That(File.ReadAllText(log), Does.StartWith("Fablemarch"), "--log");
        // The database is opened only after the server has been disposed of. The player signed in
        // as "Momo" and is found as "momo", so the lookup ignores case.
        using var store = new AccountStore(accounts);
        Assert.That(store.RunTransaction(() => store.ByNickname("momo")), Is.Not.Null, "--server and --set");

        async Task<string> Run(string options)
        {
            // Each run begins with the scene "widgets". The last one names "gamestart" after it,
            // and the later value has to win for the sign-in to happen.
            using var process = Open(typeof(GameHost).Assembly.Location, $"--scene widgets {options}".Split(' '));
            // Both streams are read at the same time. Reading one to its end first could block the
            // process as soon as the pipe of the other is full.
            var faults = process.StandardError.ReadToEndAsync();
            string told = await process.StandardOutput.ReadToEndAsync();
            await process.WaitForExitAsync();
            Assert.That(process.ExitCode, Is.Zero, $"{options}: {told}{faults.Result}");
            return told;
        }
    }

    /// <summary>
    /// Only a name at the start of an indented line counts, so options mentioned within a
    /// description are passed over. From "  --size" it takes "--size" without the spaces.
    /// </summary>
    [GeneratedRegex("(?<=^ +)--[a-z]+", RegexOptions.Multiline)]
    private static partial Regex OptionName();

    [Test]
    public void Closed_window_ends_the_game_in_order([Values] bool keepsShape)
    {
        using var window = GameWindow.Open(new(1000, 600), played: false);
        using var host = new GameHost(Loop, window, output: null);
        // The clock is set back by an hour, and by the end of the run it must agree with the
        // system's time again to within 20 seconds.
        Loop.Clock.Utc = DateTime.UtcNow.AddHours(-1); // The machine has slept.
        // The closing is posted before Run, because Run doesn't return until the window is closed.
        Loop.Post(CloseWindow);
        var settings = new Settings();
        settings.Save("seed", "7");
        host.Run(new(), settings, keepsShape);
        Assert.That(Loop.Ended, "all components were told to store what they keep");
        Assert.That(Loop.Clock.Utc, Is.EqualTo(DateTime.UtcNow).Within(TimeSpan.FromSeconds(20)), "the game's clock");
        // A fresh object is loaded from the file, so the check sees what was really stored. The
        // shape is in it only if keepsShape was set; otherwise it has its default value.
        SettingsFile.Load(settings = new());
        Assert.That((settings.Text("seed"), WindowShape.Of(settings)),
            Is.EqualTo(("7", keepsShape ? new WindowShape(1000, 600) : default)), "what the next start finds");
    }

    [Test, Platform("Linux")]
    public void Signal_to_end_closes_the_window_and_its_settings_keep_no_option_of_this_run(
        [Values("", "--size 800x600 --set seed=5")] string options)
    {
        string settings = Path.Combine(home, "fablemarch", "settings.txt");
        using var process = Open(typeof(GameHost).Assembly.Location,
            options.Split(' ', StringSplitOptions.RemoveEmptyEntries));
        var faults = process.StandardError.ReadToEndAsync();
        // The settings file shows that the start has got far enough to be ended. HasExited stops
        // the wait early if the program fails.
        SpinWait.SpinUntil(() => File.Exists(settings) || process.HasExited, TimeSpan.FromMinutes(1));
        // Without an option, kill sends SIGTERM, which a program can handle and so end in order.
        // Process.Kill below is only the last resort after a minute, and the check for exit code 0
        // would then fail.
        using (var kill = Process.Start("kill", [$"{process.Id}"])) kill.WaitForExit();
        if (!process.WaitForExit(TimeSpan.FromMinutes(1))) process.Kill();
        Assert.That((process.ExitCode, faults.Result), Is.EqualTo((0, "")));
        string kept = File.ReadAllText(settings);
        // A size given for one run must not become the size of the next, so the window is stored
        // only when no option has set it.
        if (options == "") Assert.That(kept, Does.Match(@"window=\d+x\d+"));
        else Assert.That(kept, Does.Not.Contain("800x600").And.Not.Contain("seed="));
        Assert.That(ReadSettings().graphic, Is.Zero, "the quality of pictures without a graphics card");
        Assert.That(File.Exists(Path.Combine(home, "fablemarch", "accounts.db")), "the accounts are kept");
    }

    /// <summary>The settings that the started program has saved.</summary>
    SettingManager.SettingData ReadSettings() =>
        LocalJson.Read<SettingManager.SettingData>(SettingManager.Instance.Decryption(
            File.ReadAllText(Path.Combine(home, "fablemarch", "SettingData.json"))));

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
        // The upper limit is 24 pictures a second, 20 percent above the wanted 20, to leave room
        // for a short and uneven measurement. The lower limit of 1 excludes a window that shows
        // nothing.
        Assert.That(Loop.View.PictureCount / Stopwatch.GetElapsedTime(begun).TotalSeconds,
            Is.InRange(1, 1.2 * Wanted), "pictures a second");
    }

    [Test]
    public unsafe void Game_goes_on_while_its_window_is_hidden()
    {
        using var window = GameWindow.Open(new(320, 180), played: false);
        using var host = new GameHost(Loop, window, output: null);
        List<int> pictures = [];
        // The window is hidden at 0.2 seconds and returns at 0.65. The counts at 0.3 and 0.6 both
        // fall into the hidden time and must be equal, and the one at 0.9 must be higher. That
        // these callbacks run at all shows that the game goes on.
        Ui.After(0.2f, () => Send(SDL_EventType.SDL_EVENT_WINDOW_MINIMIZED));
        foreach (float moment in (float[])[0.3f, 0.6f, 0.9f])
            Ui.After(moment, () => pictures.Add(Loop.View.PictureCount));
        Ui.After(0.65f, () => Send(SDL_EventType.SDL_EVENT_WINDOW_MAXIMIZED));
        Ui.After(0.9f, () => SDL3.SDL_SetWindowSize(window.Handle, 640, 360));
        Ui.After(1, CloseWindow);
        var settings = new Settings();
        host.Run(new(), settings, keepsShape: true);
        Assert.That(pictures[1] - pictures[0], Is.Zero, "pictures of a hidden window");
        Assert.That(pictures[2] - pictures[1], Is.Positive, "pictures after it has returned");
        Assert.That(WindowShape.Of(settings), Is.EqualTo(new WindowShape(640, 360)), "the size for the next start");
    }

    [Test, Platform("Linux")] // Other systems don't take the player's folder from an environment variable.
    public async Task Server_inside_the_game_offers_the_packs_in_the_folder_of_the_player()
    {
        const string Setting = "XDG_CONFIG_HOME";
        string? before = Environment.GetEnvironmentVariable(Setting);
        // This server runs inside the test's own process, so the variable must be changed here,
        // and before GameServer.Content is used to build a path. The finally block puts it back
        // for the tests that follow.
        Environment.SetEnvironmentVariable(Setting, home);
        try
        {
            Directory.CreateDirectory(GameServer.Content);
            File.WriteAllText(Path.Combine(GameServer.Content, "far"), "new pages");
            using var server = new LocalServer(GameServer.Accounts, time: null, development: false, firstDay: true);
            using var client = new HttpClient { BaseAddress = new(server.Address) };
            Assert.That(await client.GetStringAsync($"{ContentPackEndpoint.Root}/packs/far"), Is.EqualTo("new pages"));
        }
        finally
        {
            Environment.SetEnvironmentVariable(Setting, before);
        }
    }

    [Test]
    public void Terminal_tells_what_is_wrong_and_the_log_file_everything()
    {
        string file = Path.Combine(home, "log.txt");
        var (terminal, before) = (new StringWriter(), Console.Error);
        // The terminal is replaced before the log file is opened, so that the messages are caught
        // from the first one.
        Console.SetError(terminal);
        using (var log = new LogFile(Loop.Log, file))
        {
            foreach (var kind in Enum.GetValues<LogKind>()) Loop.Log.Write(kind, $"a {kind}");
            Assert.That(log.Faults, Is.EqualTo(2), "an error and a fault");
        }
        Console.SetError(before);
        // The error and the fault were written on purpose, so they are removed from the list of
        // unexpected ones.
        Faults.Clear();
        Assert.That(Kinds(File.ReadAllText(file)), Is.EqualTo(Enum.GetValues<LogKind>()));
        // The file holds a line of each kind, the terminal all but the first kind of the
        // enumeration.
        Assert.That(Kinds(terminal.ToString()), Is.EqualTo(Enum.GetValues<LogKind>().Skip(1)));

        static IEnumerable<LogKind> Kinds(string text) =>
            Enum.GetValues<LogKind>().Where(kind => text.Contains($"{kind}: a {kind}"));
    }

    static void CloseWindow() => Send(SDL_EventType.SDL_EVENT_QUIT);

    static unsafe void Send(SDL_EventType type)
    {
        var happened = new SDL_Event { type = (uint)type };
        // SDL copies the event into its queue, so the address of a local variable is enough. The
        // running loop finds the event later.
        SDL3.SDL_PushEvent(&happened);
    }

    Process Open(string program, params string[] options)
    {
        // Standard output is redirected only when there are options. A caller that passes some
        // should read it, while one without options needs to read only the errors.
        var start = new ProcessStartInfo("dotnet",
            [program, .. options]) { RedirectStandardError = true, RedirectStandardOutput = options.Length > 0 };
        // The values fix what a test may rely on: Korean as the system's language, "home" as the
        // place for the player's folder, and no need for a screen or a sound card. The empty
        // display variables keep the process away from the desktop of whoever runs the tests.
        foreach (var (name, value) in new Dictionary<string, string>
        {
            ["LANG"] = "ko_KR.UTF-8", ["LANGUAGE"] = "", ["XDG_CONFIG_HOME"] = home, ["SDL_VIDEODRIVER"] = "offscreen",
            ["SDL_AUDIODRIVER"] = "dummy",
            ["DISPLAY"] = "", ["WAYLAND_DISPLAY"] = "",
        }) start.Environment[name] = value;
        return Process.Start(start)!;
    }
}
