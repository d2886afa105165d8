/*
 * Checks how packs, which are zip files with replacements for game files, are stored, opened,
 * indexed and refused. Take builds a pack and hands it to PackFolder together with its hash.
 * Nothing in it is visible until Packs.OpenAll runs, after which Resources.Load and the other
 * readers prefer its files to the game's. A test therefore takes its packs first, opens them next
 * and loads last.
 */
using System.IO.Compression;
using Fablemarch.Rules;

namespace Fablemarch.Game.Tests;

public sealed class PackTests : GameBed
{
    /// <summary>
    /// Looked up on each use, so it belongs to whichever loop is current at that moment.
    /// </summary>
    static Packs Packs => Packs.Of(Loop.Current);

    [Test]
    public void Files_in_a_pack_replace_those_of_the_game()
    {
        string map = Loop.Assets.Text("map/1-1.json")!, joan = Loop.Assets.Text("figures/joan.json")!;
        Assert.That((Resources.Load<Sprite>("bar/new"), Resources.Load<SceneObject>("jane")),
            Is.EqualTo(((Sprite?)null, (SceneObject?)null)), "the packs aren't open yet");
        // Covers replaced files as well as new ones. The map and the figure are copies of existing
        // files under new names, so their content is known to be readable.
        Take("far", ("templates/GameEnd.xml", "<object name='Better'/>"), ("notes/inner.dot.txt", "Hello"),
            ("figures/jane.json", joan), ("map/9-99.json", map),
            ("raw/desc_patch_eng.csv", "\"PATCH_CONTINUE\",\"Go on\"\n"), ("pictures/bar/new.png", Png(30, 20)),
            ("pictures/bar/bad.png", Png(60, 28)));
        Packs.OpenAll();
        // The language is set after the packs are open, so that its texts include the patch from
        // the pack.
        InterfaceLanguage.Get(Loop).SetLanguage("en");

        Assert.That(
            (Resources.Load<SceneObject>("GameEnd")!.Name, Resources.Load<SceneObject>("BattleManager")!.Name,
                Lang.MSG("PATCH_CONTINUE")), Is.EqualTo(("Better", "BattleManager", "Go on")));
        Assert.That(
            (Resources.Load<SceneObject>("jane")!.Get<Figure>() != null,
                Loop.Assets.Load<MapJsonManager.SaveFileClass>("9-99") != null), Is.EqualTo((true, true)),
                "a figure in a pack needs no template");
        var (added, wider) = (Resources.Load<Sprite>("bar/new")!, Resources.Load<Sprite>("bar/bad")!);
        Assert.That((added.Width, wider.Width, wider.Sliced), Is.EqualTo((30, 60, true)),
            "a replaced picture keeps its stretching");
    }

    [Test]
    public void Pack_with_the_later_name_wins_if_several_contain_a_file()
    {
        // The packs are taken in the order b, c, a. That c wins shows that the name decides and
        // not the order of arrival, by which a would be last.
        foreach (var (name, size, colour) in new[] { ("b", 20, "112233"), ("c", 30, "445566"), ("a", 10, "000000") })
            Take(name, ("templates/GameEnd.xml", $"<object name='{name}'/>"), ("colours.txt", $"ink #{colour}"),
                ("pictures/bar/new.png", Png((byte)size, 9)));
        Packs.OpenAll();
        Assert.That(
            (Resources.Load<SceneObject>("GameEnd")!.Name, Resources.Load<Sprite>("bar/new")!.Width,
                Ui.Palette["ink"]), Is.EqualTo(("c", 30, new Color(0x44, 0x55, 0x66))));
        Assert.That(Packs.In("pictures/bar"), Is.EqualTo(new[] { "new.png" }), "each file once");
    }

