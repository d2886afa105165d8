/*
 * Damages each font of the game in the ways in which a file typically breaks, and expects FontFile
 * to refuse each result with a FormatException. The intact font is loaded first, since a reader
 * that refuses everything would pass otherwise.
 */
using System.Text;

namespace Fablemarch.Engine.Tests;

public sealed class FontFileTests
{
    /// <summary>The font library would read outside a damaged font, which ends the program.</summary>
    [Test]
    public void Damaged_font_is_refused()
    {
        // The pattern fits both .ttf and .otf files.
        foreach (string file in Directory.GetFiles(Path.Combine(FolderFiles.Find("content"), "fonts"), "*.?tf"))
        {
            byte[] whole = File.ReadAllBytes(file);
            // Latin-1 maps each byte to one character and back, so the replacements below change
            // exactly the bytes of line ends and leave the others as they are.
            string text = Encoding.Latin1.GetString(whole);
            int middle = whole.Length / 2;
            // Most of these can change the length of the file. The wrong bit doesn't: XOR with 1
            // turns a byte 64 into 65, so only the content can give it away. Reading as UTF-8
            // replaces invalid bytes by a replacement character, which takes three bytes when it
            // is written again.
            var damaged = new (string What, byte[] Font)[]
            {
                ("line ends converted to Windows", Encoding.Latin1.GetBytes(text.Replace("\n", "\r\n"))),
                ("line ends converted to Unix",
                    Encoding.Latin1.GetBytes(text.Replace("\r\n", "\n").Replace('\r', '\n'))),
                ("read as UTF-8", Encoding.UTF8.GetBytes(Encoding.UTF8.GetString(whole))),
                ("bytes inserted", [.. whole[..middle], 1, 2, 3, .. whole[middle..]]),
                ("a wrong bit", [.. whole[..middle], (byte)(whole[middle] ^ 1), .. whole[(middle + 1)..]]),
                ("half of it", whole[..middle]),
            };
            Assert.That(() => new FontFile(new MemoryStream(whole), file), Throws.Nothing);
            foreach (var (what, font) in damaged)
                Assert.That(() => new FontFile(new MemoryStream(font), file), Throws.TypeOf<FormatException>(),
                    $"{file}: {what}");
        }
    }
}
