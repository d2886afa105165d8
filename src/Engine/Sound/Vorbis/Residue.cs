namespace Fablemarch.Engine;

/// <summary>The fine shape of a spectrum. It is cut into parts, each of a class, and each class is refined in up to eight passes.</summary>
sealed class Residue
{
    const int Passes = 8;

    readonly int begin, end, partSize;
    readonly Codebook classes;
    readonly Codebook?[][] books;

    public Residue(ref Bits bits, Codebook[] all)
    {
        int kind = bits.Read(16);
        if (kind is not (1 or 2)) throw new FormatException("a residue is of a kind that our tools do not write");
        (Woven, begin, end, partSize) = (kind == 2, bits.Read(24), bits.Read(24), bits.Read(24) + 1);
        int[] used = new int[bits.Read(6) + 1];
        classes = bits.OneOf(all);
        for (int i = 0; i < used.Length; i++) used[i] = bits.Read(3) | (bits.Flag() ? bits.Read(5) << 3 : 0);
        books = new Codebook?[used.Length][];
        for (int i = 0; i < used.Length; i++)
        {
            books[i] = new Codebook?[Passes];
            for (int pass = 0; pass < Passes; pass++)
            {
                if ((used[i] >> pass & 1) == 0) continue;
                var book = books[i][pass] = bits.OneOf(all);
                if (!book.HasValues || partSize % book.Width != 0) throw new FormatException("a codebook does not fit its residue");
            }
        }
    }

    /// <summary>Whether it holds all channels, value by value in turns.</summary>
    public bool Woven { get; }

    /// <param name="spectrum">Blank.</param>
    public void Read(ref Bits bits, scoped Span<float> spectrum)
    {
        int parts = Math.Max(0, Math.Min(end, spectrum.Length) - begin) / partSize;
        Span<byte> classOf = stackalloc byte[parts + classes.Width];
        for (int pass = 0; pass < Passes; pass++)
            for (int part = 0; part < parts; part++)
            {
                if (pass == 0 && part % classes.Width == 0)
                    for (int i = classes.Width - 1, word = classes.Read(ref bits); i >= 0; i--, word /= books.Length)
                        classOf[part + i] = (byte)(word % books.Length);
                if (books[classOf[part]][pass] is not { } book) continue;
                var values = spectrum.Slice(begin + part * partSize, partSize);
                for (int at = 0; at < values.Length;)
                {
                    var more = book.ReadValues(ref bits);
                    if (bits.Over) return;
                    foreach (float one in more) values[at++] += one;
                }
            }
    }
}
