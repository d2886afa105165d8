using Fablemarch.Game.Net.Http;

namespace Fablemarch.Game.Net.WebSocket;

/// <summary>
/// The three WebSocket connections: public chat, clan chat and conquest. Each is created on first use, with the address
/// from the last login.
/// </summary>
public static class Nets
{
    static WebSocketAgent? gameChatting, clanChatting, conquest;
    static string chatAddress = "", conquestAddress = "";

    /// <summary>
    /// Connection of the public chat. The server closes it when the account signs in on another device; the lost
    /// connection triggers a session check, which tells the player.
    /// </summary>
    public static WebSocketAgent GAME_CHATTING =>
        gameChatting ??= new(chatAddress) { SocketLoginAction = NormalConnect.REQ, Lost = SessionCheck.Request };

    public static WebSocketAgent CLAN_CHATTING => clanChatting ??=
        new(chatAddress) { SocketLoginAction = Connect.REQ, Lost = static () => ClanData.Instance.HandleLostLine() };

    public static WebSocketAgent CONQUEST =>
        conquest ??= new(conquestAddress) { SocketLoginAction = ConquestLogin.REQ };

    public static bool IsOpenGameChatting => gameChatting is { IsOpen: true };

    public static bool IsOpenClanChatting => clanChatting is { IsOpen: true };

    public static bool IsOpenConquest => conquest is { IsOpen: true };

    public static void ResetGameChatting() => Forget(ref gameChatting);

    public static void ResetClanChatting() => Forget(ref clanChatting);

    /// <summary>Closes the public chat and the clan chat. The connection of a conquest party stays open.</summary>
    public static void Reset()
    {
        ResetGameChatting();
        ResetClanChatting();
    }

    static void Forget(ref WebSocketAgent? one)
    {
        one?.Close();
        one = null;
    }

    /// <summary>
    /// Closes all three connections, so that the next account doesn't receive messages for the previous one.
    /// </summary>
    internal static void ForgetAll()
    {
        Reset();
        Forget(ref conquest);
    }

    internal static void Register()
    {
        TestLogin.AccountFilled += login =>
        {
            ForgetAll();
            (chatAddress, conquestAddress) = (login.chat_address ?? "", login.conquest_address ?? "");
        };
    }

    internal static void ResetStatics()
    {
        gameChatting = null;
        clanChatting = null;
        conquest = null;
        chatAddress = "";
        conquestAddress = "";
    }
}
