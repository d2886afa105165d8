using System.Globalization;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>One game that has exchanged keys, and, once it has signed in, whose account it plays.</summary>
sealed class Session
{
    /// <summary>How many answers are known again.</summary>
    internal const int Remembered = 8;

    public string Id { get; init; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>In hex; the fields "bin" of both sides are written under it.</summary>
    public string Key { get; init; } = RandomNumberGenerator.GetHexString(32);

    public int PacketBase { get; init; } = RandomNumberGenerator.GetInt32(1_000, 100_000);

    /// <summary>0 before the login.</summary>
    public long Account { get; set; }

    /// <summary>The last orders that have changed anything, and their answers. Should one have got
    /// lost, the same order brings it again, and counts once.</summary>
    readonly Queue<(string Order, string Reply)> answered = [];

    public string PacketBaseText => PacketBase.ToString(CultureInfo.InvariantCulture);

    /// <param name="order">See <see cref="MarkOf"/>.</param>
    public void Remember(string order, string reply)
    {
        answered.Enqueue((order, reply));
        if (answered.Count > Remembered) answered.Dequeue();
    }

    public void ForgetReplies() => answered.Clear();

    /// <summary>What that very order was answered, if it is not long ago; else null.</summary>
    public string? Again(string order) => answered.FirstOrDefault(one => one.Order == order).Reply;

    /// <summary>By which an order is known again, however long it is.</summary>
    /// <param name="number">The game's.</param>
    /// <returns>None without a number: it is like no other.</returns>
    public static string? MarkOf(string number, string path, IFormCollection fields)
    {
        if (number == "") return null;
        using var mark = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (string part in fields.SelectMany(field => field.Value.Prepend(field.Key)).Prepend(path).Prepend(number).OfType<string>())
        {
            mark.AppendData(MemoryMarshal.AsBytes(part.AsSpan()));
            mark.AppendData("\0\0"u8);
        }
        return Convert.ToHexString(mark.GetHashAndReset());
    }

    /// <summary>
    /// The end of a battle carries a number that only this session can know: its own, as often as the game has counted answers. An answer
    /// may get lost, so how often is the game's affair; that nothing is paid twice is the battle's.
    /// </summary>
    public void CheckPacket(int value)
    {
        if (value % PacketBase != 0) throw new RequestRefusedException(ErrorCode.Unclear);
    }
}