    [Test]
    public void Files_are_found_by_name_alone_until_the_packs_are_replaced()
    {
        Resources.SetAsssetManager();
        Take("far", ("odd/Corner.xml", "<object name='Far'/>"), ("notes/inner.dot.txt", "Hello"));
        Packs.OpenAll();
        // Patch enters the files of the opened pack into an index, which is then saved and read
        // back. The using statement closes the pack before the index is saved.
        using (var pack = PackFolder.Open("far")!) Resources.Patch("far", pack);
        Resources.saveAssetsData();
        Assert.That((Resources.IsAssetsData(), Resources.readAssetsData()), Is.EqualTo((true, true)));
        // The folder and the case of letters don't count: "UI/corner" finds odd/Corner.xml. For
        // inner.dot.txt the name is "dot", the part just before the extension.
        Assert.That((Resources.Load<SceneObject>("UI/corner")!.Name, Resources.Load<string>("anywhere/DOT")),
            Is.EqualTo(("Far", "Hello")));

        // Switching the patch on hides the indexed files and switching it off brings them back,
        // without reading the index again.
        Resources.SetPatch(true);
        Assert.That(Resources.Load<SceneObject>("UI/corner"), Is.Null);
        Resources.SetPatch(false);
        Assert.That(Resources.Load<SceneObject>("UI/corner"), Is.Not.Null);
        // An index that is cut off in the middle makes reading return false instead of throwing.
        FileInOutput.writeStringToFile("{ cut o", "assetsdata.json");
        Assert.That(Resources.readAssetsData(), Is.False);
    }

    [TestCase("cut")]
    [TestCase("changed")]
    [TestCase("missing")]
    public void Damaged_pack_changes_nothing_until_it_is_repaired(string damage)
    {
        Take("far", ("templates/GameEnd.xml", "<object name='Better'/>"));
        string path = PackFolder.PathOf("far");
        byte[] whole = File.ReadAllBytes(path);
        // "cut" drops the last 30 bytes. "changed" flips one bit of byte 40 and keeps the length,
        // so comparing sizes wouldn't notice it.
        if (damage == "missing") File.Delete(path);
        else
            File.WriteAllBytes(path,
                damage == "cut" ? whole[..^30] : [.. whole[..40], (byte)(whole[40] ^ 1), .. whole[41..]]);
        Packs.OpenAll();
        Assert.That(Resources.Load<SceneObject>("GameEnd")!.Name, Is.EqualTo("GameEnd"));

        // Restoring the bytes and opening again is enough. The pack stays known while its file is
        // damaged or missing, so it needn't be taken a second time.
        File.WriteAllBytes(path, whole);
        Packs.OpenAll();
        Assert.That(Resources.Load<SceneObject>("GameEnd")!.Name, Is.EqualTo("Better"));
    }

    [Test]
    public void Pack_list_contains_each_pack_once_and_none_outside_the_folder()
    {
        // Refused are paths that climb or are absolute, a colon, an empty folder name, a part that
        // starts with a dot, the ending ".hash" and the second "far". A dot inside a part is fine,
        // as in "a/b.c". The hashes all differ, so the repeated pack is recognised by its name.
        string[] names = ["far", "../SettingData.json", "/etc/hosts", "c:far", "a//b", "a/.b", "a.hash", "a/b.c",
            "far"];
        Assert.That(
            AssetBundleManifest.Read(
                PackList.Write(names.Select((name, i) => new PackEntry(name, (UInt128)i, [])))).Names,
                Is.EqualTo(new[] { "far", "a/b.c" }));
        Assert.That(() => PackFolder.PathOf("../SettingData.json"), Throws.ArgumentException);
    }

    /// <summary>
    /// Stores a pack as if it had just been downloaded. Content is either a byte array or a string,
    /// which is written as UTF-8; another type fails at the cast.
    /// </summary>
    static void Take(string name, params (string Path, object Content)[] files)
    {
        Directory.CreateDirectory(FileInOutput.Folder);
        string fetched = FileInOutput.pathForDocumentsFile("fetched");
        // The archive has to be closed before it is hashed, because a zip file gets its directory
        // of entries only on disposal.
        using (var pack = new ZipArchive(File.Create(fetched), ZipArchiveMode.Create))
            foreach (var (path, content) in files)
            {
                using var to = pack.CreateEntry(path).Open();
                to.Write(content as byte[] ?? System.Text.Encoding.UTF8.GetBytes((string)content));
            }
        UInt128 hash;
        // The stream is closed again before PackFolder receives the file.
        using (var file = File.OpenRead(fetched)) hash = AssetBundle.HashOf(file);
        PackFolder.Take(name, fetched, hash);
    }

    /// <summary>The start of a PNG file, up to its size.</summary>
    static byte[] Png(byte width, byte height) =>
        [0x89, .. "PNG\r\n\x1a\n"u8, 0, 0, 0, 13, .. "IHDR"u8, 0, 0, 0, width, 0, 0, 0, height];
}
