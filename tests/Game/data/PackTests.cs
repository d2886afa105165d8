/*
 * Checks how Resources serves content from downloaded packs and falls back on what came with the
 * game. Before each test three small zip files are written, listed in a manifest and handed to
 * Resources one by one. The tests then load by name, change scenes or spoil the files, and look at
 * what is found and which packs are open.
 */
using System.IO.Compression;
using Fablemarch.Rules;

namespace Fablemarch.Game.Tests;

public sealed class PackTests : GameBed
{
    [SetUp]
    public void Download()
    {
        Pack("far", ("scenes/Far_Away.xml", "<object name='Far'/>"), ("templates/GameEnd.xml", "<object name='Better'/>"), ("notes/inner.dot.txt", "Hello"));
        Pack("shared", ("templates/Shared.xml", "<object name='Shared'/>"));
        Pack("old", ("templates/Old.xml", "<object name='Old'/>"));
        Resources.SetAsssetManager();
        // Each entry gives a name, a hash and the packs it needs: "far" needs "shared", while
        // nothing needs "old". The scene test rests on this.
        Resources.setAssetBundleManifest(AssetBundleManifest.Read(PackList.Write([new("far", 7, ["shared"]), new("shared", 8, []), new("old", 9, [])])));
        foreach (string name in Resources.getAssetBundleNames()!)
        {
            using var pack = AssetBundle.Open(FileInOutput.pathForDocumentsFile(name))!;
            Resources.Patch(name, pack);
        }
    }

    [Test]
    public void What_a_pack_holds_goes_before_what_came_with_the_game()
    {
        // Neither folder nor case matters: "UI/gameend" finds templates/GameEnd.xml, and
        // "anywhere/DOT" below finds notes/inner.dot.txt.
        Assert.That(Resources.Load<SceneObject>("UI/gameend")!.Name, Is.EqualTo("Better"));
        Assert.That((Resources.Load<string>("anywhere/DOT"), Resources.Load<SceneObject>("BattleManager")?.Name), Is.EqualTo(("Hello", "BattleManager")));
        Resources.SetPatch(true);
        Assert.That((Resources.Load<SceneObject>("Shared"), Resources.GetAssetBundleHash("far")), Is.EqualTo(((SceneObject?)null, (UInt128)7)), "while packs are replaced they are not used");

        Resources.saveAssetsData();
        Assert.That((Resources.IsAssetsData(), Resources.readAssetsData()), Is.EqualTo((true, true)));
        // Half a JSON object must make reading return false, not throw.
        FileInOutput.writeStringToFile("{ cut o", "assetsdata.json");
        Assert.That(Resources.readAssetsData(), Is.False);
    }

    [Test]
    public void A_change_of_scene_closes_only_what_the_next_does_not_need()
    {
        _ = (Resources.Load<SceneObject>("Shared"), Resources.Load<SceneObject>("Old"));
        Resources.InitClearScene();
        Resources.LoadSearchScene("FAR_AWAY");
        Resources.ClearScene();
        // Closing and opening are spread over frames, so the scene is not ready before the loop
        // has advanced.
        Assert.That(Resources.IsSceneLoadingEnd(), Is.False);
        Seconds(0.1f);
        Assert.That(Resources.IsSceneLoadingEnd());
        // "shared" stays open because "far" needs it; "old" is closed, since neither the scene nor
        // its packs ask for it.
        Assert.That(Open("templates/Shared.xml", "templates/Old.xml", "scenes/Far_Away.xml"), Is.EqualTo(new[] { true, false, true }));

        Resources.LoadSearchScene("nowhere", ["old"]);
        Seconds(0.1f);
        Assert.That((Resources.IsSceneLoadingEnd(), Open("templates/Old.xml")[0]), Is.EqualTo((true, true)), "a scene without packs is ready too, and its companions are open");
    }

    [Test]
    public void A_missing_or_damaged_pack_leaves_the_game_as_it_was()
    {
        // The set-up has already handed over both packs, so they are spoilt only afterwards,
        // before anything is loaded from them.
        File.WriteAllText(FileInOutput.pathForDocumentsFile("far"), "no pack");
        File.Delete(FileInOutput.pathForDocumentsFile("old"));
        Assert.That((Resources.Load<SceneObject>("GameEnd")!.Name, Resources.Load<SceneObject>("Old")), Is.EqualTo(("GameEnd", (SceneObject?)null)));
    }

    bool[] Open(params string[] files) => [.. files.Select(file => Loop.Assets.Text(file) != null)];

    static void Pack(string name, params (string Path, string Text)[] files)
    {
        Directory.CreateDirectory(FileInOutput.Folder);
        using var pack = new ZipArchive(File.Create(FileInOutput.pathForDocumentsFile(name)), ZipArchiveMode.Create);
        foreach (var (path, text) in files)
        {
            // A zip archive being created allows one open entry at a time, so each writer must be
            // closed before the next entry is made.
            using var to = new StreamWriter(pack.CreateEntry(path).Open());
            to.Write(text);
        }
    }
}
