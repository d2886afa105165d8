namespace Fablemarch.Engine;

/// <summary>How the packets of a sound are to be read. It is most of a short file, and the same for all that were made alike.</summary>
sealed class VorbisSetup
{
    readonly byte[] header;
    readonly int lengths;

    /// <summary>What a packet says first: which of these it follows.</summary>
    /// <param name="Lead">Of two channels that are told as one and their difference, the one; else -1.</param>
    public sealed record Mode(Floor Floor, Residue Residue, int Lead, bool IsLong = false);

    /// <param name="lengths">Those of a short and of a long block, as powers of two in four bits each.</param>
    public VorbisSetup(int channels, int lengths, ReadOnlySpan<byte> header)
    {
        (Channels, this.lengths, this.header) = (channels, lengths, header.ToArray());
        (int brief, int ample) = (1 << (lengths & 15), 1 << (lengths >> 4));
        if (channels is not (1 or 2) || brief < 64 || ample < brief || ample > 8192)
            throw new FormatException("it has channels or blocks that our tools do not write");
        (Short, Long) = (new(brief), new(ample));

        var bits = new Bits(header);
        var books = new Codebook[bits.Read(8) + 1];
        for (int i = 0; i < books.Length; i++) books[i] = new(ref bits);
        bits.Skip(16 * (bits.Read(6) + 1)); // Kept free by the format.
        var floors = new Floor[bits.Read(6) + 1];
        for (int i = 0; i < floors.Length; i++) floors[i] = new(ref bits, books);
        var residues = new Residue[bits.Read(6) + 1];
        for (int i = 0; i < residues.Length; i++) residues[i] = new(ref bits, books);
        var mappings = new Mode[bits.Read(6) + 1];
        for (int i = 0; i < mappings.Length; i++) mappings[i] = ReadMapping(ref bits, floors, residues);
        Modes = new Mode[bits.Read(6) + 1];
        for (int i = 0; i < Modes.Length; i++)
        {
            bool isLong = bits.Flag();
            bits.Skip(32);
            Modes[i] = bits.OneOf(mappings) with { IsLong = isLong };
        }
        if (!bits.Flag()) throw new FormatException("its header is torn");
    }

    public int Channels { get; }
    public Block Short { get; }
    public Block Long { get; }
    public Mode[] Modes { get; }

    public bool Is(int channels, int blocks, ReadOnlySpan<byte> other) => channels == Channels && blocks == lengths && other.SequenceEqual(header);

    Mode ReadMapping(ref Bits bits, Floor[] floors, Residue[] residues)
    {
        bool plain = bits.Read(16) == 0 && (!bits.Flag() || bits.Read(4) == 0);
        int lead = -1;
        if (bits.Flag())
        {
            plain &= Channels == 2 && bits.Read(8) == 0;
            lead = bits.Read(1);
            plain &= bits.Read(1) != lead;
        }
        bits.Skip(2 + 8);
        var mode = new Mode(bits.OneOf(floors), bits.OneOf(residues), lead);
        return plain && (Channels == 1 || mode.Residue.Woven) ? mode : throw new FormatException("its channels are mixed as our tools do not mix them");
    }
}
