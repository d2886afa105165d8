namespace Fablemarch.Engine;

/// <summary>
/// Decodes the details of a spectrum, which are then multiplied by the envelope. The spectrum is split into partitions,
/// each with a class, and up to eight passes add precision.
/// </summary>
sealed class Residue
{
    const int PassCount = 8; // Number of passes that the file format allows. Most files use fewer.

    readonly int begin, end, partSize;
    readonly Codebook classes;
    readonly Codebook?[][] books;

    public Residue(ref BitReader reader, Codebook[] all)
    {
        int kind = reader.Read(16);
        if (kind is not (1 or 2)) throw new FormatException("a residue is of a kind that our tools do not write");
        Woven = kind == 2;
        begin = reader.Read(24);
        end = reader.Read(24);
        partSize = reader.Read(24) + 1;
        int[] used = new int[reader.Read(6) + 1];
        classes = reader.OneOf(all);
        for (int i = 0; i < used.Length; i++) used[i] = reader.Read(3) | (reader.Flag() ? reader.Read(5) << 3 : 0);
        books = new Codebook?[used.Length][];
        for (int i = 0; i < used.Length; i++)
        {
            books[i] = new Codebook?[PassCount];
            for (int pass = 0; pass < PassCount; pass++)
            {
                if ((used[i] >> pass & 1) == 0) continue;
                var book = books[i][pass] = reader.OneOf(all);
                if (!book.HasValues || partSize % book.Width != 0)
                    throw new FormatException("a codebook does not fit its residue");
            }
        }
    }

    /// <summary>Whether the values of all channels are interleaved in one spectrum.</summary>
    public bool Woven { get; }

    /// <summary>Reads the details of all channels into the spectrum.</summary>
    /// <param name="spectrum">Half the values of a block for each channel, all 0.</param>
    public void Read(ref BitReader reader, scoped Span<float> spectrum)
    {
        int parts = Math.Max(0, Math.Min(end, spectrum.Length) - begin) / partSize;
        Span<byte> classOf = stackalloc byte[parts + classes.Width];
        for (int pass = 0; pass < PassCount; pass++)
            for (int part = 0; part < parts; part++)
            {
                if (pass == 0 && part % classes.Width == 0)
                    for (int i = classes.Width - 1, word = classes.Read(ref reader); i >= 0; i--, word /= books.Length)
                        classOf[part + i] = (byte)(word % books.Length);
                if (books[classOf[part]][pass] is not { } book) continue;
                var values = spectrum.Slice(begin + part * partSize, partSize);
                for (int at = 0; at < values.Length;)
                {
                    var more = book.ReadValues(ref reader);
                    if (reader.Over) return;
                    foreach (float one in more) values[at++] += one;
                }
            }
    }
}
