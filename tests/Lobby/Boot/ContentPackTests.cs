/*
 * Builds content packs as zip archives on a shelf, the folder that the test server offers, and
 * takes the game from the title screen to the lobby with them. Pack writes an archive and returns
 * its entry with the hash, List writes the lists of packs and sizes, and Open starts server and
 * game. A typical course is List, Open, the question about the download, PopupPatchYES, and then
 * the lobby or an error popup. What lasts from one start to the next lies on the disk: the shelf
 * on the server's side and the folder "packs" on the player's, which OpenAgain leaves in place.
 */
using System.IO.Compression;
using System.Text;
using System.Text.Json;

namespace Fablemarch.Lobby.Tests;

/// <summary>Content packs: the game downloads them from the server's folder and uses them.</summary>
public sealed class ContentPackTests : OnlineBed
{
    /// <summary>
    /// The beginning of a picture, without any pixels. Tests that load it compare the sprite's
    /// width with the 30 in it.
    /// </summary>
    internal static readonly byte[] Picture = [0x89, .. "PNG\r\n\x1a\n"u8, 0, 0, 0, 13, .. "IHDR"u8, 0, 0, 0, 30, 0, 0,
        0, 20];

    internal static string Shelf => FileInOutput.pathForDocumentsFile("shelf");

    /// <summary>
    /// Place of a downloaded pack on the player's side. Its hash lies beside it, with the ending
    /// ".hash".
    /// </summary>
    static string Here(string pack) => Path.Combine(FileInOutput.Folder, "packs", pack);

    /// <summary>The table of banners with another colour for the first one.</summary>
    static string NewBanners =>
        Loop.Current.Assets.Text("tables/banner.csv")!.Replace("1,1,1,1,1,0", "1,1,7,1,1,0");

    /// <summary>
    /// Empty as long as the popup does not exist, so a test can wait for the question before it has
    /// been created.
    /// </summary>
    static string Asked => Loop.Current.Scenes.Find("PopupPatchDesc")?.Get<Label>()!.DisplayedText ?? "";

    [Test]
    public async Task New_packs_are_downloaded_and_an_interrupted_download_continues()
    {
        string texts = Loop.Assets.Text("raw/desc_patch_eng.csv")!;
        // No archive is made for the last entry, and its name leads out of the folder. The lobby
        // must be reached all the same.
        var list = new List<PackEntry>
        {
            Pack("words", ("colours.txt", "dawn #FFD0A0"),
                ("raw/desc_patch_eng.csv", texts.Replace("\"Yes\"", "\"Aye\"")),
                ("tables/banner.csv", NewBanners)),
            Pack("a/pictures", ("pictures/bar/new.png", Picture)),
            new("../SettingData.json", 7, []),
        };
        List(list);
        // Without these files, the download fails halfway.
        File.Move(Path.Combine(Shelf, "a", "pictures"), Path.Combine(Shelf, "later"));
        // The true list of sizes is kept, so that it can be put back before "Yes" tries again.
        string sizes = Path.Combine(Shelf, "filesize.json"), text = File.ReadAllText(sizes);
        File.WriteAllText(sizes, "{}");
        await Open();
        Until(() => IsTrouble, "an error popup: the list of sizes is empty");
        File.WriteAllText(sizes, text);
        Click("Answers/Yes");
        Until(() => Asked != "", "the question");
        Click("PopupPatchYES");
        Until(() => IsTrouble, "an error popup", step: 0.5f);
        // The hash exists for the pack that has arrived and not for the one that failed, so the
        // next start can tell what is still to be fetched.
        Assert.That((File.Exists(Here("words.hash")), File.Exists(Here("a/pictures.hash"))), Is.EqualTo((true, false)));

        File.Move(Path.Combine(Shelf, "later"), Path.Combine(Shelf, "a", "pictures"));
        await OpenAgain();
        Until(() => Asked != "", "the question");
        Assert.That(Lang.MSG("YesButton"), Is.EqualTo("Aye"), "a downloaded pack is used at once");
        Click("PopupPatchYES");
        Until(() => IsInLobby, "the lobby", step: 0.1f);
        // The width comes from the second pack, and the 7 from NewBanners in the first, where the
        // usual table has 1.
        Assert.That(
            (Resources.Load<Sprite>("bar/new")?.Width, BannerScript.GET(1)!.b_p_c_id,
                File.Exists(Here("a/pictures.hash"))), Is.EqualTo((30, 7, true)));
        Assert.That(Ui.Palette.Find("dawn"), Is.Not.Null);

        byte[] whole = File.ReadAllBytes(Here("words"));
        // The hash file stays as it was while the pack loses its last nine bytes, so the game has
        // to notice the damage from the content.
        File.WriteAllBytes(Here("words"), whole[..^9]);
        await OpenAgain();
        Until(() => Asked != "", "a damaged pack is fetched again");
        // With the pack off the shelf the first try fails. It is back before "Yes" starts the
        // second.
        File.Move(Path.Combine(Shelf, "words"), Path.Combine(Shelf, "later"));
        Click("PopupPatchYES");
        Until(() => IsTrouble, "an error popup", step: 0.5f);
        File.Move(Path.Combine(Shelf, "later"), Path.Combine(Shelf, "words"));
        Click("Answers/Yes");
        // The lobby can also be reached without the pack, so the changed word is needed as proof
        // that it is in use.
        Until(() => IsInLobby && Lang.MSG("YesButton") == "Aye", "the lobby, with its own words", step: 0.1f);
    }

