/*
 * Renders one drawing at a list of sizes as PNG and packs the results into a single icon file.
 * Write picks the container by the file name's extension. Both writers draw the whole set through
 * Drawn first, because the lengths of the PNG files have to be known before the list or the head
 * can be written.
 */
using System.Buffers.Binary;
using System.Text;
using SkiaSharp;

namespace Fablemarch.Pictures;

/// <summary>
/// Writes the game's icon in all sizes, in the formats of Windows and Macs. Both contain PNG files after a list of
/// them.
/// </summary>
static class Icons
{
    static readonly int[] OnWindows = [16, 20, 24, 32, 40, 48, 64, 256];
    static readonly (string Kind, int Size)[] OnMac = [("icp4", 16), ("icp5", 32), ("ic11", 32), ("ic12", 64),
        ("ic07", 128), ("ic13", 256), ("ic08", 256),
        ("ic14", 512), ("ic09", 512), ("ic10", 1024)];

    public static void Write(string file)
    {
        using var stream = File.Create(file);
        if (Path.GetExtension(file) == ".ico") ForWindows(stream);
        else ForMac(stream);
    }

    static void ForWindows(Stream file)
    {
        using var writer = new BinaryWriter(file);
        byte[][] pictures = [.. OnWindows.Select(Drawn)];
        // Places count from the start of the file: 6 bytes of header plus 16 for each entry, so
        // with 8 sizes the first picture begins at 134.
        int place = 6 + 16 * pictures.Length;
        foreach (int number in new[] { 0, 1, pictures.Length }) writer.Write((ushort)number);
        foreach (var (size, picture) in OnWindows.Zip(pictures))
        {
            writer.Write((byte)size); // 256 is written as 0.
            writer.Write((byte)size);
            writer.Write((ushort)0);
            writer.Write((ushort)1);
            writer.Write((ushort)32);
            writer.Write(picture.Length);
            writer.Write(place);
            place += picture.Length;
        }
        foreach (byte[] picture in pictures) writer.Write(picture);
    }

    static void ForMac(Stream file)
    {
        var pictures = OnMac.Select(one => (one.Kind, Picture: Drawn(one.Size))).ToList();
        // A length in this format includes its own 8 bytes of name and size. A PNG of 100 bytes
        // adds 108 here, and Head adds 8 more for the file itself.
        Head("icns", pictures.Sum(one => 8 + one.Picture.Length));
        foreach (var (kind, picture) in pictures)
        {
            Head(kind, picture.Length);
            file.Write(picture);
        }

        void Head(string name, int length)
        {
            file.Write(Encoding.ASCII.GetBytes(name));
            Span<byte> size = stackalloc byte[4];
            BinaryPrimitives.WriteInt32BigEndian(size, 8 + length);
            file.Write(size);
        }
    }

    static byte[] Drawn(int size)
    {
        // Scale 1 belongs to 256, so 16 gives 0.0625 and 1024 gives 4.
        using var bitmap = Kit.Bitmap("title/icon", size / 256f);
        using var png = bitmap.Encode(SKEncodedImageFormat.Png, 100);
        return png.ToArray();
    }
}
