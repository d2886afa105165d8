using System.Globalization;
using System.Security.Cryptography;

namespace Fablemarch.Server;

/// <summary>One game that has exchanged keys, and, once it has signed in, whose account it plays.</summary>
sealed class Session
{
    public string Id { get; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>In hex; the fields "bin" of both sides are written under it.</summary>
    public string Key { get; } = RandomNumberGenerator.GetHexString(32);

    public int PacketBase { get; } = RandomNumberGenerator.GetInt32(1_000, 100_000);

    /// <summary>Battles that have ended since the keys were exchanged.</summary>
    public int PacketCount { get; private set; }

    /// <summary>0 before the login.</summary>
    public long Account { get; set; }

    public string PacketBaseText => PacketBase.ToString(CultureInfo.InvariantCulture);

    /// <summary>The end of a battle carries a number that only this session can know: whoever sends another repeats or invents one.</summary>
    public void CheckPacket(int value)
    {
        if (value != unchecked(PacketCount * PacketBase)) throw new Refusal(ErrorCode.Unclear);
    }

    /// <summary>The last step of answering a battle's end: the game counts those that succeed, too.</summary>
    public void CountPacket() => PacketCount++;
}
