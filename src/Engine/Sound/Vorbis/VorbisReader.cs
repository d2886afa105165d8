using System.Buffers.Binary;

namespace Fablemarch.Engine;

/// <summary>
/// Reads Ogg Vorbis files as the project's tools write them, in mono or stereo, block by block. One reader can open
/// file after file and makes no garbage, because sounds are decoded while a battle runs. It throws a
/// <see cref="FormatException"/> for a file that it can't read.
/// </summary>
public sealed class VorbisReader
{
    readonly OggPackets packets = new();
    readonly List<VorbisSetup> setups;
    VorbisSetup setup = null!;
    Block? last;
    float[] spectra = [], fresh = [], tails = [], samples = [];
    long given;

    /// <param name="like">Another reader, with which it shares the headers that files have in common.</param>
    public VorbisReader(VorbisReader? like = null) => setups = like?.setups ?? [];

    public int Channels => setup.Channels;

    /// <summary>Number of samples a second.</summary>
    public int Rate { get; private set; }

    public void Open(byte[] file)
    {
        packets.Open(file);
        var about = Header(1);
        if (about.Length < 22) throw new FormatException("its header is torn");
        int channels = about[4];
        Rate = BinaryPrimitives.ReadInt32LittleEndian(about[5..]);
        int lengths = about[21];
        Header(3); // The comments of the file aren't needed.
        setup = SetupOf(channels, lengths, Header(5));
        (last, given) = (null, 0);
        if (fresh.Length < setup.Long.Length)
        {
            spectra = new float[setup.Long.Length];
            fresh = new float[setup.Long.Length];
            tails = new float[setup.Long.Length];
            samples = new float[setup.Long.Length];
        }
    }

    /// <summary>Releases the file.</summary>
    public void Close() => packets.Open([]);

    /// <summary>
    /// Decodes the next samples. Stereo channels are interleaved. The result is valid until the next call, and empty at
    /// the end.
    /// </summary>
    public ReadOnlySpan<float> Read()
    {
        while (given < packets.Samples && packets.Read(out var packet))
        {
            int count = (int)Math.Min(Decode(packet), Math.Max(packets.Samples, given) - given);
            given += count;
            if (count > 0) return samples.AsSpan(0, count * Channels);
        }
        return [];
    }

    ReadOnlySpan<byte> Header(byte kind) =>
        packets.Read(out var packet) && packet.StartsWith(kind) && packet[1..].StartsWith("vorbis"u8)
            ? packet[7..]
            : throw new FormatException("it is no Ogg Vorbis file");

    VorbisSetup SetupOf(int channels, int lengths, ReadOnlySpan<byte> header)
    {
        foreach (var known in setups)
            if (known.Matches(channels, lengths, header)) return known;
        setups.Add(new(channels, lengths, header));
        return setups[^1];
    }

    /// <summary>Decodes one packet.</summary>
    /// <returns>Number of samples of each channel that this packet completes.</returns>
    int Decode(ReadOnlySpan<byte> packet)
    {
        var reader = new BitReader(packet);
        if (packet.IsEmpty || reader.Flag()) return 0;
        var mode = reader.OneOf(setup.Modes, BitReader.For(setup.Modes.Length - 1));
        var block = mode.IsLong ? setup.Long : setup.Short;
        if (mode.IsLong) reader.Skip(2); // The lengths of the neighbouring blocks, which the reader knows anyway.

        int channels = Channels, half = block.Length / 2, count = 0;
        Span<int> heights = stackalloc int[channels * Floor.MaxPoints];
        Span<bool> heard = stackalloc bool[channels];
        for (int channel = 0; channel < channels; channel++)
            heard[channel] = mode.Floor.Read(ref reader, heights[(channel * Floor.MaxPoints)..]);
        var woven = spectra.AsSpan(0, half * channels);
        woven.Clear();
        if (heard.Contains(true)) mode.Residue.Read(ref reader, woven);
        if (mode.Lead >= 0) Uncouple(woven, mode.Lead);

        Span<float> spectrum = stackalloc float[half];
        for (int channel = 0; channel < channels; channel++)
        {
            for (int i = 0; i < half; i++) spectrum[i] = heard[channel] ? woven[i * channels + channel] : 0;
            if (heard[channel]) mode.Floor.Apply(heights[(channel * Floor.MaxPoints)..], spectrum);
            block.Transform(spectrum, fresh);
            var tail = tails.AsSpan(channel * tails.Length / 2);
            if (last != null) count = Overlap(last, tail, block, channel);
            fresh.AsSpan(half, half).CopyTo(tail);
        }
        last = block;
        return count;
    }

    /// <summary>Separates left and right, which are stored as a loudness and a difference.</summary>
    static void Uncouple(Span<float> woven, int lead)
    {
        for (int i = 0; i < woven.Length; i += 2)
        {
            ref float one = ref woven[i + lead], other = ref woven[i + 1 - lead];
            float apart = one > 0 ? other : -other;
            (one, other) = other > 0 ? (one, one - apart) : (one + apart, one);
        }
    }

    /// <summary>
    /// Blends the end of the previous block with the start of the new one. The length of the transition is that of the
    /// shorter block.
    /// </summary>
    int Overlap(Block before, ReadOnlySpan<float> tail, Block block, int channel)
    {
        float[] fade = before.Length < block.Length ? before.Fade : block.Fade;
        int alone = before.Length / 4 - fade.Length / 2, from = block.Length / 4 - fade.Length / 2, channels = Channels,
            at = channel;
        for (int i = 0; i < alone; i++, at += channels) samples[at] = tail[i];
        for (int i = 0; i < fade.Length; i++, at += channels)
            samples[at] = tail[alone + i] * fade[^(i + 1)] + fresh[from + i] * fade[i];
        for (int i = from + fade.Length; i < block.Length / 2; i++, at += channels) samples[at] = fresh[i];
        return (before.Length + block.Length) / 4;
    }
}
