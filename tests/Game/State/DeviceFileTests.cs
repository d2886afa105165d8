/*
 * Checks that settings and records survive deleted, damaged, blocked and half-finished files.
 * Keep(n) changes data through both managers, SignIn drops the managers and loads again, and State
 * turns the loaded values into text for comparison. Most tests follow that path: Keep, take State
 * as the known result, harm the files, SignIn, compare State. The kill test runs separate
 * processes, each in its own folder, and points FileInOutput.Folder at these folders one after
 * another.
 */
using System.Diagnostics;

namespace Fablemarch.Game.Tests;

/// <summary>Damaged files on the device lose no data.</summary>
public sealed class DeviceFileTests : GameBed
{
    /// <summary>
    /// Each entry turns the good text of a file into a damaged one. Garbling overwrites two
    /// characters and keeps the length. The last entry swaps characters without cutting anything,
    /// so the damage cannot be recognised by a short or empty file.
    /// </summary>
    static readonly (string What, Func<string, string> Spoil)[] mishaps =
    [
        ("emptied", _ => ""),
        ("cut after a byte", text => text[..1]),
        ("cut in half", text => text[..(text.Length / 2)]),
        ("cut before its last byte", text => text[..^1]),
        ("garbled", text => text[..(text.Length / 3)] + "\0?" + text[(text.Length / 3 + 2)..]),
        ("changed but still readable", text => text.Replace('1', '2').Replace('A', 'B')),
    ];

    static RecordManager Records => RecordManager.Instance;

    [Test]
    public void Deleted_or_damaged_file_loses_no_data()
    {
        SignIn();
        Keep(11);
        string known = string.Join("\n", State());

        // The .copy files are left out, so each main file is harmed while its backup stays intact.
        string[] files = [.. Directory.GetFiles(FileInOutput.Folder).Where(file => !file.EndsWith(".copy"))];
        Assert.That(files, Has.Length.EqualTo(9), "settings, options and seven record files");
        foreach (string file in files)
        {
            File.Delete(file);
            SignIn();
            Assert.That(string.Join("\n", State()), Is.EqualTo(known), $"{Path.GetFileName(file)} was gone");
            foreach (var (what, spoil) in mishaps)
            {
                // The text read here is what the previous SignIn left on disk. Loading must
                // therefore also have restored the file: after a deletion the read would otherwise
                // throw.
                File.WriteAllText(file, spoil(File.ReadAllText(file)));
                SignIn();
                Assert.That(string.Join("\n", State()), Is.EqualTo(known), $"{Path.GetFileName(file)} was {what}");
            }
        }
    }

    /// <summary>Changes single bits, as a failing disk does. <c>BITS=500</c> tests more of them.</summary>
    [Test]
    public void Wrong_bit_in_any_file_loses_no_data()
    {
        SignIn();
        Keep(11);
        string known = string.Join("\n", State());
        // Sorting the paths makes the fixed random seed choose from the same sequence of files in
        // each run. Backups are included here, so a flipped bit may hit either the file or its
        // copy.
        var files = Directory.GetFiles(FileInOutput.Folder).Order()
            .Select(file => (Path: file, Whole: File.ReadAllBytes(file))).ToList();
        var chance = new Random(1);
        for (int i = int.TryParse(Environment.GetEnvironmentVariable("BITS"), out int bits) ? bits : 50; i > 0; i--)
        {
            // Restoring the whole folder first keeps the damage to one bit per round, whatever the
            // last SignIn wrote.
            foreach (var (path, whole) in files) File.WriteAllBytes(path, whole);
            var (file, before) = files[chance.Next(files.Count)];
            int bit = chance.Next(before.Length * 8);
            File.WriteAllBytes(file,
                [.. before[..(bit / 8)], (byte)(before[bit / 8] ^ 1 << bit % 8), .. before[(bit / 8 + 1)..]]);
            SignIn();
            Assert.That(string.Join("\n", State()), Is.EqualTo(known), $"bit {bit} of {Path.GetFileName(file)}");
        }
    }

