/*
 * Opens a session with its keys and ties a device to an account. ReqKey comes first, for
 * GuestLogin enciphers its answer and ReqKey is where the session is opened and its key handed
 * over. A known device learns its guest id from CheckAccount and sends it to GuestLogin, while a
 * new one goes through GuestRegister and NewPlayer. Both ways end in Password, which asks the
 * sessions for a login password bound to the account id and the machine_id.
 */
using System.Security.Cryptography;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>The way in: keys, then the account of this device or a new one, and a password for the login.</summary>
[Answers("Auth")]
static class SignIn
{
    const int ShortestName = 2, LongestName = 12;

    public static object ReqKey(Call call)
    {
        var session = call.Open();
        // Modulus and exponent are the public half of an RSA key that the game made. The session
        // key goes out enciphered with them, and s_id is then enciphered with that session key, so
        // the game must open bin before it can read s_id.
        var keys = new RSAParameters { Modulus = Bytes(call, "modulus"), Exponent = Bytes(call, "exponent") };
        return new
        {
            bin = KeyExchange.Encipher(Call.Mapped("key", session.Key), keys),
            s_id = FieldCipher.Encipher(Call.Mapped("b_k", session.PacketBaseText), session.Key),
        };
    }

    public static object CheckAccount(Call call)
    {
        var account = call.Accounts.ByMachine(call.Text("machine_id")) ?? throw new Refusal(ErrorCode.NoAccount);
        return new { platform = "GUEST", id = account.Guest };
    }

    public static object GuestLogin(Call call)
    {
        var account = call.Accounts.ByGuest(call.Parameters<Guest>().id) ?? throw new Refusal(ErrorCode.NoAccount);
        return new { bin = call.Encipher("otp", Password(call, account)) };
    }

    public static object GuestRegister(Call call)
    {
        var account = NewPlayer(call);
        return new { otp = Password(call, account), id = account.Guest };
    }

    public static object ServerList(Call call) => new { list = new[] { new { game_code = "GAME1", state = "1" } } };

    /// <summary>Where messages reach a player who does not play. This server sends none.</summary>
    public static object FcmRegister(Call call) => new { };

    internal static Account NewPlayer(Call call)
    {
        string nickname = call.Text("nickname");
        // Names of 2 and 12 characters pass, 1 and 13 do not. The length test also stops an empty
        // name, for which All would be true. Letters of other scripts count as letters, but
        // spaces, punctuation and characters that need two UTF-16 units are refused.
        if (nickname.Length is < ShortestName or > LongestName || !nickname.All(char.IsLetterOrDigit) || !Signs.AreSeen(nickname))
            throw new Refusal(ErrorCode.BadName);
        // The answer got lost: nobody else has taken his name.
        if (call.Accounts.ByMachine(call.Text("machine_id")) is { } his && his.Nickname == nickname && his.LastLogin == default) return his;
        // This has to follow the retry check above. A repeated request would otherwise find the
        // account it has just made under this name and get NameTaken instead of that account.
        if (call.Find(nickname) != null) throw new Refusal(ErrorCode.NameTaken);
        var account = NewAccount.Of(nickname, RandomNumberGenerator.GetHexString(32, lowercase: true), call.Now, call.World);
        account.WriteAsWarden("first", call.World, call.Now);
        if (call.HasFirstDay) FirstDay.Begin(account, call.World);
        // The account is handed over last, with its first letter and first day already written.
        // The machine_id given here is what ByMachine looks for on a retry and in CheckAccount.
        call.Accounts.Add(account, call.Text("machine_id"));
        return account;
    }

    internal static string Password(Call call, Account account) => call.Sessions.NewPassword(account.Id, call.Text("machine_id"));

    /// <summary>
    /// FromHexString throws a FormatException on an odd number of digits or on a sign that is no
    /// hex digit. It is turned into a Refusal, so that the game gets an error code as for other bad
    /// input.
    /// </summary>
    static byte[] Bytes(Call call, string field)
    {
        try
        {
            return Convert.FromHexString(call.Text(field));
        }
        catch (FormatException)
        {
            throw new Refusal(ErrorCode.Unclear);
        }
    }

    sealed record Guest(string id);
}