    [Test]
    public async Task Pack_that_cannot_be_downloaded_or_opened_keeps_nobody_from_the_lobby(
        [Values("missing", "replaced", "no archive", "empty", "half", "too large")] string fault)
    {
        var near = Pack("near", ("pictures/bar/near.png", Picture), ("tables/banner.csv", NewBanners));
        List([near, Pack("far", ("pictures/bar/far.png", Picture))]);
        string far = Path.Combine(Shelf, "far");
        if (fault == "missing") File.Delete(far);
        // One byte more than 64 MiB, that is 67,108,865. They are all zero, so the archive itself
        // stays small.
        if (fault == "too large") Pack("far", ("pictures/bar/far.png", new byte[(64 << 20) + 1]));
        if (fault == "no archive") File.WriteAllText(far, "Hello");
        if (fault == "empty") File.WriteAllText(far, "");
        if (fault == "half") File.WriteAllBytes(far, File.ReadAllBytes(far)[..60]);
        // Lists the hash of the file as it is now. A spoilt file thus passes the comparison of
        // hashes and fails when it is opened. A missing file has nothing to hash and keeps its old
        // entry.
        if (File.Exists(far))
        {
            using var file = File.OpenRead(far);
            List([near, new("far", AssetBundle.HashOf(file), [])]);
        }
        await Open();
        Until(() => Asked != "", "the question");
        // The pack changes after the game has read the list, so the first download does not match
        // the known hash. The second try must use the new list.
        if (fault == "replaced")
            List([near, Pack("far", ("pictures/bar/far.png", Picture), ("pictures/bar/later.png", Picture))]);
        Click("PopupPatchYES");
        Until(() => IsTrouble, "an error popup", step: 0.5f);
        // One of the two packs has failed; the other must not be counted.
        Assert.That(Trouble, Is.EqualTo(Lang.Format("PATCH_PACKS_FAILED", 1)));
        Click("Answers/Yes");
        // The other faults are still there at the second try, so a notice follows, and the player
        // has to confirm it before the lobby opens.
        if (fault != "replaced")
        {
            Until(() => IsTrouble && Trouble == Lang.Format("PATCH_PACKS_LEFT_OUT", 1), "the notice", step: 0.5f);
            Click("Answers/Yes");
        }
        Until(() => IsInLobby, "the lobby", step: 0.1f);
        Assert.That((Resources.Load<Sprite>("bar/near") != null, Resources.Load<Sprite>("bar/later") != null),
            Is.EqualTo((true, fault == "replaced")));
        Assert.That(BannerScript.GET(1)!.b_p_c_id, Is.EqualTo(7), "a table of the pack that came at the first try");
    }