    [Test]
    public void Damaged_file_without_a_backup_is_set_aside_and_the_others_stay()
    {
        SignIn();
        Records.SetLock(RecordManager.Kind.Spray, 3, true);
        Records.PlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START, 5);
        // The pattern has to end in 2, which excludes the .copy file, and Single throws unless
        // exactly one file matches.
        string locks = Directory.GetFiles(FileInOutput.Folder, "RC2*2").Single();
        File.Delete(locks + ".copy");
        File.WriteAllText(locks, "[null,");
        SignIn();
        // The lock is lost because neither version of its file can be read, but the event count,
        // kept elsewhere, must still be 5.
        Assert.That(
            (Records.IsLockItem(RecordManager.Kind.Spray, 3),
                Records.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START)), Is.EqualTo((false, 5)));
        Assert.That(File.ReadAllText(locks + ".spoilt"), Is.EqualTo("[null,"));
    }

    /// <summary>
    /// The disk is full or another program uses the file. Here a folder with the same name prevents writing.
    /// </summary>
    [Test]
    public void Failed_write_is_repeated_and_loses_no_data([Values("", ".copy")] string part)
    {
        SignIn();
        Keep(1);
        string held = FileInOutput.pathForDocumentsFile($"SettingData.json{part}.new");
        // The folder appears after Keep(1), so an older good version is on disk while the writes
        // of Keep(2) are blocked. The first comparison runs with the block still in place and must
        // already find the data of Keep(2).
        Directory.CreateDirectory(held);
        Keep(2);
        string known = string.Join("\n", State());
        SignIn();
        Assert.That(string.Join("\n", State()), Is.EqualTo(known), "the data survives a restart of the game");
        Directory.Delete(held);
        // Eleven seconds give the repeated write time to happen once the folder is gone, before
        // the game is closed and started again.
        Seconds(11);
        StartAgain();
        SignIn();
        Assert.That(string.Join("\n", State()), Is.EqualTo(known), "the data survives closing the game");
    }

    /// <summary>
    /// Acts as a restart: destroying both managers discards what they hold in memory, so a later
    /// State shows what was loaded from disk.
    /// </summary>
    internal static void SignIn()
    {
        Records.Object.DestroyNow();
        SettingManager.Instance.Object.DestroyNow();
        UserData.Instance.Nickname = "Ada";
        Records.loginComplete();
    }

    [Test]
    public async Task Game_killed_while_saving_keeps_all_saved_data()
    {
        var lives = await Task.WhenAll(Enumerable.Range(0, 10).Select(life => Task.Run(() => Die(life))));
        var known = new List<string[]>();
        SignIn();
        // Runs one step past the highest reported save, because a killed process may already have
        // been writing the next one. After the loop, known[n - 1] is the state after Keep(n).
        for (int n = 1; n <= lives.Max(life => life.Saved) + 1; n++)
        {
            Keep(n);
            known.Add(State());
        }
        string own = FileInOutput.Folder;
        foreach (var (folder, saved) in lives)
        {
            FileInOutput.Folder = folder;
            SignIn();
            // Values are compared one by one, since the kill can fall between two files and leave
            // some values new and others old. With saved = 2, each must match the state after
            // Keep(2) or Keep(3).
            foreach (var (found, before, after) in State().Zip(known[saved - 1], known[saved]))
                Assert.That(found, Is.EqualTo(before).Or.EqualTo(after));
            Directory.Delete(folder, recursive: true);
        }
        FileInOutput.Folder = own;
    }

    /// <summary>Starts this program again with <see cref="SavingProcess"/> and kills it while it saves.</summary>
    static (string Folder, int Saved) Die(int life)
    {
        string folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        var start = new ProcessStartInfo("dotnet",
            [typeof(DeviceFileTests).Assembly.Location]) { RedirectStandardOutput = true };
        start.Environment[SavingProcess.Folder] = folder;
        using var process = Process.Start(start)!;
        int saved = 0;
        while (process.StandardOutput.ReadLine() is { } line)
        {
            if (!line.StartsWith(SavingProcess.Told)) continue;
            saved = int.Parse(line[SavingProcess.Told.Length..]);
            // The kill is triggered once, after the second reported save. The delay of 0 to 27
            // milliseconds, depending on life, spreads the kills over different moments of saving.
            // Reading goes on until the output ends, so reports printed before the kill still
            // raise saved.
            if (saved != 2) continue;
            Thread.Sleep(life * 3);
            process.Kill();
        }
        return (folder, saved);
    }

    /// <summary>Changes data in each of the files.</summary>
    internal static void Keep(int n)
    {
        SettingManager.Instance.settingData.GuestID = $"guest-{n}";
        SettingManager.Instance.SaveSetting();
        SettingManager.Instance.SetWorldData(1, n);
        Records.ItemGet(RewardPlace.World, new AddResourceData().AddGold(n), "1,1", true);
        Records.SetCheckNewItem(RecordManager.Kind.Skin, n);
        Records.SaveData(RecordData.Kind.New);
        Records.SetLock(RecordManager.Kind.Spray, n, true);
        Records.PlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START, n);
        Records.AddNoticeTitle(n, "A", "2026-05-06 11:11:11");
        Records.SetNoticeRead(n);
        Records.SetAnalysis("A1", [new() { id = n }]);
        Records.SetScanInfo("A1", 1, "", 1, new(11, n, 0, 0, 0, 0, 0));
    }

    static string[] State() =>
    [
        .. new object?[]
        {
            SettingManager.Instance.settingData.GuestID, SettingManager.Instance.GetWorldLastStage(), Records.History,
            Enumerable.Range(1, 99).Count(id => Records.IsNewItem(RecordManager.Kind.Skin, id)),
            Enumerable.Range(1, 99).Count(id => Records.IsLockItem(RecordManager.Kind.Spray, id)),
            Records.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START),
            Records.GetNoticeDataList().Where(notice => notice.read),
            Records.GetAnalysis("A1"), Records.GetScanInfo(11),
        }.Select(LocalJson.Write),
    ];
}
