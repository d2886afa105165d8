/*
 * Spoils, deletes or blocks the files behind the settings and the records, signs in again and
 * compares what the managers then report with what they reported before. Keep stores one numbered
 * set of values, State turns what can be read back into strings, and SignIn drops both managers so
 * that the next answers must come from outside them. The tests build on that order: sign in, keep,
 * note the state, do the harm, sign in, compare. One test runs this assembly again as child
 * processes that call Keep in a loop, kills them and reads the folders they leave.
 */
using System.Diagnostics;

namespace Fablemarch.Game.Tests;

/// <summary>Whatever happens to a file of the device, the player keeps what he had.</summary>
public sealed class DeviceFileTests : GameBed
{
    /// <summary>
    /// Each entry turns the whole text of a file into a spoilt one, so the text needs at least a
    /// few characters. "Garbled" keeps the length: of nine characters it keeps 0 to 2, puts two
    /// others in place of 3 and 4, and goes on from 5. The last entry can leave valid JSON with
    /// wrong values, "guest-11" as "guest-22", which parsing alone would not notice.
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
    public void No_mishap_to_any_file_loses_anything()
    {
        SignIn();
        Keep(11);
        string known = string.Join("\n", State());

        // Copies are left out, so each file is harmed while its copy still lies beside it. The
        // count makes the test fail when a store is added or Keep no longer fills one, instead of
        // passing it over.
        string[] files = [.. Directory.GetFiles(FileInOutput.Folder).Where(file => !file.EndsWith(".copy"))];
        Assert.That(files, Has.Length.EqualTo(9), "settings, options and seven stores");
        foreach (string file in files)
        {
            File.Delete(file);
            SignIn();
            Assert.That(string.Join("\n", State()), Is.EqualTo(known), $"{Path.GetFileName(file)} was gone");
            foreach (var (what, spoil) in mishaps)
            {
                // The text is read afresh for each mishap, so the sign-in before must have put the
                // file back. Otherwise the read would fail or one harm would be laid upon another.
                File.WriteAllText(file, spoil(File.ReadAllText(file)));
                SignIn();
                Assert.That(string.Join("\n", State()), Is.EqualTo(known), $"{Path.GetFileName(file)} was {what}");
            }
        }
    }

    /// <summary>As a failing disk does it. <c>BITS=500</c> tries more of them.</summary>
    [Test]
    public void Whichever_bit_of_any_file_is_wrong_nothing_is_lost()
    {
        SignIn();
        Keep(11);
        string known = string.Join("\n", State());
        // Here the copies take part too. The files are sorted because the system promises no
        // order, and with a fixed seed the same bits are then chosen in each run.
        var files = Directory.GetFiles(FileInOutput.Folder).Order().Select(file => (Path: file, Whole: File.ReadAllBytes(file))).ToList();
        var chance = new Random(1);
        for (int i = int.TryParse(Environment.GetEnvironmentVariable("BITS"), out int bits) ? bits : 50; i > 0; i--)
        {
            // All files are put back first, so that just one bit is wrong at a time, whatever the
            // last sign-in wrote.
            foreach (var (path, whole) in files) File.WriteAllBytes(path, whole);
            var (file, before) = files[chance.Next(files.Count)];
            int bit = chance.Next(before.Length * 8);
            // Bit 13 lies in byte 13 / 8 = 1 at place 13 % 8 = 5, so that byte is XORed with 1 <<
            // 5 = 32. An empty file would throw here, having no byte to change.
            File.WriteAllBytes(file, [.. before[..(bit / 8)], (byte)(before[bit / 8] ^ 1 << bit % 8), .. before[(bit / 8 + 1)..]]);
            SignIn();
            Assert.That(string.Join("\n", State()), Is.EqualTo(known), $"bit {bit} of {Path.GetFileName(file)}");
        }
    }

