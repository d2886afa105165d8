using System.Globalization;
using System.Runtime.InteropServices;
using System.Security.Cryptography;
using Microsoft.AspNetCore.Http;

namespace Fablemarch.Server;

/// <summary>
/// Connection state of one running game, from the key exchange on. After the login it belongs to an account.
/// </summary>
sealed class Session
{
    /// <summary>Number of replies that are kept for repeated requests.</summary>
    internal const int MostStoredReplies = 8;

    public string Id { get; init; } = RandomNumberGenerator.GetHexString(32, lowercase: true);

    /// <summary>Hexadecimal key that encrypts the field "bin" of requests and replies.</summary>
    public string Key { get; init; } = RandomNumberGenerator.GetHexString(32);

    public int PacketBase { get; init; } = RandomNumberGenerator.GetInt32(1_000, 100_000);

    /// <summary>ID of the player's account; 0 before the login.</summary>
    public long Account { get; set; }

    /// <summary>
    /// Hashes of the last requests that changed something or were refused, with their replies. If the game repeats one
    /// because the reply got lost, it gets the stored reply and nothing changes twice.
    /// </summary>
    readonly Queue<(string Order, string Reply, int Number)> answered = [];

    /// <summary>Highest number of a request whose reply is no longer stored; 0 before the first.</summary>
    int lastDropped;

    public string PacketBaseText => PacketBase.ToString(CultureInfo.InvariantCulture);

    /// <summary>Stores a reply, in case the request is repeated.</summary>
    /// <param name="order">Hash of the request, see <see cref="HashRequest"/>.</param>
    /// <param name="number">The number that the game has given the request; empty if it isn't known any more.</param>
    public void StoreReply(string order, string reply, string number = "")
    {
        answered.Enqueue((order, reply, Parse(number)));
        if (answered.Count > MostStoredReplies) lastDropped = Math.Max(lastDropped, answered.Dequeue().Number);
    }

    public void ForgetReplies() => answered.Clear();

    /// <summary>Returns the stored reply for a repeated request; null if the request is new.</summary>
    public string? FindReply(string order) => answered.FirstOrDefault(one => one.Order == order).Reply;

    /// <summary>
    /// Whether a request is older than all stored replies. The game sends a request only after the reply to the last
    /// one. So the game no longer waits for the reply to this request: it is an earlier attempt that arrives late.
    /// </summary>
    public bool IsOutdated(string number) => Parse(number) is > 0 and var sent && sent <= lastDropped;

    /// <summary>Hash by which a repeated request is recognized. Null for a request without a number.</summary>
    /// <param name="number">The number that the game gives each request.</param>
    /// <returns>Null without a number: such a request is never taken for a repeated one.</returns>
    public static string? HashRequest(string number, string path, IFormCollection fields)
    {
        if (number == "") return null;
        using var mark = IncrementalHash.CreateHash(HashAlgorithmName.SHA256);
        foreach (string part in fields.SelectMany(field => field.Value.Prepend(field.Key)).Prepend(path).Prepend(number)
            .OfType<string>())
        {
            mark.AppendData(MemoryMarshal.AsBytes(part.AsSpan()));
            mark.AppendData("\0\0"u8);
        }
        return Convert.ToHexString(mark.GetHashAndReset());
    }

    /// <summary>
    /// Checks the number that comes with the end of a battle. It must be a multiple of <see cref="PacketBase"/>, which
    /// only this session knows. The factor counts the replies that the game has received. It isn't checked, because
    /// replies can get lost; <see cref="BattleLifecycle.End"/> makes sure that nothing is paid twice.
    /// </summary>
    public void CheckPacket(int value)
    {
        if (value % PacketBase != 0) throw new RequestRefusedException(ErrorCode.Unclear);
    }

    static int Parse(string number) =>
        int.TryParse(number, NumberStyles.None, CultureInfo.InvariantCulture, out int parsed) ? parsed : 0;
}
