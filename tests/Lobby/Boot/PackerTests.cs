/*
 * Checks the way from a folder of source files to the packs that the game loads. TestRead has to
 * report files that the game couldn't read, and Packer.Write turns each subfolder into one pack,
 * with a list of the packs and their sizes beside them. Both tests work in temporary folders of
 * their own and delete them.
 */
using Fablemarch.NewPages;

namespace Fablemarch.Lobby.Tests;

public sealed class PackerTests
{
    /// <summary>
    /// Nearly each case spoils one kind of file, by broken syntax, a wrong value or no content at
    /// all. The last is the counterexample: a text in a folder of notes raises no fault, whatever
    /// it says.
    /// </summary>
    [TestCase("colours.txt", "ink brownish")]
    [TestCase("pictures/pictures.txt", "bar/new 30")]
    [TestCase("scenes/StartFlow.xml", "<object><Nobody/></object>")]
    [TestCase("templates/GameEnd.xml", "<object>")]
    [TestCase("raw/desc_patch_eng.csv", "\"Yes")]
    [TestCase("map/1-1.json", "{")]
    [TestCase("fonts/Vollkorn-Black-subset.ttf", "no font")]
    [TestCase("tables/mod.csv", "1,0,many")]
    [TestCase("scenes/MainUI.xml", "")]
    [TestCase("templates/lobby/ui/lobby.xml", "<object/>")]
    [TestCase("notes/a.txt", "Anything", true)]
    public void File_that_the_game_cannot_read_is_not_packed(string path, string content, bool isRead = false)
    {
        var source = Directory.CreateTempSubdirectory("fablemarch-");
        // "far" takes the place of a pack, because the source folder holds one subfolder for each
        // pack.
        string file = Path.Combine(source.FullName, "far", path);
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        File.WriteAllText(file, content);
        Assert.That(TestRead.Faults(source.FullName), isRead ? Is.Empty : Is.Not.Empty);
        source.Delete(recursive: true);
    }

    [Test]
    public void Each_folder_becomes_a_pack_and_equal_content_gives_equal_bytes()
    {
        string folder = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName()),
            source = Path.Combine(folder, "source");
        try
        {
            // The file needs.txt names the packs that its own pack depends on, which gives
            // "far:shared" below, while "shared" has no such file and gives "shared:" with nothing
            // after the colon.
            foreach (var (file, text) in new[] { ("far/scenes/Far.xml", "<object/>"), ("far/needs.txt", "shared"),
                ("shared/a.txt", "a") })
            {
                Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(source, file))!);
                File.WriteAllText(Path.Combine(source, file), text);
            }
            // The same source is packed into two targets, and their lists are compared as text
            // further down.
            string[] lists = [.. new[] { "one", "two" }.Select(target => Path.Combine(folder, target)).Select(target =>
            {
                Packer.Write(source, target);
                return File.ReadAllText(Path.Combine(target, "AssetBundles"));
            })];
            var packs = PackList.Read(lists[0]);
            Assert.That(packs.Select(pack => $"{pack.Name}:{string.Join(',', pack.Needs)}"),
                Is.EqualTo(new[] { "far:shared", "shared:" }));
            Assert.That(lists[1], Is.EqualTo(lists[0]));
            Assert.That(File.ReadAllText(Path.Combine(folder, "one", "filesize.json")),
                Does.Contain(
                    $"\"id\":\"shared\",\"size\":{new FileInfo(Path.Combine(folder, "one", "shared")).Length}"));

            // The pack is removed while far/needs.txt still names it, so packing must fail instead
            // of writing a list with a missing dependency.
            File.Delete(Path.Combine(source, "shared/a.txt"));
            Directory.Delete(Path.Combine(source, "shared"));
            Assert.That(() => Packer.Write(source, Path.Combine(folder, "three")),
                Throws.TypeOf<FormatException>().With.Message.Contains("needs shared"));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