    [Test]
    public void Without_a_copy_a_spoilt_file_is_put_aside_and_the_others_stay()
    {
        SignIn();
        Records.SetLock(RecordManager.Kind.Spray, 3, true);
        Records.PlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START, 5);
        // The name must end in 2, which leaves out the ".copy" beside the store, and Single throws
        // unless exactly one file matches.
        string locks = Directory.GetFiles(FileInOutput.Folder, "RC2*2").Single();
        File.Delete(locks + ".copy");
        File.WriteAllText(locks, "[null,");
        SignIn();
        // The lock falls back to false because neither file nor copy can tell it, while the 5
        // lives in another store and must be untouched.
        Assert.That((Records.IsLockItem(RecordManager.Kind.Spray, 3), Records.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START)),
            Is.EqualTo((false, 5)));
        Assert.That(File.ReadAllText(locks + ".spoilt"), Is.EqualTo("[null,"));
    }

    /// <summary>The disk is full, or somebody holds the file: here something stands in its way.</summary>
    [Test]
    public void What_cannot_be_written_is_tried_again_and_never_forgotten([Values("", ".copy")] string part)
    {
        SignIn();
        Keep(1);
        string held = FileInOutput.pathForDocumentsFile($"SettingData.json{part}.new");
        // A folder bearing the name of the ".new" file makes writing that file fail. It comes
        // after Keep(1), so the values of 1 are on the disk and only those of 2 meet the obstacle.
        Directory.CreateDirectory(held);
        Keep(2);
        string known = string.Join("\n", State());
        SignIn();
        Assert.That(string.Join("\n", State()), Is.EqualTo(known), "the game begins anew, and knows it still");
        Directory.Delete(held);
        // The wait belongs between the removal and the restart: what was held back can be written
        // only once the way is free, and must be written before the game closes.
        Seconds(11);
        StartAgain();
        SignIn();
        Assert.That(string.Join("\n", State()), Is.EqualTo(known), "it was closed");
    }

    internal static void SignIn()
    {
        Records.Object.DestroyNow();
        SettingManager.Instance.Object.DestroyNow();
        UserData.Instance.Nickname = "Ada";
        Records.loginComplete();
    }

    [Test]
    public async Task Whoever_dies_in_mid_save_keeps_all_that_was_saved()
    {
        var lives = await Task.WhenAll(Enumerable.Range(0, 10).Select(life => Task.Run(() => Die(life))));
        var known = new List<string[]>();
        SignIn();
        // The states are built by the same steps as in the child processes, since counts of new
        // and locked things grow with each Keep. One more than the highest count is needed,
        // because a process may die during the save after its last report.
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
            // With saved = 2, known[1] is the state after two saves and known[2] the one after
            // three. Each value may be old or new by itself, as the kill can fall between two
            // files.
            foreach (var (found, before, after) in State().Zip(known[saved - 1], known[saved])) Assert.That(found, Is.EqualTo(before).Or.EqualTo(after));
            Directory.Delete(folder, recursive: true);
        }
        FileInOutput.Folder = own;
    }

    /// <summary>This program again, which only saves until it is ended: see <see cref="ShortLife"/>.</summary>
    static (string Folder, int Saved) Die(int life)
    {
        string folder = Directory.CreateTempSubdirectory("fablemarch-").FullName;
        var start = new ProcessStartInfo("dotnet", [typeof(DeviceFileTests).Assembly.Location]) { RedirectStandardOutput = true };
        start.Environment[ShortLife.Folder] = folder;
        using var process = Process.Start(start)!;
        int saved = 0;
        while (process.StandardOutput.ReadLine() is { } line)
        {
            if (!line.StartsWith(ShortLife.Told)) continue;
            saved = int.Parse(line[ShortLife.Told.Length..]);
            if (saved != 2) continue;
            // Each life waits a little longer after its second report, from 0 to 27 milliseconds,
            // so that the kills fall at different points of a save. Reading goes on after the kill
            // until the output ends, so lines already written still count.
            Thread.Sleep(life * 3);
            process.Kill();
        }
        return (folder, saved);
    }

    /// <summary>Something in each of the files; every time something else.</summary>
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
        // State lists only notices that are read, so the marking below is what brings this one
        // into the comparison.
        Records.AddNoticeTitle(n, "A", "2026-05-06 11:11:11");
        Records.SetNoticeRead(n);
        Records.SetAnalysis("A1", [new() { id = n }]);
        Records.SetScanInfo("A1", 1, "", 1, new(11, n, 0, 0, 0, 0, 0));
    }

    /// <summary>
    /// Each value becomes a string of its own, so that values can be compared one by one after a
    /// kill. The two counts look at ids 1 to 99 only; a higher number given to Keep would not show
    /// in them.
    /// </summary>
    static string[] State() =>
    [
        .. new object?[]
        {
            SettingManager.Instance.settingData.GuestID, SettingManager.Instance.GetWorldLastStage(), Records.History,
            Enumerable.Range(1, 99).Count(id => Records.IsNewItem(RecordManager.Kind.Skin, id)),
            Enumerable.Range(1, 99).Count(id => Records.IsLockItem(RecordManager.Kind.Spray, id)),
            Records.GetPlayEvent(RecordManager.EventRecordKind.DEFENCE_ROUND_START), Records.GetNoticeDataList().Where(notice => notice.read),
            Records.GetAnalysis("A1"), Records.GetScanInfo(11),
        }.Select(LocalJson.Write),
    ];
}
