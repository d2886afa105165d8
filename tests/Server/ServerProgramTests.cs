/*
 * Runs the built server as a separate process and judges it by its replies, its output, its exit
 * code and the files it leaves. ProgramRun starts the process, waits for the line that tells the
 * address, and offers End and ReadLog, which have to be called in this order. The tests use two
 * temporary folders, one in place of the user's configuration folder and one for the data.
 * Successive runs on the same data folder show what a later start makes of the files of an earlier
 * one.
 */
using System.Diagnostics;
using System.Net;
using System.Net.Sockets;
using System.Text.RegularExpressions;
using Fablemarch.Rules;

namespace Fablemarch.Server.Tests;

/// <summary>Starts the server program with each of its options, and checks the effect from outside.</summary>
[Platform("Linux")] // Only there, every address that begins with 127 belongs to this machine.
public sealed partial class ServerProgramTests
{
    /// <summary>
    /// The program gets home as its configuration folder and folder as --data. They are separate so
    /// that a file written to the wrong place is noticed.
    /// </summary>
    string home = "", folder = "";

    [SetUp]
    public void CreateFolders()
    {
        home = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
    }

    [TearDown]
    public void DeleteFolders()
    {
        Directory.Delete(home, recursive: true);
        Directory.Delete(folder, recursive: true);
    }

    [Test]
    public void Every_option_of_the_help_has_its_effect()
    {
        int port = FindFreePort();
        // An empty file is enough as a pack, since only the status of the download is checked.
        File.WriteAllText(Path.Combine(Directory.CreateDirectory(Path.Combine(folder, "release")).FullName, "far"), "");
        string[] options = ["--port", $"{port}", "--listen", "127.0.0.2", "--proxy", "127.0.0.1", "--data", folder];
        // Compares the options that the help lists with those used here, so a new option fails
        // this test until it is added. The values between the options are filtered out by their
        // missing dashes.
        Assert.That(OptionName().Matches(ServerOptions.Help).Select(option => option.Value),
            Is.EquivalentTo(options.Where(word => word.StartsWith("--", StringComparison.Ordinal)).Append("--closed")),
            "this test has to start the program with every option");

        using (var open = new ProgramRun(home, options))
        {
            Assert.That(open.Address, Is.EqualTo(new Uri($"http://127.0.0.2:{port}")), "--port and --listen");
            // The same port on the other loopback address must refuse the connection, which shows
            // that the server listens only where it was told to.
            Assert.That(() => new TcpClient("127.0.0.1", port), Throws.TypeOf<SocketException>(), "--listen");
            using var client = new HttpClient { BaseAddress = open.Address };
            Assert.That(client.GetAsync($"{ContentPackEndpoint.Root}/packs/far").Result.StatusCode,
                Is.EqualTo(HttpStatusCode.OK), "--data: the packs");
            using var player = new Player(open.Address) { Sender = "203.0.113.7" };
            player.ExchangeKeys();
            string[] names = [.. Enumerable.Range(0, 6).Select(i => $"Momo{i}")];
            // Of six registrations from one sender the first five succeed and the sixth is
            // refused.
            Assert.That(names.Select(name => player.Refusal("Auth/GuestRegister", ("nickname", name))),
                Is.EqualTo(Enumerable.Repeat(ErrorCode.None, 5).Append(ErrorCode.NoNewAccounts)),
                "--proxy: a quarter of all new accounts for the address that it tells");
            Assert.That(open.End(), Is.Zero);
        }
        Assert.That(File.Exists(Path.Combine(folder, "accounts.db")), "--data: the accounts");
        Assert.That(Directory.EnumerateFileSystemEntries(home), Is.Empty, "--data: nothing is written elsewhere");

        // Runs on the data of the first run. The known player has an account from there and may
        // still enter, while a stranger can't register.
        using var closed = new ProgramRun(home, ["--data", folder, "--closed"]);
        using Player known = new(closed.Address), stranger = new(closed.Address, "there");
        Assert.That((known.Refusal("Auth/CheckAccount"), stranger.Refusal("Auth/GuestRegister", ("nickname", "Alice"))),
            Is.EqualTo((ErrorCode.None, ErrorCode.NoNewAccounts)), "--closed");
        Assert.That(known.SignIn()["tutorial"]!["play_tutorial"]!.AsArray(), Is.Not.Empty,
            "a new player begins with the tutorial");
        known.Ask("Game/ClientLogWrite", ("log", "The screen stays black."));
        // The program must have ended before its log is read, because reading goes on until the
        // output is closed.
        closed.End();
        Assert.That(closed.ReadLog(), Does.Contain($"--server 127.0.0.1:{closed.Address.Port}")
            .And.Contain("The screen stays black."), "how to connect, and what games report");
    }

