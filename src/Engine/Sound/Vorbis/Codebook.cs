namespace Fablemarch.Engine;

/// <summary>
/// Decodes entries with code words of variable length (Huffman codes). Each entry is a number, and in some codebooks
/// also a vector of values.
/// </summary>
sealed class Codebook
{
    const int StartMark = 0x564342; // Number with which each codebook in a file begins.
    // Largest number of bits of a code word that is found by a table. Longer ones are searched for.
    const int TableBits = 10;
    const int MaxValues = 1 << 20; // Largest number of values in a codebook. A file with more counts as damaged.

    readonly byte[] lengths;
    // The entry with which the next bits begin, or -1 if its word is longer.
    readonly int[] quick = new int[1 << TableBits];
    readonly uint[] words; // The words in order, with their first bit highest.
    readonly int[] entries;
    readonly float[] values = [];

    public Codebook(ref BitReader reader)
    {
        if (reader.Read(24) != StartMark) throw new FormatException("a codebook lacks its mark");
        Width = reader.Read(16);
        int count = reader.Read(24);
        if (Width == 0 || (long)Width * count > MaxValues)
            throw new FormatException("a codebook is of no size that sounds have");
        lengths = ReadLengths(ref reader, count);
        entries = new int[count - lengths.AsSpan().Count((byte)0)];
        words = new uint[entries.Length];
        DealWords();
        int kind = reader.Read(4);
        if (kind > 1) throw new FormatException("a codebook is of a kind that our tools do not write");
        if (kind == 1) values = ReadValues(ref reader, count);
    }

    /// <summary>Number of values in the vector of each entry.</summary>
    public int Width { get; }

    public bool HasValues => values.Length > 0;

    /// <summary>Reads a code word and returns the number of its entry.</summary>
    public int Read(ref BitReader reader)
    {
        if (entries.Length == 0) throw new FormatException("an empty codebook is asked");
        uint next = reader.Peek();
        int entry = quick[next & quick.Length - 1];
        if (entry < 0)
        {
            int found = Array.BinarySearch(words, Reversed(next));
            entry = entries[found >= 0 ? found : ~found - 1];
        }
        reader.Skip(lengths[entry]);
        return entry;
    }

    public ReadOnlySpan<float> ReadValues(ref BitReader reader) => values.AsSpan(Read(ref reader) * Width, Width);

    /// <summary>Reads the lengths of all words in bits; 0 for an entry without a word.</summary>
    static byte[] ReadLengths(ref BitReader reader, int count)
    {
        byte[] lengths = new byte[count];
        if (reader.Flag()) // Sorted by length: the header only says how many words there are of each length.
        {
            for (int done = 0, length = reader.Read(5) + 1; done < count; length++)
            {
                int alike = reader.Read(BitReader.For(count - done));
                if (length > 32 || alike > count - done)
                    throw new FormatException("a codebook has more words than entries");
                lengths.AsSpan(done, alike).Fill((byte)length);
                done += alike;
            }
            return lengths;
        }
        bool gaps = reader.Flag();
        for (int i = 0; i < count; i++)
            if (!gaps || reader.Flag()) lengths[i] = (byte)(reader.Read(5) + 1);
        return lengths;
    }

    /// <summary>Assigns code words to the entries: each gets the lowest free word of its length.</summary>
    void DealWords()
    {
        Array.Fill(quick, -1);
        // The free word of each length; 0 for none, as the word 0 is given away first.
        Span<uint> free = stackalloc uint[33];
        for (int entry = 0, dealt = 0; entry < lengths.Length; entry++)
        {
            int length = lengths[entry], from = dealt == 0 ? 0 : length;
            if (length == 0) continue;
            while (from > 0 && free[from] == 0) from--;
            if (from == 0 && dealt > 0) throw new FormatException("a codebook has run out of words");
            uint word = free[from];
            free[from] = 0;
            for (int longer = from + 1; longer <= length; longer++) free[longer] = word + (1u << 32 - longer);
            (words[dealt], entries[dealt++]) = (word, entry);
            for (uint next = Reversed(word); length <= TableBits && next < quick.Length; next += 1u << length)
                quick[next] = entry;
        }
        Array.Sort(words, entries);
    }

    /// <summary>Computes the vectors of all entries. They are the points of a regular grid, in order.</summary>
    float[] ReadValues(ref BitReader reader, int count)
    {
        float least = Unpacked(reader.Read(32)), step = Unpacked(reader.Read(32));
        int size = reader.Read(4) + 1, side = 1;
        bool addsUp = reader.Flag();
        while (Math.Pow(side + 1, Width) <= count) side++;
        float[] grid = new float[side], all = new float[count * Width];
        for (int i = 0; i < side; i++) grid[i] = least + step * reader.Read(size);
        for (int entry = 0, at = 0; entry < count; entry++)
            for (int i = 0, rest = entry; i < Width; i++, at++, rest /= side)
                all[at] = grid[rest % side] + (addsUp && i > 0 ? all[at - 1] : 0);
        return all;
    }

    /// <summary>Reads a number in the floating-point format of the files.</summary>
    static float Unpacked(int packed) =>
        MathF.ScaleB((packed < 0 ? -1 : 1) * (packed & 0x1FFFFF), (packed >> 21 & 0x3FF) - 788);

    /// <summary>Reverses the order of the bits.</summary>
    static uint Reversed(uint word)
    {
        word = (word & 0x55555555) << 1 | word >> 1 & 0x55555555;
        word = (word & 0x33333333) << 2 | word >> 2 & 0x33333333;
        word = (word & 0x0F0F0F0F) << 4 | word >> 4 & 0x0F0F0F0F;
        return System.Buffers.Binary.BinaryPrimitives.ReverseEndianness(word);
    }
}
