using System.Buffers.Binary;

namespace Fablemarch.Engine;

/// <summary>
/// Reads numbers of any bit length from a packet, lowest bit first. After the end of the packet it returns zeros, as
/// the format demands.
/// </summary>
ref struct BitReader(ReadOnlySpan<byte> packet)
{
    readonly ReadOnlySpan<byte> packet = packet;
    int at;

    /// <summary>Whether more bits were read than the packet has.</summary>
    public readonly bool Over => at > packet.Length * 8;

    /// <summary>Number of bits that are needed to store numbers up to the given one.</summary>
    public static int For(int most) => 32 - BitOperations.LeadingZeroCount((uint)most);

    /// <summary>Returns the next 32 bits without advancing.</summary>
    public readonly uint Peek()
    {
        int first = at >> 3;
        ulong next = 0;
        if (first + 8 <= packet.Length) next = BinaryPrimitives.ReadUInt64LittleEndian(packet[first..]);
        else for (int i = packet.Length - 1; i >= first; i--) next = next << 8 | packet[i];
        return (uint)(next >> (at & 7));
    }

    public void Skip(int count) => at += count;

    public int Read(int count)
    {
        int value = (int)(Peek() & (1L << count) - 1);
        at += count;
        return value;
    }

    public bool Flag() => Read(1) == 1;

    /// <summary>Reads an index and returns the array's element with that index.</summary>
    public T OneOf<T>(T[] all, int count = 8) =>
        Read(count) is var index && index < all.Length
            ? all[index]
            : throw new FormatException($"it names a {typeof(T).Name} that it does not have");
}
