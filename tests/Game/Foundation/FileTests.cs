/*
 * Checks how FileInOutput writes and reads text files, by a name within its folder or by a full
 * path. The two ways differ: writing by name adds a line break and reading returns everything,
 * while the path functions write the text as it is and read only the first line.
 */
namespace Fablemarch.Game.Tests;

public sealed class FileTests : GameBed
{
    [Test]
    public void Written_file_is_read_back_completely()
    {
        Assert.That(FileInOutput.readStringFromFile("a.json"), Is.Null);
        Assert.That(Directory.Exists(FileInOutput.Folder), Is.False, "reading creates no folder");
        // The longer text comes first, because a rest of it would remain if the second write
        // didn't replace the whole file.
        FileInOutput.writeStringToFile("much more than abc", "a.json");
        FileInOutput.writeStringToFile("abc", "a.json");
        string path = FileInOutput.pathForDocumentsFile("a.json");
        Assert.That(File.ReadAllBytes(path), Is.EqualTo("abc\n"u8.ToArray()));
        Assert.That(FileInOutput.readStringFromFile("a.json"), Is.EqualTo("abc\n"));
        FileInOutput.writeStringToFileFromPath("one\ntwo", path);
        Assert.That((FileInOutput.readStringFromFileFromPath(path), new FileInfo(path).Length), Is.EqualTo(("one", 7)));
        Assert.That(FileInOutput.readStringFromFileFromPath(path + "x"), Is.Null);
    }

    [Test]
    public void Failed_write_keeps_the_old_file()
    {
        FileInOutput.writeStringToFile("old", "a.json");
        // The folder prevents the file from being written.
        Directory.CreateDirectory(FileInOutput.pathForDocumentsFile("a.json.new"));
        Assert.That(() => FileInOutput.writeStringToFile("new", "a.json"), Throws.Exception);
        Assert.That(FileInOutput.readStringFromFile("a.json"), Is.EqualTo("old\n"));
    }

    /// <summary>
    /// An absolute path, a step upwards and a name with a slash inside are all refused. Reading
    /// answers with null as for a missing file, but writing throws, so that no text is lost
    /// unnoticed.
    /// </summary>
    [TestCase("/etc/hostname")]
    [TestCase("../a.json")]
    [TestCase("RC1abcZ/8=3")]
    public void File_name_cannot_lead_out_of_the_folder(string name)
    {
        Assert.That(FileInOutput.readStringFromFile(name), Is.Null);
        Assert.That(() => FileInOutput.writeStringToFile("", name), Throws.ArgumentException);
    }
}