    /// <summary>The content of the pack is invalid.</summary>
    [TestCase("colours.txt", "ink brownish")]
    [TestCase("colours.txt", "")]
    [TestCase("pictures/pictures.txt", "bar/new 30")]
    [TestCase("scenes/StartFlow.xml", "<object><Nobody/></object>")]
    [TestCase("scenes/StartFlow.xml", "<object><StartFlowManager/></object>")]
    [TestCase("scenes/MainUI.xml", "")]
    [TestCase("scenes/MainUI.xml", "<object/>")]
    [TestCase("scenes/MainUI.xml", "<object><ViewsOfOldGame/></object>")]
    [TestCase("templates/MainViews.xml", "<object><ViewsOfOldGame/></object>")]
    [TestCase("raw/desc_patch_eng.csv", "\"Yes")]
    [TestCase("fonts/body.font", "body.ttf")]
    [TestCase("fonts/Vollkorn-Black-subset.ttf", "no font")]
    [TestCase("tables/mod.csv", "1,0,many")]
    [TestCase("tables/banner.csv", "1,1,many,1,1,0")]
    public async Task Pack_that_prevents_the_start_is_disabled_until_a_better_one_exists(string path, string content)
    {
        List([Pack("far", (path, content))]);
        await Open();
        Until(() => Asked != "", "the question");
        Click("PopupPatchYES");
        Until(() => IsInLobby, "the lobby", step: 0.1f);
        // Two starts show that the decision about the pack lasts, and that the game does not try
        // it again every other time.
        for (int start = 0; start < 2; start++)
        {
            await OpenAgain();
            Until(() => IsInLobby, "the lobby, without the pack", step: 0.1f);
            // An empty colours.txt is the one case in which the pack stays in use. In the other
            // cases it must be rejected.
            Assert.That(PackFolder.AreRejected, Is.EqualTo((path, content) != ("colours.txt", "")),
                "it only lacks what stops the start");
        }
        // The name is the same, but other content gives another hash, which brings the question
        // back.
        List([Pack("far", ("pictures/bar/new.png", Picture))]);
        await OpenAgain();
        Until(() => Asked != "", "the question about the corrected pack");
        Click("PopupPatchYES");
        Until(() => IsInLobby, "the lobby, with it", step: 0.1f);
        Assert.That(Resources.Load<Sprite>("bar/new")?.Width, Is.EqualTo(30));
        // The invalid pack was meant to cause faults, so they are dropped before the test ends.
        Faults.Clear();
    }

    [Test]
    public void Pack_is_disabled_if_the_game_has_crashed_but_not_if_the_player_has_closed_the_title_screen()
    {
        var pack = Pack("far", ("pictures/bar/new.png", Picture));
        // Puts the pack into the player's folder directly, without a server or a question.
        PackFolder.Take("far", Path.Combine(Shelf, "far"), pack.Hash);
        StartAgain();
        Gallery.Open("gamestart");
        // After this time on the title screen the start counts as successful, so the restart below
        // keeps the pack.
        Seconds(4);
        StartAgain();
        Assert.That(Resources.Load<Sprite>("bar/new")?.Width, Is.EqualTo(30));
        StartAgain(); // As after a crash in the first second.
        Seconds(0.1f);
        Assert.That((Resources.Load<Sprite>("bar/new"), PackFolder.AreRejected), Is.EqualTo(((Sprite?)null, true)));
    }

    /// <summary>
    /// Makes a pack of each kind of file of an earlier release, whole and damaged in three ways. <c>PACKS=FOLDER</c>
    /// names the folder "content" of that release, which must be built.
    /// </summary>
    [Test]
    public async Task Damaged_files_of_an_earlier_release_keep_nobody_from_the_lobby()
    {
        if (Environment.GetEnvironmentVariable("PACKS") is not { } content)
        {
            Assert.Ignore("Not run: PACKS names no folder.");
            return;
        }
        // Groups the files by first folder and ending: "raw/desc_patch_eng.csv" belongs to "raw
        // .csv". The folder "built" is read first, so DistinctBy below prefers its file when both
        // roots have the same path. The second root contains "built" too, hence the exclusion.
        var kinds = from root in (string[])[Path.Combine(content, "built"), content]
                    from file in Directory.GetFiles(root, "*", SearchOption.AllDirectories)
                    let path = Path.GetRelativePath(root, file).Replace('\\', '/')
                    where path.Split('/')[0] is not ("built" or "world")
                    group (Path: path,
                        Whole: File.ReadAllBytes(
                            file)) by $"{(path.Contains('/') ? path.Split('/')[0] : path)} {Path.GetExtension(path)}";
        (string, Func<byte[], byte[]>)[] ways =
        [
            ("whole", whole => whole), ("empty", _ => []), ("cut", whole => whole[..(whole.Length / 2)]),
            ("converted", whole => [.. whole.SelectMany(part => part == '\n' ? "\r\n"u8.ToArray() : [part]), 1, 2, 3]),
        ];
        // In the way "converted", each line feed becomes two bytes and three more follow at the
        // end: "a", line feed, "b" grows from 3 bytes to 7.
        foreach (var kind in kinds)
            foreach (var (way, damage) in ways)
            {
                List(
                    [Pack("far",
                        [.. kind.DistinctBy(file => file.Path)
                            .Select(file => (file.Path, (object)damage(file.Whole)))])]);
                PackFolder.Remove("far"); // The last pack must not disturb the download of this one.
                await OpenAgain();
                Until(() => Asked != "", $"{kind.Key}, {way}: the question");
                Click("PopupPatchYES");
                Until(() => IsInLobby, $"{kind.Key}, {way}: the lobby", step: 0.1f, realSeconds: 120);
                // The first start downloads the pack, and this one begins with it already on the
                // disk.
                await OpenAgain();
                Until(() => IsInLobby, $"{kind.Key}, {way}: the lobby at the second start", step: 0.1f,
                    realSeconds: 120);
                // Both outcomes pass, since the test demands just the lobby. The output tells
                // which one it was.
                TestContext.Out.WriteLine(
                    $"{kind.Key}, {way}: {(PackFolder.AreRejected ? "without" : "with")} the pack");
            }
        Faults.Clear();
    }