    /// <summary>
    /// In the first case the whole content folder is missing, in the second it exists without its
    /// files.
    /// </summary>
    [TestCase("", "There is no folder 'content'")]
    [TestCase("content/world", "content/world/texts/events.json")]
    public void Missing_content_is_reported_once_and_not_as_a_full_disk(string existing, string missing)
    {
        string program = Path.Combine(folder, "program");
        Directory.CreateDirectory(Path.Combine(program, existing));
        // Copies only the files directly beside the program. Content in subfolders stays behind,
        // so the copied program can't find it there.
        foreach (string file in Directory.EnumerateFiles(AppContext.BaseDirectory))
            File.Copy(file, Path.Combine(program, Path.GetFileName(file)));
        // The native SQLite library may lie in a subfolder, which the loop above doesn't enter,
        // and must keep its relative place. If it lies beside the program it has been copied
        // already, hence overwrite.
        foreach (string library in Directory.EnumerateFiles(AppContext.BaseDirectory, "libe_sqlite3.so",
            SearchOption.AllDirectories))
        {
            string copy = Path.Combine(program, Path.GetRelativePath(AppContext.BaseDirectory, library));
            Directory.CreateDirectory(Path.GetDirectoryName(copy)!);
            File.Copy(library, copy, overwrite: true);
        }
        using var server = new ProgramRun(home, ["--data", folder], program);
        using var client = new HttpClient { BaseAddress = server.Address };
        // The server starts and answers in spite of the missing content, but each request fails.
        // Three of them must leave a single line in the log.
        for (int i = 0; i < 3; i++)
            Assert.That(client.PostAsync("Auth/ReqKey", null).Result.StatusCode,
                Is.EqualTo(HttpStatusCode.InternalServerError));
        Assert.That(server.End(), Is.Zero);
        Assert.That(server.ReadLog().Split('\n').Count(line => line.Contains(missing, StringComparison.Ordinal)),
            Is.EqualTo(1));
    }

    [Test]
    public void Operator_learns_of_damaged_accounts()
    {
        string accounts = Path.Combine(folder, "accounts.db"), copy = accounts + ".copy";
        using (var first = new ProgramRun(home, ["--data", folder]))
        {
            using var player = new Player(first.Address);
            player.Register("Aladdin");
            first.End();
        }
        // The first run has left a copy of the accounts. Its time is read before the next run,
        // which could write the copy anew.
        string copied = $"{File.GetLastWriteTimeUtc(copy):u}";
        File.WriteAllText(accounts, "damaged");
        using (var second = new ProgramRun(home, ["--data", folder]))
        {
            second.End();
            Assert.That(second.ReadLog(), Does.Contain(copied).And.Contain(accounts + ".spoilt"));
        }
        // With both files damaged the program gives up before it tells an address. ProgramRun
        // would fail on that, so the process is started directly here.
        foreach (string file in (string[])[accounts, copy]) File.WriteAllText(file, "damaged");
        using var third = Process.Start(new ProcessStartInfo("dotnet",
            [typeof(GameServer).Assembly.Location, "--data", folder]) { RedirectStandardError = true })!;
        Assert.That(third.StandardError.ReadToEnd(), Does.Contain(accounts).And.Contain("docs/hosting.md"));
        // The parts are evaluated from left to right: ExitCode throws while the process is
        // running, so the wait comes first. Both files must be left as they were.
        Assert.That((third.WaitForExit(TimeSpan.FromSeconds(30)), third.ExitCode, File.ReadAllText(accounts),
            File.ReadAllText(copy)), Is.EqualTo((true, 1, "damaged", "damaged")));
    }

    /// <summary>
    /// Port 0 lets the system choose a free port. The listener is closed on return, so that the
    /// server can take the port.
    /// </summary>
    static int FindFreePort()
    {
        using var listener = new TcpListener(IPAddress.Loopback, 0);
        listener.Start();
        return ((IPEndPoint)listener.LocalEndpoint).Port;
    }

    /// <summary>
    /// Matches an option only at the start of an indented line, so one that is mentioned within a
    /// sentence of the help doesn't count.
    /// </summary>
    [GeneratedRegex("(?<=^ +)--[a-z]+", RegexOptions.Multiline)]
    private static partial Regex OptionName();

    /// <summary>The program in a process of its own.</summary>
    sealed partial class ProgramRun : IDisposable
    {
        readonly Process process;

        /// <param name="folder">The folder that contains the program; by default that of the tests.</param>
        public ProgramRun(string home, string[] options, string? folder = null)
        {
            string program = typeof(GameServer).Assembly.Location;
            if (folder != null) program = Path.Combine(folder, Path.GetFileName(program));
            var start = new ProcessStartInfo("dotnet", [program, .. options])
            {
                RedirectStandardOutput = true, RedirectStandardError = true
            };
            start.Environment["XDG_CONFIG_HOME"] = home; // Never use the folder of the real player.
            process = Process.Start(start)!;
            // Waits for the first line of output. If the program ends without one, its error
            // output is taken instead, so that the failed assertion shows the reason.
            string told = process.StandardOutput.ReadLine() ?? process.StandardError.ReadToEnd();
            Assert.That(told, Does.Match(AddressText()), "the program tells its address");
            Address = new(AddressText().Match(told).Value);
        }

        public Uri Address { get; }

        /// <summary>Ends the program as a system does that is shut down.</summary>
        /// <returns>Its exit code.</returns>
        public int End()
        {
            // Without further options, kill sends SIGTERM, which lets the program finish its work.
            // Process.Kill would end it at once.
            using (var kill = Process.Start("kill", [$"{process.Id}"])) kill.WaitForExit();
            Assert.That(process.WaitForExit(TimeSpan.FromSeconds(30)), "the program ends when it is told to");
            return process.ExitCode;
        }

        /// <summary>Output after the line with the address. Call this after the program has ended.</summary>
        public string ReadLog() => process.StandardOutput.ReadToEnd();

        /// <summary>
        /// Kills the process if a failed assertion has skipped End, so that no server outlives its
        /// test.
        /// </summary>
        public void Dispose()
        {
            if (!process.HasExited) process.Kill();
            process.Dispose();
        }

        /// <summary>
        /// Stops at the first character that is no digit, dot or colon, so punctuation after the
        /// port isn't taken into the address.
        /// </summary>
        [GeneratedRegex(@"http://[\d.:]+")]
        private static partial Regex AddressText();
    }
}
