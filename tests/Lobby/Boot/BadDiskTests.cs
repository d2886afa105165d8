/*
 * Puts locked, invalid or damaged files into the output folder and then starts the game or a
 * LocalServer on them. Settings and packs are judged by the log, Packs and PackFolder, accounts by
 * the server's MustEnd and News. In the tests about accounts, StartServer(place) makes a real
 * account file, and StartServer(null) follows before the test reads or changes it.
 */
using Fablemarch.Desktop;
using Fablemarch.Server;

namespace Fablemarch.Lobby.Tests;

/// <summary>The game's files are locked or damaged, or the disk is full.</summary>
public sealed class BadDiskTests : OnlineBed
{
    [SetUp]
    public void Prepare() => Directory.CreateDirectory(FileInOutput.Folder);

    [Test]
    public void Game_starts_without_unreadable_or_invalid_settings()
    {
        string place = Path.Combine(FileInOutput.Folder, "settings.txt");
        // The seed is not a number, but the line after it is valid. The log must mention the
        // first, and the second must still count.
        File.WriteAllText(place, "seed=often\ndevice=mine\n");
        var settings = new Settings();
        SettingsFile.Load(settings);
        Assert.That(Boot.Start(settings, folder: FileInOutput.Folder).Log.Unheard.Select(line => line.Text),
            Has.Some.Contains("often"));
        Assert.That(settings.Text("device"), Is.EqualTo("mine"));

        // FileShare.None keeps Load from opening the file until the method ends. The settings are
        // new, so nothing from the first load can hide the failure.
        using var holder = new FileStream(place, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
        SettingsFile.Load(settings = new());
        Assert.That(Boot.Start(settings, folder: FileInOutput.Folder).Log.Unheard.Select(line => line.Text),
            Has.Some.Contains("settings.txt"));
    }

    [Test]
    public void Unreadable_pack_is_ignored()
    {
        string pack = Path.Combine(FileInOutput.Folder, "packs", "far");
        Directory.CreateDirectory(Path.GetDirectoryName(pack)!);
        File.WriteAllText(pack, "");
        File.WriteAllText(pack + ".hash", "7");
        // Locks first the pack and then its hash. The lock ends with each pass, so one file is
        // held at a time.
        foreach (string held in (string[])[pack, pack + ".hash"])
        {
            using var holder = new FileStream(held, FileMode.Open, FileAccess.ReadWrite, FileShare.None);
            StartAgain();
            Assert.That(Packs.Of(Loop).AreOpen, Is.False);
            // A pack that cannot be read is left out, but not marked as rejected.
            Assert.That(PackFolder.AreRejected, Is.False);
        }
    }

    /// <summary>A folder with the name of the lock file makes opening the accounts fail, as a full disk does.</summary>
    [TestCase(true, "JOURNEY_WAITS")]
    [TestCase(false, "JOURNEY_PASSES")]
    public async Task Existing_account_survives_a_full_disk(bool wasHere, string news)
    {
        string place = Path.Combine(FileInOutput.Folder, "accounts.db");
        if (wasHere) await StartServer(place);
        await StartServer(null);
        byte[] known = wasHere ? File.ReadAllBytes(place) : [];
        if (!wasHere) File.WriteAllText(place, ""); // An earlier start on the full disk leaves an empty file.
        // The name must be free, because CreateDirectory fails where a file has it.
        File.Delete(place + ".lock");
        Directory.CreateDirectory(place + ".lock");
        using var server = new LocalServer(place, Time, development: false, firstDay: true);
        // With accounts at stake the server must end. With a merely empty file it goes on and
        // gives other news.
        Assert.That((server.MustEnd, server.News), Is.EqualTo((wasHere, Lang.Format(news, FileInOutput.Folder))));
        if (wasHere) Assert.That(File.ReadAllBytes(place), Is.EqualTo(known));
    }

    [TestCase("newer", "JOURNEY_NEWER", true)]
    [TestCase("damaged", "JOURNEY_BACK", false)]
    [TestCase("damaged like its copy", "JOURNEY_LOST", false)]
    public async Task Player_is_told_what_has_happened_to_his_accounts(string how, string news, bool mustEnd)
    {
        string place = Path.Combine(FileInOutput.Folder, "accounts.db"), copy = place + ".copy";
        await StartServer(place);
        await StartServer(null);
        // Read before the copy can be overwritten below, since JOURNEY_BACK names this time.
        var copied = File.GetLastWriteTime(copy);
        if (how == "newer")
        {
            // The block closes the connection before LocalServer opens the same file.
            using var file = BackedUpDatabaseFile.Connect(place);
            file.Run("PRAGMA user_version = 4711; PRAGMA application_id = 4711");
        }
        else File.WriteAllText(place, "damaged");
        if (how == "damaged like its copy") File.WriteAllText(copy, "damaged");
        using var server = new LocalServer(place, Time, development: false, firstDay: true);
        string detail = news == "JOURNEY_LOST" ? FileInOutput.Folder : TimeUtil.Shown(copied);
        Assert.That((server.MustEnd, server.News), Is.EqualTo((mustEnd, Lang.Format(news, detail))));
    }
}
