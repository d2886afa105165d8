/*
 * Checks that FlawOf names what an installation lacks, the file itself (no text is written for
 * null) or a pass phrase that is absent or empty, and gives null if nothing is missing.
 */
namespace Fablemarch.Game.Tests;

public sealed class InstallationTests : GameBed
{
    [TestCase(null, "no file installation.txt")]
    [TestCase("server=\npass_phrase=\n", "names no pass_phrase")]
    [TestCase("server=\n", "names no pass_phrase")]
    [TestCase("pass_phrase = abc", null)]
    public void Incomplete_installation_is_explained(string? text, string? said)
    {
        string file = FileInOutput.pathForDocumentsFile("installation.txt");
        if (text != null) FileInOutput.writeStringToFile(text, "installation.txt");
        Assert.That(Installation.FlawOf(file), said == null ? Is.Null : Does.Contain(said));
    }
}
