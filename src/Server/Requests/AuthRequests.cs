using System.Security.Cryptography;
using Fablemarch.Rules;

namespace Fablemarch.Server;

/// <summary>Key exchange, registration, and the one-time password for the login.</summary>
static class AuthRequests
{
    const int ShortestName = 2; // Shortest player's name, in characters.
    const int LongestName = 12; // Longest player's name, in characters.

    public static object ReqKey(RequestContext context)
    {
        var session = context.Open();
        var keys = new RSAParameters { Modulus = Bytes(context, "modulus"), Exponent = Bytes(context, "exponent") };
        string bin;
        try
        {
            bin = KeyExchange.Encipher(RequestContext.WriteMap("key", session.Key), keys);
        }
        catch (CryptographicException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear); // The client's keys can't be used.
        }
        return new
        {
            bin,
            s_id = FieldCipher.Encipher(RequestContext.WriteMap("b_k", session.PacketBaseText), session.Key),
            accounts_id = context.Accounts.Id,
        };
    }

    public static object CheckAccount(RequestContext context)
    {
        string machine = context.Text("machine_id");
        // Earlier versions sent this number to every server, so elsewhere it doesn't prove who asks.
        if (context.HasField("earlier_id") && !context.NewAccounts.IsForStrangers)
            context.Accounts.ReplaceMachine(context.Text("earlier_id"), machine);
        var account = context.Accounts.ByMachine(machine) ?? throw new RequestRefusedException(ErrorCode.NoAccount);
        return new { platform = "GUEST", id = account.Guest };
    }

    public static object GuestLogin(RequestContext context)
    {
        var account = context.Accounts.ByGuest(context.Parameters<Guest>().id)
            ?? throw new RequestRefusedException(ErrorCode.NoAccount);
        // The device has a new number if this server has moved to another address.
        context.Accounts.SetMachine(account, context.Text("machine_id"));
        return new { bin = context.Encipher("otp", CreatePassword(context, account)) };
    }

    public static object GuestRegister(RequestContext context)
    {
        var account = CreateAccount(context);
        return new { otp = CreatePassword(context, account), id = account.Guest };
    }

    public static object ServerList(RequestContext context) =>
        new { list = new[] { new { game_code = "GAME1", state = "1" } } };

    /// <summary>
    /// Accepts a device's registration for push messages, but does nothing with it, because this server sends none.
    /// </summary>
    public static object FcmRegister(RequestContext context) => new { };

    internal static Account CreateAccount(RequestContext context)
    {
        string nickname = context.Text("nickname");
        if (nickname.Length is < ShortestName or > LongestName || !nickname.All(char.IsLetterOrDigit)
            || !NameLetters.AreUnmistakable(nickname)
            || !context.Content.PlayerTexts.IsReadable(nickname))
        {
            throw new RequestRefusedException(ErrorCode.BadName);
        }
        if (context.Content.ReservedNames.Contains(nickname)) throw new RequestRefusedException(ErrorCode.NameTaken);
        if (context.Find(nickname) is { } known)
            // If the device has registered this name but never signed in, the reply was lost, and the name isn't taken
            // by somebody else.
            return known.LastLogin == default && context.Accounts.IsFrom(context.Text("machine_id"), known) ? known
                : throw new RequestRefusedException(ErrorCode.NameTaken);
        if (context.Accounts.Summaries.HasAlike(nickname)
            || context.Content.Bots.All.Any(bot => NameLetters.AreAlike(bot.nickname, nickname)))
        {
            throw new RequestRefusedException(ErrorCode.NameTaken);
        }
        context.NewAccounts.Count(context.Now, context.ClientAddress);
        var account = AccountFactory.Of(nickname, RandomNumberGenerator.GetHexString(32, lowercase: true), context.Now,
            context.Content);
        account.AddAdminLetter("first", context.Content, context.Now);
        if (context.HasTutorial) TutorialRequests.Begin(account, context.Content);
        context.Accounts.Add(account, context.Text("machine_id"));
        return account;
    }

    internal static string CreatePassword(RequestContext context, Account account) =>
        context.Sessions.NewPassword(account.Id, context.Text("machine_id"));

    static byte[] Bytes(RequestContext context, string field)
    {
        try
        {
            return Convert.FromHexString(context.Text(field));
        }
        catch (FormatException)
        {
            throw new RequestRefusedException(ErrorCode.Unclear);
        }
    }

    sealed record Guest(string id);
}
