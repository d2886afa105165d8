/*
 * Writes a tiny source tree with Packs.Write and reads the results back. Two folders, one of which
 * needs the other, are packed into two targets, whose lists must agree with each other and with
 * the expected names and needs. Afterwards the needed folder is removed, and packing has to fail.
 * Sources and targets share one temporary folder, which is deleted even if a check fails.
 */
using Fablemarch.Rules;

namespace Fablemarch.Content.Tests;

public sealed class PackTests
{
    [Test]
    public void Each_folder_becomes_a_pack_and_the_same_content_the_same_bytes()
    {
        string folder = Path.Combine(Path.GetTempPath(), Path.GetRandomFileName()), source = Path.Combine(folder, "source");
        try
        {
            // The folder far names shared in its needs.txt, while shared has no such file and
            // therefore needs nothing.
            foreach (var (file, text) in new[] { ("far/scenes/Far.xml", "<object/>"), ("far/needs.txt", "shared"), ("shared/a.txt", "a") })
            {
                Directory.CreateDirectory(Path.GetDirectoryName(Path.Combine(source, file))!);
                File.WriteAllText(Path.Combine(source, file), text);
            }
            // Packs the same source twice and keeps the text of each list, so that a time or a
            // random value in it would show up as a difference.
            string[] lists = [.. new[] { "one", "two" }.Select(target => Path.Combine(folder, target)).Select(target =>
            {
                Packs.Write(source, target);
                return File.ReadAllText(Path.Combine(target, "AssetBundles"));
            })];
            var packs = PackList.Read(lists[0]);
            // Each pack is written as name, colon and needs: "far:shared" needs one pack,
            // "shared:" none.
            Assert.That(packs.Select(pack => $"{pack.Name}:{string.Join(',', pack.Needs)}"), Is.EqualTo(new[] { "far:shared", "shared:" }));
            Assert.That(lists[1], Is.EqualTo(lists[0]));
            // The size in filesize.json has to be the length of the pack on disk, whose file has
            // the name of the folder without an extension.
            Assert.That(File.ReadAllText(Path.Combine(folder, "one", "filesize.json")), Does.Contain($"\"id\":\"shared\",\"size\":{new FileInfo(Path.Combine(folder, "one", "shared")).Length}"));

            // The file has to go first, because Directory.Delete without recursion refuses a
            // folder that isn't empty. needs.txt still names shared, so the third run must fail.
            File.Delete(Path.Combine(source, "shared/a.txt"));
            Directory.Delete(Path.Combine(source, "shared"));
            Assert.That(() => Packs.Write(source, Path.Combine(folder, "three")), Throws.TypeOf<FormatException>().With.Message.Contains("needs shared"));
        }
        finally
        {
            Directory.Delete(folder, recursive: true);
        }
    }
}
