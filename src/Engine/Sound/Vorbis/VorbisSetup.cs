namespace Fablemarch.Engine;

/// <summary>
/// Decoding tables from the header of a sound file. The header is most of a short file, and files made with the same
/// settings share one cached setup.
/// </summary>
sealed class VorbisSetup
{
    readonly byte[] header;
    readonly int lengths;

    /// <summary>Way to decode a packet. Each packet starts with the index of its mode.</summary>
    /// <param name="Lead">For two channels stored as one channel and the difference from it: the index of that channel.
    /// Else -1.</param>
    public sealed record Mode(Floor Floor, Residue Residue, int Lead, bool IsLong = false);

    /// <param name="lengths">Lengths of a short and of a long block, as powers of two in four bits each.</param>
    public VorbisSetup(int channels, int lengths, ReadOnlySpan<byte> header)
    {
        Channels = channels;
        this.lengths = lengths;
        this.header = header.ToArray();
        (int brief, int ample) = (1 << (lengths & 15), 1 << (lengths >> 4));
        if (channels is not (1 or 2) || brief < 64 || ample < brief || ample > 8192)
            throw new FormatException("it has channels or blocks that our tools do not write");
        (Short, Long) = (new(brief), new(ample));

        var reader = new BitReader(header);
        var books = new Codebook[reader.Read(8) + 1];
        for (int i = 0; i < books.Length; i++) books[i] = new(ref reader);
        reader.Skip(16 * (reader.Read(6) + 1)); // Reserved by the format.
        var floors = new Floor[reader.Read(6) + 1];
        for (int i = 0; i < floors.Length; i++) floors[i] = new(ref reader, books);
        var residues = new Residue[reader.Read(6) + 1];
        for (int i = 0; i < residues.Length; i++) residues[i] = new(ref reader, books);
        var mappings = new Mode[reader.Read(6) + 1];
        for (int i = 0; i < mappings.Length; i++) mappings[i] = ReadMapping(ref reader, floors, residues);
        Modes = new Mode[reader.Read(6) + 1];
        for (int i = 0; i < Modes.Length; i++)
        {
            bool isLong = reader.Flag();
            reader.Skip(32);
            Modes[i] = reader.OneOf(mappings) with { IsLong = isLong };
        }
        if (!reader.Flag()) throw new FormatException("its header is torn");
    }

    public int Channels { get; }
    public Block Short { get; }
    public Block Long { get; }
    public Mode[] Modes { get; }

    public bool Matches(int channels, int blocks, ReadOnlySpan<byte> other) =>
        channels == Channels && blocks == lengths && other.SequenceEqual(header);

    Mode ReadMapping(ref BitReader reader, Floor[] floors, Residue[] residues)
    {
        bool plain = reader.Read(16) == 0 && (!reader.Flag() || reader.Read(4) == 0);
        int lead = -1;
        if (reader.Flag())
        {
            plain &= Channels == 2 && reader.Read(8) == 0;
            lead = reader.Read(1);
            plain &= reader.Read(1) != lead;
        }
        reader.Skip(2 + 8);
        var mode = new Mode(reader.OneOf(floors), reader.OneOf(residues), lead);
        return plain && (Channels == 1 || mode.Residue.Woven)
            ? mode
            : throw new FormatException("its channels are mixed as our tools do not mix them");
    }
}
