using System.Globalization;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>One game that has exchanged keys, and, once it has signed in, whose account it plays.</summary>
sealed class Session
{
    const int Remembered = 8;

    public string Id { get; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>In hex; the fields "bin" of both sides are written under it.</summary>
    public string Key { get; } = RandomNumberGenerator.GetHexString(32);

    public int PacketBase { get; } = RandomNumberGenerator.GetInt32(1_000, 100_000);

    /// <summary>0 before the login.</summary>
    public long Account { get; set; }

    /// <summary>The last orders that have changed anything, and their answers. Should one have got lost, the same order brings it again, and counts once.</summary>
    readonly Queue<(string Number, string Path, IFormCollection Fields, string Reply)> answered = [];

    public string PacketBaseText => PacketBase.ToString(CultureInfo.InvariantCulture);

    public void Remember(string number, string path, IFormCollection fields, string reply)
    {
        answered.Enqueue((number, path, fields, reply));
        if (answered.Count > Remembered) answered.Dequeue();
    }

    /// <summary>What that very order was answered, if it is not long ago; else null.</summary>
    public string? Again(string number, string path, IFormCollection fields) =>
        number == "" ? null : answered.FirstOrDefault(one => one.Number == number && one.Path == path && one.Fields.SequenceEqual(fields)).Reply;

    /// <summary>
    /// The end of a battle carries a number that only this session can know: its own, as often as the game has counted answers. An answer
    /// may get lost, so how often is the game's affair; that nothing is paid twice is the battle's.
    /// </summary>
    public void CheckPacket(int value)
    {
        if (value % PacketBase != 0) throw new Refusal(ErrorCode.Unclear);
    }
}