    /// <summary>
    /// Expects the popup to exist, so conditions ask IsTrouble first.
    /// </summary>
    static string Trouble => Loop.Current.Scenes.Find("popupError/Sheet/Text")!.Get<Label>()!.Text;

    /// <summary>
    /// The popup can be in the scene without being shown, so its existence alone says nothing.
    /// </summary>
    static bool IsTrouble => Loop.Current.Scenes.Find("popupError")?.ActiveInScene == true;

    /// <summary>
    /// The scene and the end of loading are not enough; the views must be open as well.
    /// </summary>
    static bool IsInLobby =>
        GameMaster.Instance.LoadedScene == GameMaster.SceneType.UIFLOW && GameMaster.Instance.isLoadingComplete
        && UIViewManager.IsOpen;

    /// <summary>
    /// Gives a popup that has just appeared a second before its button is pressed.
    /// </summary>
    void Click(string button)
    {
        Seconds(1);
        Ui.Click(button);
    }

    async Task Open()
    {
        // Null means that the server gets no account file, as these tests are about the packs
        // alone.
        await StartServer(null, content: Shelf);
        var settings = new Settings();
        settings.Add("as=Mio");
        Gallery.Start(Loop, settings).Open("gamestart");
    }

    Task OpenAgain()
    {
        // Must come before Open, which starts the gallery on the current Loop.
        StartAgain();
        return Open();
    }

    /// <summary>
    /// Writes an archive to the shelf, replacing one of the same name, and returns its entry.
    /// Content is either bytes or a string, which is stored as UTF-8; anything else fails at the
    /// cast.
    /// </summary>
    internal static PackEntry Pack(string name, params (string Path, object Content)[] files)
    {
        string place = Path.Combine(Shelf, name);
        Directory.CreateDirectory(Path.GetDirectoryName(place)!);
        // The archive must be closed before it is hashed, because its directory is written at the
        // end.
        using (var pack = new ZipArchive(File.Create(place), ZipArchiveMode.Create))
            foreach (var (path, content) in files)
            {
                // Closed at the end of each pass, since an archive that is being created allows
                // one open entry at a time.
                using var to = pack.CreateEntry(path).Open();
                to.Write(content as byte[] ?? Encoding.UTF8.GetBytes((string)content));
            }
        using var file = File.OpenRead(place);
        return new(name, AssetBundle.HashOf(file), []);
    }

    /// <summary>
    /// Replaces both lists. The shelf must exist already, which a call of Pack ensures.
    /// </summary>
    internal static void List(List<PackEntry> packs)
    {
        File.WriteAllText(Path.Combine(Shelf, "AssetBundles"), PackList.Write(packs));
        // Sizes are listed by file name without the folder, so "a/pictures" becomes "pictures".
        // Each pack is said to have 1 MiB, whatever its real length.
        File.WriteAllText(Path.Combine(Shelf, "filesize.json"),
            JsonSerializer.Serialize(
                new { fileSizeList = packs.Select(pack => new { id = Path.GetFileName(pack.Name), size = 1 << 20 }) }));
    }
}
