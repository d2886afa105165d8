/*
 * Checks that FileInOutput keeps texts whole in its folder, survives a failed write and refuses
 * names that lead elsewhere.
 */
namespace Fablemarch.Game.Tests;

public sealed class FileTests : GameBed
{
    [Test]
    public void What_is_written_comes_back_whole()
    {
        Assert.That(FileInOutput.readStringFromFile("a.json"), Is.Null);
        Assert.That(Directory.Exists(FileInOutput.Folder), Is.False, "reading makes nothing");
        FileInOutput.writeStringToFile("much more than abc", "a.json");
        // The shorter text goes over a longer one, so a file that was not cut would still show the
        // old tail.
        FileInOutput.writeStringToFile("abc", "a.json");
        string path = FileInOutput.pathForDocumentsFile("a.json");
        Assert.That(File.ReadAllBytes(path), Is.EqualTo("abc\n"u8.ToArray()));
        Assert.That(FileInOutput.readStringFromFile("a.json"), Is.EqualTo("abc\n"));
        FileInOutput.writeStringToFileFromPath("one\ntwo", path);
        // By path, no line end is added, so the length is 3 + 1 + 3 = 7, and only the first line
        // is read back.
        Assert.That((FileInOutput.readStringFromFileFromPath(path), new FileInfo(path).Length), Is.EqualTo(("one", 7)));
        Assert.That(FileInOutput.readStringFromFileFromPath(path + "x"), Is.Null);
    }

    [Test]
    public void A_failed_write_leaves_the_old_text()
    {
        FileInOutput.writeStringToFile("old", "a.json");
        Directory.CreateDirectory(FileInOutput.pathForDocumentsFile("a.json.new")); // Nothing can be written there.
        Assert.That(() => FileInOutput.writeStringToFile("new", "a.json"), Throws.Exception);
        Assert.That(FileInOutput.readStringFromFile("a.json"), Is.EqualTo("old\n"));
    }

    [TestCase("/etc/hostname")]
    [TestCase("../a.json")]
    [TestCase("RC1abcZ/8=3")]
    public void A_name_never_leads_out_of_the_folder(string name)
    {
        // Reading treats a bad name like a missing file, whereas writing throws.
        Assert.That(FileInOutput.readStringFromFile(name), Is.Null);
        Assert.That(() => FileInOutput.writeStringToFile("", name), Throws.ArgumentException);
    }
}
